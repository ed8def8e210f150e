#include "game/production/TimePurchases.h"

#include "engine/core/Log.h"
#include "game/net/WebsocketClient.h"
#include "game/player/MissingResources.h"
#include "game/player/Prices.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shop/RechargeStoreDialog.h"
#include "game/tasks/tutorial/NewGuideModule.h"

namespace game {

void TimePurchases::OpenShop(ShopItemType type) {
  LogInfo("打开商店");
  RechargeStoreDialog::ShowDialog(false, type);
}

bool TimePurchases::ConsumeGemForTime(TimePurchaseType type, Uid uid, float seconds, int64_t orderId,
                                      int slotId, const std::function<void()>& count) {
  // Such a product is ready by itself before the request arrives.
  if (type == TimePurchaseType::Product && seconds <= 1) return false;
  const int cost = Prices::GetTimeDiamondCost(seconds);
  if (!MissingResources::Pay({{kDiamondKey, cost}})) return false;
  const ws::ExchangeTimeReq request(
      {.uniqueunitid = uid,
       .slotid = slotId,
       .orderid = orderId,
       .exchangetype = int(type),
       .costitemnum = cost,
       .isinguide = Run::Get<Situation>().IsInGuide() || GameManager::NewGuideModule().TeachesToHurry()});
  if (count) count();
  WebsocketClient::SendEvent("resource.time.exchange", request);
  return true;
}

}  // namespace game
