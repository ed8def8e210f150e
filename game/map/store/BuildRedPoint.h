// Which units the player may use, and which of them are new to them: the badges of the build store.
#pragma once
#include <unordered_map>
#include <vector>

#include "game/config/records/ConfigEnums.h"
#include "game/protocol/GameFwd.h"

namespace game {

class BuildRedPoint {
 public:
  // Of the player's state: no other building is new.
  void UpdateAllLockDic(const Repeated<ws::UnitLock>& list);
  // What has changed since.
  void UpdateLockDic(const Repeated<ws::UnitLock>& list);

  // Open for the player; false for a unit that the server hasn't named.
  bool IsUnlocked(int unitId) const;
  // What can't be built, because the player has all that they may have, is no news.
  bool GetUnitIsNewLock(int unitId) const;
  bool GetUnitGroupIsNewLock(BuildingType type) const;
  int CountNew() const;  // with what is new in the handbook
  // The player has seen it.
  void SetBuildNotNewLock(int unitId);

 private:
  void UpdateNewLock(const Repeated<ws::UnitLock>& list);

  std::unordered_map<int, bool> unlocked_;
  std::vector<int> new_;  // in the order in which they came
};

BuildRedPoint& NewBuildings();

}  // namespace game
