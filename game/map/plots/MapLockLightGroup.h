// The lights around a plot that is for sale.
#pragma once

namespace game {

// Pending
class MapLockLightGroup {
 public:
  // 0 stands for every plot.
  static void SendClearMapLight(int plotId) {}
};

}  // namespace game
