// Which buildings are new to the player: the badges of the build store.
#pragma once
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class BuildRedPoint {
 public:
  // Of the player's state: nothing else is unlocked.
  void UpdateAllLockDic(const Repeated<ws::UnitLock>& list) {}
  // What has changed since.
  void UpdateLockDic(const Repeated<ws::UnitLock>& list) {}
};

}  // namespace game
