// Lets icons of what the player gains fly to the bars that count it.
#pragma once
#include "game/player/ResourcesAddEvent.h"

namespace game {

// Pending
class ResourceAnimController {
 public:
  void PlayResourceAnim(const ResourcesAddEvent& event) {}
  // The bars lie at their usual depth again.
  void ResetSortingOrder() {}
};

}  // namespace game
