/*
 * Looks up buildings in the config table by their id, and the terms of one copy by its number.
 * Costs, rewards and conditions go through CopyOf and ListOf, so an unknown building ends as an
 * empty list, 0 or an empty text. On these lie the checks against the player's level, people and
 * goods. References and pointers that are handed out lead into the table or to a static empty
 * list, so they last no longer than the table does.
 */
#include "game/player/catalogue/BuildingInfo.h"

#include "game/config/ConfigModule.h"
#include "game/items/PeopleConditionDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"

namespace game {

namespace {

// Values of condType. The first kind holds an item and how much of it, the second becomes an
// NpcBuildingCondition.
constexpr int kItemCondition = 1, kNpcCondition = 2;
constexpr int kUsualDecoration = 3205;

const BuildingConfig& BuildingCatalogue() {
  return *GameManager::ConfigModule().newConfigTable.buildingConfigData;
}

const BuildConfig* CopyOf(int unitId, int number) {
  const BuildingConfData* building = BuildingInfo::GetBuildConfById(unitId);
  return building ? building->Copy(number) : nullptr;
}
// Picks a list of the copy by a pointer to its member, such as costBeforeList. The empty list is
// static because a reference to it is returned.
template <class Row>
const std::vector<Row>& ListOf(int unitId, int number, std::vector<Row> BuildConfig::*list) {
  static const std::vector<Row> none;
  const BuildConfig* copy = CopyOf(unitId, number);
  return copy ? copy->*list : none;
}
int NextCopy(int unitId) { return GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId); }

// Asked in this order until one fails. IsCoinEnough and IsMaterialEnough aren't called here, so
// callers that care about the price must ask them too.
bool CanBuild(int unitId) {
  return GameManager::TaskModule().BuildIsMixCount(unitId) && ItemArt::IfExistSpriteAndPrefab(unitId) &&
         GameManager::UserResourceManager().BuildNpcRestrict(unitId, false);
}

}  // namespace

const BuildingConfData* BuildingInfo::GetBuildConfById(int unitId) {
  return BuildingCatalogue().GetOrDefault(unitId);
}
const std::vector<BuildingConfData>& BuildingInfo::GetAllBuildConf() {
  return BuildingCatalogue().buildingDetailV2.detailList;
}
std::vector<const BuildingConfData*> BuildingInfo::GetBuildsOfType(BuildingType type) {
  std::vector<const BuildingConfData*> builds;
  for (const BuildingConfData& building : GetAllBuildConf()) {
    if (building.buildingType == type) builds.push_back(&building);
  }
  return builds;
}
std::string BuildingInfo::GetBuildNameById(int unitId) {
  const BuildingConfData* building = GetBuildConfById(unitId);
  return building ? building->name : "";
}
IVec3 BuildingInfo::GetBuildBoundsById(int unitId) {
  const BuildingConfData* building = GetBuildConfById(unitId);
  return building ? IVec3(building->bounds) : IVec3(0);
}
int BuildingInfo::GetBuildCountById(int unitId) {
  const BuildingConfData* building = GetBuildConfById(unitId);
  return building ? building->count : 0;
}
const std::vector<int>& BuildingInfo::GetProductIdList(int unitId) {
  static const std::vector<int> none;
  const BuildingConfData* building = GetBuildConfById(unitId);
  return building ? building->productIdList : none;
}
// Searches the whole catalogue. If several buildings make the item, the first in the catalogue's
// order counts.
int BuildingInfo::GetBuildIdByItemId(int itemId) {
  for (const BuildingConfData& building : GetAllBuildConf()) {
    if (std::ranges::find(building.productIdList, itemId) != building.productIdList.end()) return building.id;
  }
  return 0;
}
int BuildingInfo::GetBuildTypeIdByUnitId(int unitId) {
  const BuildingConfData* building = GetBuildConfById(unitId);
  return building ? ItemId(building->buildingType) : 0;
}
int BuildingInfo::GetBuildTypeToUnitId(BuildingType type) {
  if (type == BuildingType::Garnish) return kUsualDecoration;
  const auto& all = GetAllBuildConf();
  const auto first = std::ranges::find(all, type, &BuildingConfData::buildingType);
  return first == all.end() ? 0 : first->id;
}

const std::vector<ItemConf>& BuildingInfo::GetBuildCostById(int unitId, int number) {
  return ListOf(unitId, number, &BuildConfig::costBeforeList);
}
// Returns a copy, since the row with 0 coins is made here. An unknown building looks free as well.
std::vector<ItemConf> BuildingInfo::GetBuildCostCoinNum(int unitId, int number) {
  const std::vector<ItemConf>& costs = GetBuildCostById(unitId, number);
  return costs.empty() ? std::vector<ItemConf>{{kCoinKey, 0}} : costs;
}
const std::vector<ItemConf>& BuildingInfo::GetBuildCostAfterById(int unitId, int number) {
  return ListOf(unitId, number, &BuildConfig::costAfterList);
}
const std::vector<ItemConf>& BuildingInfo::GetBuildRewardById(int unitId, int number) {
  return ListOf(unitId, number, &BuildConfig::rewardList);
}
const std::vector<UnlockCondition>& BuildingInfo::GetBuildConditionById(int unitId, int number) {
  return ListOf(unitId, number, &BuildConfig::unlockCondition);
}
std::string BuildingInfo::GetBuildRecommendedPosition(int unitId, int number) {
  const BuildConfig* copy = CopyOf(unitId, number);
  return copy ? copy->buildPos : "";
}
// Number 1, the default, stands for the next copy: if that is the third, 1 gives the time of copy
// 3, while 2 still gives that of copy 2.
int BuildingInfo::GetBuildTimeById(int id, int number) {
  if (TypeOfItem(id) != ItemType::Build) return ItemInfo::GetItemBuildTimeById(id);
  const BuildConfig* copy = CopyOf(id, number == 1 ? NextCopy(id) : number);
  return copy ? copy->buildTime : 0;
}
// The people are a row among the rewards; without one the building brings 0.
int BuildingInfo::GetBuildPopulation(int unitId, int number) {
  const ItemConf* people = FindRow(GetBuildRewardById(unitId, number), &ItemConf::id, kPopulationKey);
  return people ? people->num : 0;
}
std::vector<ItemConf> BuildingInfo::GetBuildPopulationLimit(int unitId, int number) {
  std::vector<ItemConf> limits;
  for (const UnlockCondition& condition : GetBuildConditionById(unitId, number)) {
    if (condition.condType == kItemCondition) limits.push_back({condition.id, condition.num});
  }
  return limits;
}
// The first limit on people counts, and others are passed over: level 5 and 40 people give 40.
int BuildingInfo::GetBuildConditionPopulationById(int unitId, int number) {
  for (const ItemConf& limit : GetBuildPopulationLimit(unitId, number)) {
    if (TypeOfItem(limit.id) == ItemType::Population) return limit.num;
  }
  return 0;
}
std::vector<NpcBuildingCondition> BuildingInfo::GetNpcBuildingCondition(int unitId, int number) {
  std::vector<NpcBuildingCondition> npcs;
  for (const UnlockCondition& condition : GetBuildConditionById(unitId, number)) {
    if (condition.condType == kNpcCondition) npcs.emplace_back(condition);
  }
  return npcs;
}
// 0 if the first copy asks for no level, or the building is unknown.
int BuildingInfo::GetBuildLevelById(int unitId) {
  for (const UnlockCondition& condition : GetBuildConditionById(unitId, 1)) {
    if (condition.condType == kItemCondition && condition.id == kLevelKey) return condition.num;
  }
  return 0;
}
int BuildingInfo::GetBuildNumberForLevel(int unitId) {
  return GetBuildNumberForLevel(unitId, GameManager::PlayerData().Level());
}
// Counts the copies that have a level condition which is met: if they need levels 1, 3 and 6,
// level 4 gives 2. A copy without such a condition isn't counted.
int BuildingInfo::GetBuildNumberForLevel(int unitId, int level) {
  const BuildingConfData* building = GetBuildConfById(unitId);
  if (!building) return 0;
  return static_cast<int>(std::ranges::count_if(building->buildConfig, [level](const BuildConfig& copy) {
    return std::ranges::any_of(copy.unlockCondition, [level](const UnlockCondition& condition) {
      return condition.id == kLevelKey && condition.num <= level;
    });
  }));
}

bool BuildingInfo::IsCoinEnough(int unitId, int number) {
  return MissingResources::IsResourceEnough(GetBuildCostById(unitId, number));
}
// Looks at the closing costs of copy 1, whereas IsCoinEnough takes the opening costs of the copy
// it is given.
bool BuildingInfo::IsMaterialEnough(int unitId) {
  return GameManager::PlayerData().CheckItemsIsEnough(GetBuildCostAfterById(unitId, 1));
}
// True means that the copy can't be built yet. Exactly as many people as needed are enough, and
// without a condition the need is 0, so the answer is false.
bool BuildingInfo::IsTillAndFactoryExceedsNumLimit(int unitId, bool tipFlag) {
  const int needed = GetBuildConditionPopulationById(unitId, NextCopy(unitId));
  const bool tooFew = GameManager::PlayerData().Population() < needed;
  if (tooFew && tipFlag) PeopleConditionDialog::ShowDialog();
  return tooFew;
}
// Only a decoration with both a start and an end can be out of season; anything else, even an
// unknown building, gets true. Both ends belong to the period.
bool BuildingInfo::CheckGarnishActivityTime(int unitId) {
  const BuildingConfData* building = GetBuildConfById(unitId);
  if (!building || building->buildingType != BuildingType::Garnish) return true;
  if (!building->startTime || !building->endTime) return true;
  const int64_t now = DateUtil::NewDate();
  return building->startTime <= now && now <= building->endTime;
}
// Keeps the order of unitIds, duplicates included.
std::vector<int> BuildingInfo::GetCanBuildAllBuildList(const std::vector<int>& unitIds) {
  std::vector<int> buildable;
  std::ranges::copy_if(unitIds, std::back_inserter(buildable), CanBuild);
  return buildable;
}
// Stops at the first that can be built, so the order of unitIds decides which one is offered.
int BuildingInfo::GetCanBuildAllBuild(const std::vector<int>& unitIds) {
  const auto first = std::ranges::find_if(unitIds, CanBuild);
  return first == unitIds.end() ? 0 : *first;
}

}  // namespace game
