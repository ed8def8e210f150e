/*
 * Decides from what the player owns right now whether a task can be acted on, and finds the spot
 * to act at. IsTaskComplete picks a check by the type of the task's condition; the other methods
 * also answer callers directly. The checks keep no state: they read items, built units, plots and
 * workshop slots anew at each call. For crops and products either a finished result counts, or
 * free room together with the ingredients. Searches that find nothing give -1, null, an empty list
 * or a zero uid, so callers must test for these.
 */
#include "game/tasks/TaskChecks.h"

#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/orders/OrderSigns.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskSources.h"

namespace game {

namespace {

const NewPlayerData& Player() { return GameManager::PlayerData(); }
bool Has(int itemId, int count) { return Player().GetItemNum(itemId) >= count; }
bool HasIngredients(int itemId) { return Player().CheckItemsIsEnough(ItemInfo::GetItemCostList(itemId)); }

// The homes are tried in the order in which BuildingInfo lists them, and the first that fits ends
// the search. Without one the result is -1, so a caller has to test for a positive id.
int FirstHome(const std::function<bool(int unitId)>& fits) {
  for (const BuildingConfData* home : BuildingInfo::GetBuildsOfType(BuildingType::Tenement)) {
    if (fits(home->id)) return home->id;
  }
  return -1;
}

// Every wish of the request must be in stock. An unknown request gives null and counts as not
// complete, while one without any wishes would pass, since all_of holds for an empty list.
bool NPCTaskIsComplete(int npcTaskId) {
  const ws::TaskCommonInfo* request = TaskSources::NpcTask(npcTaskId);
  return request && std::ranges::all_of(request->taskcondinfo(), [](const TaskCondition& wish) {
           return Has(wish.condneedid(), wish.condneednum());
         });
}

}  // namespace

bool TaskChecks::IsTaskComplete(const ws::TaskCommonInfo& task) {
  if (StateOf(task) != TaskState::UnCompleted) return false;
  // What this id stands for depends on the type: a request for NpcOrder, a unit for the building
  // types, a crop for Plant, an item for ProduceCount and FeedCount. The types that don't pass it
  // on ignore it.
  const int id = ConditionOf(task).condneedid();
  switch (const TaskType type = TypeOf(ConditionOf(task))) {
    using enum TaskType;
    case NpcOrder:
      return NPCTaskIsComplete(id);
    case Build:
    case BuildCount:
    case StartBuild:
      // With false a unit still under construction isn't enough: there must be one to finish or
      // one to begin.
      return BuildTaskIsComplete(id, type, false);
    case FinishTradeOrder:
      return OrderSigns::IsReady(OrderType::Plane);
    case DispatchHarbor:
    case FillHarborSlot:
      return OrderSigns::IsReady(OrderType::Train);
    case Plant:
      return PlantTaskIsComplete(id);
    case ProduceCount:
    case FeedCount:
      return ProductTaskIsComplete(id);
    case TradeTip:
      return true;
    case StoreLvUpTip:
    case CargoStoreLvUpTip:
    case MapExpandTip:
      return CanPayRoom(type);
    case PopulationUpTip:
      return GetCanBuildId(false) > 0;
    default:
      return false;
  }
}

// --- Building ---

bool TaskChecks::BuildIsMixCount(int unitId) {
  // The limit comes first, so that price and people are looked up only for a copy that the level
  // allows. With 2 built and a limit of 3 they are those of copy 3; with 3 built the answer is
  // false at once.
  const int built = GameManager::UserResourceManager().GetOwnBuildNum(unitId);
  if (built >= BuildingInfo::GetBuildNumberForLevel(unitId)) return false;
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  const bool needsPeople = type == BuildingType::Factory || type == BuildingType::Till;
  return Player().CheckItemsIsEnough(BuildingInfo::GetBuildCostById(unitId, built + 1)) &&
         (!needsPeople ||
          Player().Population() >= BuildingInfo::GetBuildConditionPopulationById(unitId, built + 1));
}

bool TaskChecks::IsHaveBuildingState(int unitId, bool isJump) {
  return std::ranges::any_of(
      Run::Get<BuildDataManager>().GetUnits(unitId), [&](const BuiltConstructionData* unit) {
        return (isJump && unit->buildState == BuildState::InBuilding) ||
               (unit->buildState == BuildState::BuildFinish && BuildingInfo::IsMaterialEnough(unitId));
      });
}

TaskChecks::Sites TaskChecks::AllSites() {
  // The pointers lead into builtConstructions, so the list is for use at once and not for keeping
  // across changes to the buildings.
  Sites sites;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
    if (unit.buildState == BuildState::InBuilding || unit.buildState == BuildState::BuildFinish)
      sites.push_back(&unit);
  return sites;
}

bool TaskChecks::IsUnderWay(int unitId, const Sites& sites) {
  const auto isHome = [](int id) {
    // This leans on the order of BuildingType: each value up to Community counts as a home, so a
    // type inserted before it would become one here.
    return BuildDataManager::GetBuildTypeByUnitId(id) <= BuildingType::Community;
  };
  return std::ranges::any_of(sites, [&](const BuiltConstructionData* site) {
    // A site of the same kind counts whatever its materials. One of another kind counts only if
    // both are homes and the site's own materials are there.
    return site->unitId == unitId ||
           (isHome(site->unitId) && isHome(unitId) && BuildingInfo::IsMaterialEnough(site->unitId));
  });
}

bool TaskChecks::BuildTaskIsComplete(int unitId, TaskType type, bool isJump) {
  // StartBuild asks only for a beginning, so the materials to finish aren't needed. For other
  // types they must be there before a new copy counts; a copy that already stands is judged by
  // IsHaveBuildingState alone.
  const bool hasMaterials = type == TaskType::StartBuild || BuildingInfo::IsMaterialEnough(unitId);
  return (hasMaterials && BuildIsMixCount(unitId)) || IsHaveBuildingState(unitId, isJump);
}

int TaskChecks::GetCanBuildId(bool isJump) {
  return FirstHome(
      [=](int unitId) { return BuildTaskIsComplete(unitId, TaskType::PopulationUpTip, isJump); });
}

int TaskChecks::GetCanBuildIdNoRestrict(const std::vector<int>& homes) {
  const auto home = std::ranges::find_if(homes, BuildIsMixCount);
  return home == homes.end() ? -1 : *home;
}

int TaskChecks::GetBuildingIdByTenement() {
  return FirstHome([](int unitId) { return IsHaveBuildingState(unitId, true); });
}

std::vector<ItemConf> TaskChecks::CostOfRoom(TaskType room) {
  if (room != TaskType::MapExpandTip) {
    // Any room other than MapExpandTip and StoreLvUpTip ends up at the Product warehouse.
    const StashType store = room == TaskType::StoreLvUpTip ? StashType::Crop : StashType::Product;
    const StashModule& stash = GameManager::StashModule();
    return stash.IsStashFull(store) ? std::vector<ItemConf>() : stash.GetUpgradeCost(store);
  }
  const MapLockModule& land = GameManager::MapLockModule();
  if (land.IsMapFinished()) return {};
  std::vector<ItemConf> cost = MapLockModule::GetCostList(land.NextPlot());
  // The people go into the list like an item, under their own key, so that CanPayRoom covers goods
  // and people with one call.
  cost.push_back({kPopulationKey, MapLockModule::GetPeopleCost(land.NextPlot())});
  return cost;
}

bool TaskChecks::CanPayRoom(TaskType room) {
  const std::vector<ItemConf> cost = CostOfRoom(room);
  // An empty cost means that there is nothing to buy, not that it is free, so it has to be refused
  // before the items are compared.
  return !cost.empty() && Player().CheckItemsIsEnough(cost);
}

// --- The market ---

bool TaskChecks::IsCreateTradingAdd() { return TaskSources::HasFreeStall(); }

int TaskChecks::IsCreateNpcOrderTask(StashType type) {
  for (const ws::TaskCommonInfo* request : TaskSources::ShownNpcTasks()) {
    if (GetItemStashType(ConditionOf(*request).condneedid()) == type) return request->taskid();
  }
  return -1;
}

// --- Fields, workshops and warehouses ---

bool TaskChecks::PlantTaskIsComplete(int crop) {
  // A ripe plot of this crop settles it at once, even without ingredients. An empty plot is only
  // noted, because a later one may be ripe; plots under another crop give no room.
  bool hasRoom = false;
  for (const Soil* plot : Soil::GetSoils()) {
    if (plot->plant && plot->plant->unitId == crop && plot->plant->CanHarvest(true)) return true;
    hasRoom |= !plot->plant;
  }
  return hasRoom && HasIngredients(crop);
}

bool TaskChecks::ProductTaskIsComplete(int itemId) {
  bool hasRoom = false;
  // An item can have several sources, and each source several built copies, so the search goes
  // through all their slots. One finished slot with the item is enough; an empty slot counts only
  // together with the ingredients, checked after the loops.
  for (const int unitId : Run::Get<ItemSources>().GetItemSourceIds(itemId)) {
    for (const Uid uid : Run::Get<BuildDataManager>().GetFactoriesUniqueID(unitId)) {
      const UserProduct* work = GameManager::BuildTimeManager().GetProduct(uid);
      if (!work) continue;
      for (const ProductSlot& slot : work->output) {
        if (slot.itemId == itemId && slot.state == SlotStatus::Complete) return true;
        hasRoom |= slot.state == SlotStatus::Empty;
      }
    }
  }
  return hasRoom && HasIngredients(itemId);
}

Plant* TaskChecks::PlanIsCanHarvest() {
  const Soil* plot = Soil::BestSeen([](const Soil& one) { return one.plant && one.plant->CanHarvest(true); });
  return plot ? plot->plant.Get() : nullptr;
}

Soil* TaskChecks::GetOneSoil() { return Soil::GetSoils().empty() ? nullptr : Soil::GetSoils().front(); }

Soil* TaskChecks::GetPlantCompletePlot(int crop) {
  // The order of the values is the ranking, from worst to best, as std::max compares them by
  // number. Moving one changes which plot is chosen.
  enum Fit { kOtherCrop, kOtherRipe, kEmpty, kGrowing, kRipe };
  const auto fitOf = [crop](const Soil& plot) {
    if (!plot.plant) return kEmpty;
    const bool isRipe = plot.plant->CanHarvest(true);
    if (plot.plant->unitId == crop) return isRipe ? kRipe : kGrowing;
    return isRipe ? kOtherRipe : kOtherCrop;
  };
  // The first pass finds the best rank, the second the best seen plot of that rank. With one empty
  // plot and two where the crop grows, best is kGrowing, and the choice is between those two.
  // Starting at the lowest rank lets plots with an unripe other crop still match when there is
  // nothing better.
  Fit best = kOtherCrop;
  for (const Soil* plot : Soil::GetSoils()) best = std::max(best, fitOf(*plot));
  return Soil::BestSeen([&](const Soil& plot) { return fitOf(plot) == best; });
}

TaskChecks::Waiting TaskChecks::ProductIsComplete() {
  for (const auto& [uid, work] : GameManager::BuildTimeManager().Products()) {
    for (const ProductSlot& slot : work.output) {
      // Finished crops are passed over, and the search goes on to the next slot. When only crops
      // wait, the default result with uid 0 says that there is none.
      const bool isCrop = ItemInfo::GetItemTypeById(slot.itemId) == ItemUseingType::AgriculturalPdt;
      if (slot.state == SlotStatus::Complete && !isCrop) return {uid, slot.itemId};
    }
  }
  return {};
}

}  // namespace game
