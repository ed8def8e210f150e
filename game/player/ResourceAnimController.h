// Goods that fly to the bars at the top of the screen.
#pragma once

namespace game {

// Pending
class ResourceAnimController {
 public:
  // The bars lie at their usual depth again.
  void ResetSortingOrder() {}
};

}  // namespace game
