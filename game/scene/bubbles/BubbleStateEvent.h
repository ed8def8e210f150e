// What the bubbles over the island show may have changed. Published on the event bus.
#pragma once

namespace game {

struct BubbleStateEvent {};

}  // namespace game
