// When a lesson may lead the view elsewhere on its own: only as the player closes a window. At any other time
// they look at the island, and are about to tap something. A lesson that begins then lets its words call.
#pragma once
#include "engine/core/Task.h"

namespace game {

struct AfterWindow {
  // Waits until no window lies over the island. True if one has just gone, and the player doesn't want to see
  // what becomes of something that they have paid for.
  static Task<bool> Wait(std::stop_token stop);
};

}  // namespace game
