/*
 * Judges a unit for the current player: the constructor reads the next copy, the stored count, the
 * level and the season, and settles on one state. The listing filters and sorts a category by
 * configuration, and the questions about whole categories build an offer for each listed unit
 * until one is open. An offer is a snapshot, so it has to be made anew after the player's data
 * changes.
 */
#include "game/map/store/BuildOffer.h"

#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/level/LevelInfo.h"
#include "game/rules/BuildRules.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

// A decoration has one level for all its copies, while other buildings have conditions for each
// copy. The highest level among them counts: conditions for levels 3 and 5 give 5. Without a level
// condition the result is 0, which holds no player back.
int LevelOf(int unitId, int copy) {
  if (BuildDataManager::IsGarnishId(unitId)) return BuildingInfo::GetBuildLevelById(unitId);
  int level = 0;
  for (const UnlockCondition& condition : BuildingInfo::GetBuildConditionById(unitId, copy)) {
    if (condition.condType == 1 && TypeOfItem(condition.id) == ItemType::Level)
      level = std::max(level, condition.num);
  }
  return level;
}

bool IsListed(const BuildingConfData& unit, GarnishType garnishType) {
  if (unit.isShow == BuildOpenType::Close) return false;
  // Of all that lies flat, only the ways to the road editor. They need no art of their own.
  if (BuildDataManager::IsTypeIsRoad(unit.id) ? !BuildRules::IsDrawn(unit.id)
                                              : !ItemArt::IfExistSpriteAndPrefab(unit.id))
    return false;
  if (unit.buildingType != BuildingType::Garnish || garnishType == GarnishType::All) return true;
  return garnishType == GarnishType::Owned ? GameManager::PlayerData().GetBuildTakeInNum(unit.id) > 0
                                           : unit.garnishType == garnishType;
}

}  // namespace

BuildOffer::BuildOffer(int unitId)
    : unitId(unitId),
      type(BuildDataManager::GetBuildTypeByUnitId(unitId)),
      copy(GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId)),
      stored(GameManager::PlayerData().GetBuildTakeInNum(unitId)) {
  const UserResourceManager& units = GameManager::UserResourceManager();
  // A decoration may be the player's before the store sells it: as a present or a prize.
  const bool isOwned = type == BuildingType::Garnish && stored > 0;
  const int needed = LevelOf(unitId, copy);
  const bool isEarly = needed > GameManager::PlayerData().Level(),
             isOffSeason = !BuildingInfo::CheckGarnishActivityTime(unitId);
  isSold = !isEarly && !isOffSeason;
  // An owned decoration passes by the level check, but the limit on its number below still
  // applies.
  if (isEarly && !isOwned) {
    level = needed;
    // A player who has some already sees the kind as full for their level, not as locked. With 2
    // built and a third that needs level 12, the state is Full, the level 12 and the copy goes
    // back from 3 to 2.
    const bool hasOne = type != BuildingType::Garnish && units.GetBuildNum(unitId) > 0;
    state = hasOne ? State::Full : State::Locked;
    if (hasOne) copy = std::max(1, copy - 1);
  } else if (units.IsBuildExceedsNumLimit(unitId)) {
    state = State::Full;
  } else if (isOffSeason && stored == 0) {
    state = State::OffSeason;
  }
}

std::vector<int> BuildOffer::Units(BuildingType type, GarnishType garnishType) {
  std::vector<const BuildingConfData*> units = BuildingInfo::GetBuildsOfType(type);
  std::erase_if(units, [&](const BuildingConfData* unit) { return !IsListed(*unit, garnishType); });
  // False sorts before true, so roads lead, then what is within its sale time, then what has no
  // full sale period, and last what is timed but not on sale now. The sort is stable: equals keep
  // their order from the configuration.
  std::ranges::stable_sort(units, {}, [](const BuildingConfData* unit) {
    const bool isTimed = unit->startTime != 0 && unit->endTime != 0;
    return std::tuple(!BuildDataManager::IsTypeIsRoad(unit->id), !CheckActiveItem(unit->id), isTimed);
  });
  std::vector<int> ids;
  for (const BuildingConfData* unit : units) ids.push_back(unit->id);
  return ids;
}

// The order of the kinds decides, not the number of units: one field that can be built wins over
// many factories.
BuildingType BuildOffer::DefaultCategory() {
  const std::vector<int> units = BuildingInfo::GetCanBuildAllBuildList(LevelInfo::GetUnLockAllBuild());
  constexpr BuildingType kTypes[] = {BuildingType::Till, BuildingType::Factory, BuildingType::Community,
                                     BuildingType::Tenement, BuildingType::Special};
  for (const BuildingType type : kTypes)
    if (std::ranges::find(units, type, &BuildDataManager::GetBuildTypeByUnitId) != units.end()) return type;
  // Nothing can be paid for now: what there is still to build is worth saving for. Of decorations there are
  // never enough.
  const auto open = std::ranges::find_if(kTypes, HasOpen);
  return open == std::end(kTypes) ? BuildingType::Garnish : *open;
}

bool BuildOffer::HasOpen(BuildingType type) {
  return std::ranges::any_of(Units(type, GarnishType::All),
                             [](int unitId) { return BuildOffer(unitId).state == State::Open; });
}

bool BuildOffer::CheckActiveItem(int unitId) {
  const BuildingConfData* unit = BuildingInfo::GetBuildConfById(unitId);
  const int64_t now = DateUtil::NewDate();
  // Both ends of the period count as inside. A unit without times has 0 for both, and now is long
  // past its end, so it isn't active.
  return unit && unit->startTime <= now && now <= unit->endTime;
}

}  // namespace game
