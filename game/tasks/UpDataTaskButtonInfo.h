// The task button shows the tasks anew. Published on the event bus.
#pragma once

namespace game {

struct UpDataTaskButtonInfo {};

}  // namespace game
