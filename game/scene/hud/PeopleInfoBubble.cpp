#include "game/scene/hud/PeopleInfoBubble.h"

#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(PeopleInfoBubble, View)
WIDGET(PeopleUIBubble)

namespace {

Phrase Population() { return LanguageHelper::Format("bubble_popu", GameManager::PlayerData().Population()); }

// What more people would open, the nearest first.
Phrase NextGoal() {
  const UserResourceManager& units = GameManager::UserResourceManager();
  const MapLockModule& land = GameManager::MapLockModule();
  constexpr int kLand = 0;
  std::map<int, int> goals;  // buildings, by the people that their next copy needs
  if (!land.canUnlockPrefabs.empty()) goals.emplace(MapLockModule::GetPeopleCost(land.NextPlot()), kLand);
  for (const BuildingType type : {BuildingType::Factory, BuildingType::Till})
    for (const BuildingConfData* building : BuildingInfo::GetBuildsOfType(type))
      if (building->isShow == BuildOpenType::Open && !units.IsBuildExceedsNumLimit(building->id))
        goals.emplace(BuildingInfo::GetBuildConditionPopulationById(building->id,
                                                                    units.GetNextBuildNumOrMax(building->id)),
                      building->id);
  const auto next = goals.upper_bound(GameManager::PlayerData().Population());
  if (next == goals.end()) return LanguageHelper::Text("bubble_popu_all");
  const auto [people, unitId] = *next;
  return unitId == kLand
             ? LanguageHelper::Format("bubble_popu_land", people)
             : LanguageHelper::Format("bubble_popu_next", people, ItemInfo::GetNameByUnitId(unitId));
}

}  // namespace

void PeopleInfoBubble::OnEnable() {
  clickMode = false;
  peopleText->Set(Population());
  next->Set(NextGoal());
}

void PeopleUIBubble::Awake() {
  showAction.Add([this] {
    peopleText->Set(Population());
    itemInfo->SetActive(true);
  });
}

}  // namespace game
