// The merge garden's energy. Each product costs a point, and it comes back by itself, reckoned whenever
// somebody looks.
#pragma once
#include "game/shell/time/DateUtil.h"

namespace game {

class EnergySystem {
 public:
  static int GetCurrentEnergy();
  static bool CheckEnergy() { return GetCurrentEnergy() > 0; }
  static bool IsFullEnergy();
  // Seconds to the next point; 0 when full.
  static int GetCurrentCountDown();
  // Of the server.
  static int GetFullTime();
  static bool ConsumeAnEnergy() { return ConsumeEnergy(1); }
  // Below 0 it gives some, up to the most. False, and nothing changes, when there isn't that much.
  static bool ConsumeEnergy(int amount);
  // For developers. False when it was full.
  static bool RecoverAllEnergy();

 private:
  static void Set(int energy);
  static void SetClock(DateTime time);
};

}  // namespace game
