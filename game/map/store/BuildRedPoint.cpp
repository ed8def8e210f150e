/*
 * Tracks two things from the server's lists: whether each named unit is unlocked, and which
 * buildings are still unseen. Both kinds of update run through one method, and the full one
 * empties the unseen list first. Badges then ask for a unit, a kind or a total, and marking a unit
 * as seen removes it here and tells the server.
 */
#include "game/map/store/BuildRedPoint.h"

#include "engine/core/Log.h"
#include "game/map/BuildDataManager.h"
#include "game/map/store/BuildOffer.h"
#include "game/net/WebsocketClient.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/decorations/DecorationHandbookInfoModule.h"
#include "game/protocol/game/island.pb.h"
#include "game/shell/GameManager.h"

namespace game {

void BuildRedPoint::UpdateAllLockDic(const Repeated<ws::UnitLock>& list) {
  // Only the news is reset. The lock state of a unit that the list doesn't name stays as it was.
  new_.clear();
  UpdateNewLock(list);
}

void BuildRedPoint::UpdateLockDic(const Repeated<ws::UnitLock>& list) {
  for (const ws::UnitLock& unit : list)
    LogInfo("unitLock.UnitId: {}  unitLock.Locked: {}", unit.unitid(), unit.locked());
  UpdateNewLock(list);
}

void BuildRedPoint::UpdateNewLock(const Repeated<ws::UnitLock>& list) {
  for (const ws::UnitLock& unit : list) {
    unlocked_[unit.unitid()] = !unit.locked();
    const bool isNew = unit.newlocked() == 1 && TypeOfItem(unit.unitid()) == ItemType::Build;
    // A unit can come in several updates; a second entry would count it twice in the total.
    if (isNew && std::ranges::find(new_, unit.unitid()) == new_.end()) new_.push_back(unit.unitid());
  }
}

bool BuildRedPoint::IsUnlocked(int unitId) const {
  const auto found = unlocked_.find(unitId);
  return found != unlocked_.end() && found->second;
}

bool BuildRedPoint::GetUnitIsNewLock(int unitId) const {
  // The offer is judged at each call and the entry is kept, so a new unit that is full or locked
  // now gets its badge once it opens.
  return std::ranges::find(new_, unitId) != new_.end() && BuildOffer(unitId).state == BuildOffer::State::Open;
}

bool BuildRedPoint::GetUnitGroupIsNewLock(BuildingType type) const {
  return std::ranges::any_of(new_, [&](int unitId) {
    return BuildDataManager::GetBuildTypeByUnitId(unitId) == type && GetUnitIsNewLock(unitId);
  });
}

int BuildRedPoint::CountNew() const {
  return int(std::ranges::count_if(new_, [this](int unitId) { return GetUnitIsNewLock(unitId); })) +
         GameManager::DecorationHandbookInfoModule().IsHaveRedDot();
}

void BuildRedPoint::SetBuildNotNewLock(int unitId) {
  // Nothing is sent for a unit that wasn't new, so calling this twice makes one request.
  if (std::erase(new_, unitId) == 0) return;
  ws::ReadNewUnlockUnitReq request;
  request.add_unitidlist(unitId);
  WebsocketClient::SendEvent("resource.unlock.review", request);
}

BuildRedPoint& NewBuildings() { return GameManager::UnlockControlModule().buildRedPoint; }

}  // namespace game
