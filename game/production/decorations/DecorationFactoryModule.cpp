/*
 * Runs the workshop as one slot, number 0 of the first decoration factory found, which goes from
 * Empty through InProduct to Complete and is collected from there. Product, FinishNow and Harvest
 * each check that state first and do nothing when it doesn't fit. The config says which event is
 * running, the server's message says how many were made, and BuildTimeManager holds the slot.
 * initProductionInfo is raised after changes so that listeners read all of it again.
 */
#include "game/production/decorations/DecorationFactoryModule.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/events/RewardDialogs.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

const ActivityProductConfig& Events() {
  return *GameManager::ConfigModule().newConfigTable.activityProductConfig;
}

}  // namespace

DecorationFactoryModule& DecorationWorkshop() { return GameManager::DecorationFactoryModule(); }

// --- The event ---

const ActivityProductDetailList* DecorationFactoryModule::GetActivityProductDetailList() {
  return Events().RunningAt(DateUtil::NewDate());
}

bool DecorationFactoryModule::HasActivityProducts() const {
  return GetActivityProductDetailList() &&
         GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::DecorationFactory);
}

int DecorationFactoryModule::GetProductCount(int itemId) const { return ValueOr(productCount_, itemId); }

void DecorationFactoryModule::GetPushBuildActivityInfo(const ws::PushBuildActivityInfo& message) {
  // The whole map is replaced, so items that the message leaves out lose their count. Product
  // doesn't count what it begins; the numbers change only here.
  productCount_ = {message.productcount().begin(), message.productcount().end()};
  initProductionInfo.Raise();
}

// --- The building ---

Uid DecorationFactoryModule::GetDecorationFactoryUniqueId() {
  const std::vector<Uid> uids = Run::Get<BuildDataManager>().GetFactoriesUniqueID(kDecorationFactory);
  return uids.empty() ? 0 : uids.front();
}

const ProductSlot* DecorationFactoryModule::GetDecorationFactoryProductInfo() {
  const UserProduct* product = GameManager::BuildTimeManager().GetProduct(GetDecorationFactoryUniqueId());
  return product ? product->Number(0) : nullptr;
}

bool DecorationFactoryModule::IsIn(SlotStatus state) {
  const ProductSlot* slot = GetDecorationFactoryProductInfo();
  return slot && slot->state == state;
}

void DecorationFactoryModule::Product(const ActivityProductDetailItem& item) {
  // The state is tested before the costs, so nothing is taken from the player while the workshop
  // is busy. An Empty state also proves that the slot exists, which the dereference below relies
  // on.
  if (!IsIn(SlotStatus::Empty) || !GameManager::PlayerData().SubItems(item.costs)) return;
  const Uid uid = GetDecorationFactoryUniqueId();
  const ws::MakeProductReq request({.itemid = item.itemId,
                                    .uniqueunitid = uid,
                                    .productid = GetDecorationFactoryProductInfo()->productId});
  GameManager::productModule().SendPlantProductList({request}, ProductType::Product);
  // The end is reckoned here as now plus the build time, so that the countdown can start without
  // waiting for the server's answer.
  GameManager::BuildTimeManager().MakeUntil(uid, item.itemId, 0, DateUtil::NewDate() + item.buildTime);
  initProductionInfo.Raise();
}

void DecorationFactoryModule::Harvest() {
  if (!IsIn(SlotStatus::Complete)) return;
  // A copy, because `collect` may run much later, when the reward dialog calls it, and the slot
  // behind the pointer may have changed by then.
  const ProductSlot slot = *GetDecorationFactoryProductInfo();
  const auto collect = [this, slot] {
    GameManager::productModule().Collect(GetDecorationFactoryUniqueId(), slot);
    GameManager::productModule().BatchSendProductList(ProductType::Product);
    initProductionInfo.Raise();
  };
  // Looked up in the whole config, not in the running event, since a decoration can be collected
  // after its event is over.
  const ActivityProductDetailItem* item = Events().Find(slot.itemId);
  // With nothing to show, the decoration is collected at once.
  if (!item || item->rewards.empty()) return collect();
  // Here collecting is left to the dialog, which gets `collect` together with the rewards; until
  // it is called the slot stays Complete.
  CloverChestAnimDialog::ShowDialog(
      {.claims = {{WorthAt(GameManager::PlayerData().Level(), item->rewards), collect}},
       .isBoxEnabled = false});
}

void DecorationFactoryModule::FinishNow() {
  if (!IsIn(SlotStatus::InProduct)) return;
  const Uid uid = GetDecorationFactoryUniqueId();
  const ProductSlot slot = *GetDecorationFactoryProductInfo();
  BuildTimeManager& production = GameManager::BuildTimeManager();
  // The last two arguments are the order, of which there is none, and the slot, which is number 0.
  // When the purchase fails the decoration simply goes on being made.
  if (!production.ConsumeGemForTime(TimePurchaseType::Product, uid, production.SecondsUntilDone(slot), 0, 0))
    return;
  // Has to come before Harvest, which does nothing unless the slot is Complete.
  production.Finish(uid, slot.productId);
  Harvest();
}

}  // namespace game
