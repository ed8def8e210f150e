/*
 * Begins or collects work in a building that is known only by its uid. Both entry points look up
 * the unit and choose a path by it: plots of land go to BuildManager, factories and pens to
 * ProductModule, where a request is first prepared and then sent with BatchSendProductList. Each
 * path checks the state of the building or plot before it asks for anything, and factories also
 * publish an event after each success.
 */
#include "game/production/UnattendedWork.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/edit/BuildManager.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

ProductModule& Requests() { return GameManager::productModule(); }

// 0 when there is no such building.
int CheckedUnitId(Uid uid) {
  const BuiltConstructionData* unit = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid);
  if (!unit) LogError("工厂不存在");
  return unit ? unit->unitId : 0;
}

Soil* PlotOf(Uid uid) {
  const std::vector<Soil*>& plots = Soil::GetSoils();
  const auto found = std::ranges::find(plots, uid, &Soil::GetUid);
  return found == plots.end() ? nullptr : *found;
}

// Of the output slots in that state and with that item, the one with the lowest number; null when there is
// none.
const ProductSlot* FirstOutput(Uid uid, SlotStatus state, int itemId) {
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(uid);
  if (!product) return nullptr;
  const ProductSlot* first = nullptr;
  // The whole list is walked, so its order doesn't matter: if slot 5 comes before slot 2 and both
  // match, 5 is taken first and then replaced by 2. The result points into the product's own list,
  // so it is meant to be used at once.
  for (const ProductSlot& slot : product->output) {
    if (slot.state == state && slot.itemId == itemId && (!first || slot.slotId < first->slotId))
      first = &slot;
  }
  return first;
}

// --- Making ---

void MakeInFactory(Uid uid, int itemId) {
  // A refusal ends it here: nothing is sent, and no event tells of work that hasn't begun.
  if (!Requests().MakeInFactory(uid, itemId)) return LogError("工厂{}不是空闲状态", uid);
  Requests().BatchSendProductList(ProductType::ProductQueue);
  Publish(ToggleFactoryProductEvent{uid});
}

void MakeInPen(Uid uid, int itemId) {
  // Item 0 is what an empty slot has to hold to be found.
  const ProductSlot* slot = FirstOutput(uid, SlotStatus::Empty, 0);
  if (!slot) return LogError("农厂{}不是空闲状态", uid);
  Requests().MakeInPen(uid, itemId, slot->slotId);
  Requests().BatchSendProductList(ProductType::Product);
}

// --- Collecting ---

void HarvestPlot(Uid uid, int itemId) {
  Soil* plot = PlotOf(uid);
  if (!plot) return LogError("耕地不存在");
  if (!plot->plant) return LogError("植物不存在");
  // Kept in a variable because the log prints it: true there means that the crop is the right one
  // but can't be harvested yet, false that something else grows on the plot.
  const bool isThatCrop = plot->plant->unitId == itemId;
  if (!isThatCrop || !plot->plant->CanHarvest(true))
    return LogError("植物未成熟, 植物是否匹配{}", isThatCrop);
  Run::Get<BuildManager>().HarvestByNpc(*plot);
}

void CollectProduct(Uid uid, int itemId, bool isFactory) {
  const ProductSlot* slot = FirstOutput(uid, SlotStatus::Complete, itemId);
  if (!slot) return LogError("{}{}没有产品{}成熟", isFactory ? "工场" : "农场", uid, itemId);
  Requests().Collect(uid, *slot);
  // Collecting is sent as Product for factories too, while their making above is sent as
  // ProductQueue.
  Requests().BatchSendProductList(ProductType::Product);
  if (isFactory) Publish(ToggleFactoryProductEvent{uid});
}

}  // namespace

void UnattendedWork::ProductByUidAndItemId(Uid uid, int itemId) {
  const int unitId = CheckedUnitId(uid);
  if (!unitId) return;
  // The order of the tests matters: what is neither a factory nor plowland is treated as a pen,
  // and MakeInPen then gives up if it finds no empty slot.
  if (BuildTimeManager::IsFactory(unitId)) return MakeInFactory(uid, itemId);
  if (unitId != kPlowland) return MakeInPen(uid, itemId);
  // Without a plot for that uid nothing is planted and nothing is logged.
  if (Soil* plot = PlotOf(uid)) Run::Get<BuildManager>().PlantByNpc(*plot, itemId);
}

void UnattendedWork::HarvestByUidAndItemId(Uid uid, int itemId) {
  const int unitId = CheckedUnitId(uid);
  if (!unitId) return;
  if (unitId == kPlowland) return HarvestPlot(uid, itemId);
  // Factories and pens are collected in the same way; the flag only chooses the word in the log
  // and whether the event is published.
  CollectProduct(uid, itemId, BuildTimeManager::IsFactory(unitId));
}

}  // namespace game
