#include "game/map/PeopleGoal.h"

#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildOffer.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"

namespace game {

std::optional<PeopleGoal> PeopleGoal::Next() {
  const UserResourceManager& units = GameManager::UserResourceManager();
  const MapLockModule& land = GameManager::MapLockModule();
  std::vector<PeopleGoal> goals;
  if (!land.canUnlockPrefabs.empty()) goals.push_back({MapLockModule::GetPeopleCost(land.NextPlot())});
  for (const BuildingType type : {BuildingType::Factory, BuildingType::Till})
    for (const int unitId : BuildOffer::Units(type, GarnishType::All))
      if (!units.IsBuildExceedsNumLimit(unitId))
        goals.push_back(
            {BuildingInfo::GetBuildConditionPopulationById(unitId, units.GetNextBuildNumOrMax(unitId)),
             unitId, BuildOffer(unitId).level});
  std::erase_if(goals,
                [](const PeopleGoal& goal) { return goal.people <= GameManager::PlayerData().Population(); });
  const auto next = std::ranges::min_element(goals, {}, [&](const PeopleGoal& goal) {
    return std::tuple(goal.level, goal.unitId && units.GetOwnBuildNum(goal.unitId) > 0, goal.people);
  });
  return next == goals.end() ? std::nullopt : std::optional(*next);
}

int PeopleGoal::LackingFor(int unitId) {
  const int copy = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
  const int needed = BuildingInfo::GetBuildConditionPopulationById(unitId, copy);
  return std::max(0, needed - GameManager::PlayerData().Population());
}

int PeopleGoal::LevelOfMoreHomes() {
  int level = 0;
  for (const BuildingType type : {BuildingType::Tenement, BuildingType::Community}) {
    if (BuildOffer::HasOpen(type)) return 0;
    for (const int unitId : BuildOffer::Units(type, GarnishType::All))
      if (const int opens = BuildOffer(unitId).level; opens && (!level || opens < level)) level = opens;
  }
  return level;
}

Phrase PeopleGoal::Name() const {
  return unitId ? ItemInfo::GetNameByUnitId(unitId) : LanguageHelper::Text("more_land");
}

}  // namespace game
