/*
 * Answers questions about production by reading products_ together with the units on the map and
 * the plants on the plots. Lookups by uid give a fixed answer when there is no record, and walks
 * over the records pass over those whose unit the map doesn't know. Counts and the search for
 * finished goods take crops from Soil and skip the records of plots, so that a crop isn't met
 * twice. Where several buildings fit a request for one, AnyOf picks at random.
 */
#include "game/production/BuildTimeQueries.h"

#include "engine/core/Lookup.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/catalogue/ItemSources.h"
#include "game/production/ProductModule.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

const BuiltConstructionData* UnitOf(Uid uid) {
  return Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
}

// Accepts null, so that the result of GetProduct can be passed on unchecked.
const ProductSlot* NumberIn(const UserProduct* building, int slotId) {
  return building ? building->Number(slotId) : nullptr;
}

// 0 when there is none.
Uid AnyOf(const std::vector<Uid>& uids) {
  return uids.empty() ? 0 : uids[size_t(Run::Get<Random>().Range(0, int(uids.size())))];
}

}  // namespace

const UserProduct* BuildTimeQueries::GetProduct(Uid uid) const { return FindValue(products_, uid); }

bool BuildTimeQueries::IsFactory(int unitId) {
  return unitId != kPlowland && !ProductAnimator::IsAnimal(unitId);
}

int BuildTimeQueries::GetSlotCount(Uid uid) const {
  const UserProduct* product = GetProduct(uid);
  return product ? product->slotCount : 3;
}

int64_t BuildTimeQueries::GetProductIdBySlotId(Uid uid, int slotId) const {
  const ProductSlot* slot = NumberIn(GetProduct(uid), slotId);
  return slot ? slot->productId : 0;
}

int BuildTimeQueries::GetProductInfoMultipleBySlotId(Uid uid, int slotId) const {
  const ProductSlot* slot = NumberIn(GetProduct(uid), slotId);
  return slot ? slot->multiple : 0;
}

bool BuildTimeQueries::GetProductIsAllEmpty(Uid uid, SlotStatus state, bool conform) const {
  const UserProduct* product = GetProduct(uid);
  if (!product) return true;
  // For Empty, `conform` true demands that each slot is empty, and false that none is.
  const auto fits = [&](const ProductSlot& slot) { return (slot.state == state) == conform; };
  // An empty queue passes, as all_of is true for no elements. A building that has a record but
  // isn't complete gives false, whatever `conform` says.
  return ProductModule::BuildIsComplete(uid) && std::ranges::all_of(product->output, fits) &&
         std::ranges::all_of(product->queue, fits);
}

int BuildTimeQueries::GetProductEmptyNum(Uid uid) const {
  const UserProduct* product = GetProduct(uid);
  if (!product || !ProductModule::BuildIsComplete(uid)) return 0;
  // A building that is still being built gives 0 above, even if its places are empty.
  return static_cast<int>(std::ranges::count(product->Places(), SlotStatus::Empty, &ProductSlot::state));
}

std::map<int, int> BuildTimeQueries::GetProductNumDic(const std::vector<int>& unitIds,
                                                      bool onlyInProduct) const {
  std::map<int, int> counts;
  const auto count = [&](int itemId) {
    // Counts what comes out and not the item itself: if an item rewards 2 of id 7, counts[7] grows
    // by 2.
    for (const ItemConf& reward : ItemInfo::GetItemRewardList(itemId)) counts[reward.id] += reward.num;
  };
  for (const auto& [uid, product] : products_) {
    const BuiltConstructionData* unit = UnitOf(uid);
    // Plots are left out here because their crops are counted from Soil below.
    if (!unit || unit->unitId == kPlowland || std::ranges::count(unitIds, unit->unitId) == 0) continue;
    for (const auto* slots : {&product.queue, &product.output}) {
      for (const ProductSlot& slot : *slots) {
        if (slot.state == SlotStatus::InProduct || (slot.state == SlotStatus::Complete && !onlyInProduct))
          count(slot.itemId);
      }
    }
  }
  for (const Soil* soil : Soil::GetSoils()) {
    // Plants are counted whatever `unitIds` holds. With onlyInProduct, those that can be harvested
    // are left out.
    if (soil->plant && (!onlyInProduct || !soil->plant->CanHarvest(false))) count(soil->plant->unitId);
  }
  return counts;
}

bool BuildTimeQueries::IsFactoryByItemId(int itemId) const {
  const bool isBuilding = TypeOfItem(itemId) == ItemType::Build;
  std::vector<int> wanted = isBuilding ? BuildingInfo::GetProductIdList(itemId) : std::vector<int>();
  // A building without a product list is looked for under its own id, as any other item is.
  if (wanted.empty()) wanted = {itemId};
  std::map<int, int> counts = GetProductNumDic(
      isBuilding ? std::vector{itemId} : Run::Get<ItemSources>().GetItemSourceIds(itemId), true);
  // The operator adds a 0 for an id that nobody makes, so the map can't be const.
  return std::ranges::any_of(wanted, [&](int id) { return counts[id] > 0; });
}

Uid BuildTimeQueries::CheckBuildProductStateByUnitId(int unitId, bool wantFree) const {
  // Goes by the time and not by the state, so a slot whose finish has passed is no longer under
  // way, even if its state hasn't been brought up to date.
  const auto isUnderWay = [now = DateUtil::NewDate()](const ProductSlot& slot) {
    return slot.finishTime > now;
  };
  std::vector<Uid> fitting;
  for (const BuiltConstructionData* unit : Run::Get<BuildDataManager>().GetUnits(unitId)) {
    const UserProduct* product = GetProduct(unit->uid);
    // Only the output is looked at, and a building without a record counts as free. The comparison
    // below then keeps the idle ones for wantFree and the busy ones otherwise.
    const bool isBusy = product && std::ranges::any_of(product->output, isUnderWay);
    if (isBusy != wantFree) fitting.push_back(unit->uid);
  }
  return AnyOf(fitting);
}

Uid BuildTimeQueries::GetFreeStateProductBuild() const {
  std::vector<Uid> free;
  for (const auto& [uid, product] : products_) {
    const BuiltConstructionData* unit = UnitOf(uid);
    // A record without a unit on the map can't be offered, nor can plots and the decoration
    // factory.
    if (!unit || unit->unitId == kPlowland || unit->unitId == kDecorationFactory) continue;
    if (std::ranges::count(product.output, SlotStatus::Empty, &ProductSlot::state)) free.push_back(uid);
  }
  return AnyOf(free);
}

BuildTimeQueries::ProductCompleteInfo BuildTimeQueries::GetFirstCompleteProduct() const {
  // A ripe crop ends the search at once, with the slot in the result left at its default.
  for (const Soil* soil : Soil::GetSoils()) {
    if (soil->plant && soil->plant->CanHarvest(true)) return {soil->GetUid(), soil->plant->unitId};
  }
  const std::vector<ProductCompleteInfo> goods = FinishedGoods();
  // The records are ordered by uid, so this is the finished product in the building with the
  // lowest one.
  return goods.empty() ? ProductCompleteInfo() : goods.front();
}

// The slots are copied into the result, so it stays usable after the records change.
std::vector<BuildTimeQueries::ProductCompleteInfo> BuildTimeQueries::FinishedGoods() const {
  std::vector<ProductCompleteInfo> goods;
  for (const auto& [uid, product] : products_) {
    const BuiltConstructionData* unit = UnitOf(uid);
    if (!unit || unit->unitId == kPlowland) continue;
    for (const ProductSlot& slot : product.output)
      if (slot.state == SlotStatus::Complete) goods.push_back({uid, ProductModule::GoodsIn(slot).id, slot});
  }
  return goods;
}

}  // namespace game
