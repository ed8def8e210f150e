/*
 * Turns remaining seconds into a price in gems, takes the gems and tells the server what they were
 * spent on. A hurry that the guide has promised for nothing costs 0, but takes the same way
 * through payment and request.
 */
#include "game/production/TimePurchases.h"

#include "engine/core/Log.h"
#include "game/map/BuildDataManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/MissingResources.h"
#include "game/player/Prices.h"
#include "game/production/ProductionGuide.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/shell/Situation.h"
#include "game/shop/RechargeStoreDialog.h"

namespace game {

void TimePurchases::OpenShop(ShopItemType type) {
  LogInfo("打开商店");
  RechargeStoreDialog::ShowDialog(false, type);
}

namespace {

// The fairy has promised it for nothing.
bool IsPresent(TimePurchaseType type, Uid uid) {
  return type == TimePurchaseType::Product &&
         ProductionGuide::IsFirstHurryFree(Run::Get<BuildDataManager>().UniqueIdToUnitId(uid));
}

}  // namespace

int TimePurchases::PriceOf(TimePurchaseType type, Uid uid, float seconds) {
  return IsPresent(type, uid) ? 0 : Prices::GetTimeDiamondCost(seconds);
}

// False means that nothing was bought: the product is as good as ready, or the payment didn't go
// through. In both cases `count` isn't called and no request is sent.
bool TimePurchases::ConsumeGemForTime(TimePurchaseType type, Uid uid, float seconds, int64_t orderId,
                                      int slotId, const std::function<void()>& count) {
  // Such a product is ready by itself before the request arrives.
  if (type == TimePurchaseType::Product && seconds <= 1) return false;
  // Worked out once, so that the amount taken and the amount reported are the same.
  const int cost = PriceOf(type, uid, seconds);
  if (!MissingResources::Pay({{kDiamondKey, cost}})) return false;
  // Filled in before `count` runs, so that the request describes the moment of payment even if
  // `count` changes what the guide or the building says.
  const ws::ExchangeTimeReq request(
      {.uniqueunitid = uid,
       .slotid = slotId,
       .orderid = orderId,
       .exchangetype = int(type),
       .costitemnum = cost,
       .isinguide = Run::Get<Situation>().IsInGuide() || IsPresent(type, uid)});
  if (count) count();
  WebsocketClient::SendEvent("resource.time.exchange", request);
  // True says that the gems are taken and the request is on its way, not that the server has
  // answered.
  return true;
}

}  // namespace game
