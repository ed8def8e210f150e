// The player has finished a construction. Published on the event bus.
#pragma once

namespace game {

struct BuildCompleteEvent {
  int unitId;
};

}  // namespace game
