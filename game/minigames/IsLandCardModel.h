// The cards that the player collects on the expedition.
#pragma once

namespace game {

// Pending
struct IsLandCardModel {
  static int GetCardAllCount() { return 0; }
};

}  // namespace game
