// When a lesson may lead the view elsewhere on its own: after a moment in which the player has only looked at
// the island. Until then they are about to tap something, or want to see what they have just finished.
#pragma once
#include <functional>

#include "engine/core/Task.h"

namespace game {

struct CalmMoment {
  // Waits for it: so many seconds since the last touch, the last move of the mouse, and the end of the last
  // repair. `isFree` has to be true all the while, too. Once `isUrgent` is, the wait is over at once.
  static Task<> Wait(
      float seconds, std::function<bool()> isFree, std::stop_token stop,
      std::function<bool()> isUrgent = [] { return false; });
};

}  // namespace game
