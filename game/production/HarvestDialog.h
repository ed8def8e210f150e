// The basket that the player drags over ripe plots.
#pragma once

namespace game {

class Soil;

// Pending
struct HarvestDialog {
  static void ShowFrame(Soil& soil) {}
};

}  // namespace game
