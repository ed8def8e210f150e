// What tasks, tutorials, workers and the developers' tools ask of BuildTimeManager.
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

const BuiltConstructionData* UnitOf(Uid uid) {
  return Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
}

// 0 when there is none.
Uid AnyOf(const std::vector<Uid>& uids) {
  return uids.empty() ? 0 : uids[size_t(Run::Get<Random>().Range(0, int(uids.size())))];
}

// Of those in that state and with that item, the one with the lowest number; null when there is none.
const ProductSlot* FirstOutput(const UserProduct* product, SlotStatus state, int itemId) {
  if (!product) return nullptr;
  const ProductSlot* first = nullptr;
  for (const ProductSlot& slot : product->output) {
    if (slot.state == state && slot.itemId == itemId && (!first || slot.slotId < first->slotId))
      first = &slot;
  }
  return first;
}

Soil* SoilOf(Uid uid) {
  const std::vector<Soil*> soils = Soil::GetSoils();
  const auto found = std::ranges::find(soils, uid, &Soil::GetUid);
  return found == soils.end() ? nullptr : *found;
}

void HarvestPlot(Soil* soil, int itemId) {
  if (!soil) return LogError("耕地不存在");
  if (!soil->plant) return LogError("植物不存在");
  const bool isThatCrop = soil->plant->unitId == itemId;
  if (!isThatCrop || !soil->plant->CanHarvest(true))
    return LogError("植物未成熟, 植物是否匹配{}", isThatCrop);
  Run::Get<BuildManager>().HarvestByNpc(*soil);
}

}  // namespace

// --- Questions ---

int64_t BuildTimeManager::GetProductIdBySlotId(Uid uid, int slotId) const {
  const UserProduct* product = GetProduct(uid);
  const ProductSlot* slot = product ? product->Number(slotId) : nullptr;
  return slot ? slot->productId : 0;
}

int BuildTimeManager::GetProductInfoMultipleBySlotId(Uid uid, int slotId) const {
  const UserProduct* product = GetProduct(uid);
  const ProductSlot* slot = product ? product->Number(slotId) : nullptr;
  return slot ? slot->multiple : 0;
}

bool BuildTimeManager::GetProductIsAllEmpty(Uid uid, SlotStatus state, bool conform) const {
  const UserProduct* product = GetProduct(uid);
  if (!product) return true;
  const auto fits = [&](const ProductSlot& slot) { return (slot.state == state) == conform; };
  return ProductModule::BuildIsComplete(uid) && std::ranges::all_of(product->output, fits) &&
         std::ranges::all_of(product->queue, fits);
}

int BuildTimeManager::GetProductEmptyNum(Uid uid) const {
  const UserProduct* product = GetProduct(uid);
  if (!product || !ProductModule::BuildIsComplete(uid)) return 0;
  return static_cast<int>(std::ranges::count(product->Places(), SlotStatus::Empty, &ProductSlot::state));
}

std::map<int, int> BuildTimeManager::GetProductNumDic(const std::vector<int>& unitIds,
                                                      bool onlyInProduct) const {
  std::map<int, int> counts;
  const auto count = [&](int itemId) {
    for (const ItemConf& reward : ItemInfo::GetItemRewardList(itemId)) counts[reward.id] += reward.num;
  };
  std::vector<int> left = unitIds;  // one building of each kind
  for (const auto& [uid, product] : products_) {
    const BuiltConstructionData* unit = UnitOf(uid);
    if (!unit || unit->unitId == kPlowland || std::erase(left, unit->unitId) == 0) continue;
    for (const auto* slots : {&product.queue, &product.output}) {
      for (const ProductSlot& slot : *slots) {
        if (slot.state == SlotStatus::InProduct || (slot.state == SlotStatus::Complete && !onlyInProduct))
          count(slot.itemId);
      }
    }
  }
  for (const Soil* soil : Soil::GetSoils()) {
    if (soil->plant && (!onlyInProduct || !soil->plant->CanHarvest(false))) count(soil->plant->unitId);
  }
  return counts;
}

bool BuildTimeManager::IsFactoryByItemId(int itemId) const {
  const bool isBuilding = TypeOfItem(itemId) == ItemType::Build;
  std::vector<int> wanted = isBuilding ? BuildingInfo::GetProductIdList(itemId) : std::vector<int>();
  if (wanted.empty()) wanted = {itemId};
  std::map<int, int> counts = GetProductNumDic(
      isBuilding ? std::vector{itemId} : Run::Get<ItemSources>().GetItemSourceIds(itemId), true);
  return std::ranges::any_of(wanted, [&](int id) { return counts[id] > 0; });
}

Uid BuildTimeManager::CheckBuildProductStateByUnitId(int unitId, bool wantFree) const {
  const auto isUnderWay = [now = DateUtil::NewDate()](const ProductSlot& slot) {
    return slot.finishTime > now;
  };
  std::vector<Uid> fitting;
  for (const BuiltConstructionData* unit : Run::Get<BuildDataManager>().GetUnits(unitId)) {
    const UserProduct* product = GetProduct(unit->uid);
    const bool isBusy = product && std::ranges::any_of(product->output, isUnderWay);
    if (isBusy != wantFree) fitting.push_back(unit->uid);
  }
  return AnyOf(fitting);
}

Uid BuildTimeManager::GetFreeStateProductBuild() const {
  std::vector<Uid> free;
  for (const auto& [uid, product] : products_) {
    const BuiltConstructionData* unit = UnitOf(uid);
    if (!unit || unit->unitId == kPlowland || unit->unitId == kDecorationFactory) continue;
    if (FirstOutput(&product, SlotStatus::Empty, 0)) free.push_back(uid);
  }
  return AnyOf(free);
}

BuildTimeManager::ProductCompleteInfo BuildTimeManager::GetFirstCompleteProduct() const {
  for (const Soil* soil : Soil::GetSoils()) {
    if (soil->plant && soil->plant->CanHarvest(true)) return {soil->GetUid(), soil->plant->unitId};
  }
  for (const auto& [uid, product] : products_) {
    if (Run::Get<BuildDataManager>().IsPlowland(uid)) continue;
    const auto done = std::ranges::find(product.output, SlotStatus::Complete, &ProductSlot::state);
    if (done != product.output.end()) return {uid, done->itemId};
  }
  return {};
}

// --- Without a window ---

void BuildTimeManager::PushPlantBuffRefreshEvent(Uid uid, int64_t finishTime) const {
  const Soil* soil = SoilOf(uid);
  if (soil && soil->plant) soil->plant->RefreshFinishTimeAndState(finishTime, true, false);
}

void BuildTimeManager::ProductByUidAndItemId(Uid uid, int itemId) {
  const BuiltConstructionData* unit = UnitOf(uid);
  if (!unit) return LogError("工厂不存在");
  ProductModule& requests = GameManager::productModule();
  if (unit->unitId == kPlowland) {
    if (Soil* soil = SoilOf(uid)) Run::Get<BuildManager>().PlantByNpc(*soil, itemId);
  } else if (IsFactory(unit->unitId)) {
    if (!requests.MakeInFactory(uid, itemId)) return LogError("工厂{}不是空闲状态", uid);
    requests.BatchSendProductList(ProductType::ProductQueue);
    Publish(ToggleFactoryProductEvent{uid});
  } else {
    const ProductSlot* slot = FirstOutput(GetProduct(uid), SlotStatus::Empty, 0);
    if (!slot) return LogError("农厂{}不是空闲状态", uid);
    requests.MakeInPen(uid, itemId, slot->slotId);
    requests.BatchSendProductList(ProductType::Product);
  }
}

void BuildTimeManager::HarvestByUidAndItemId(Uid uid, int itemId) {
  const BuiltConstructionData* unit = UnitOf(uid);
  if (!unit) return LogError("工厂不存在");
  if (unit->unitId == kPlowland) return HarvestPlot(SoilOf(uid), itemId);
  const bool isFactory = IsFactory(unit->unitId);
  const ProductSlot* slot = FirstOutput(GetProduct(uid), SlotStatus::Complete, itemId);
  if (!slot) return LogError("{}{}没有产品{}成熟", isFactory ? "工场" : "农场", uid, itemId);
  GameManager::productModule().Collect(uid, *slot);
  GameManager::productModule().BatchSendProductList(ProductType::Product);
  if (isFactory) Publish(ToggleFactoryProductEvent{uid});
}

}  // namespace game
