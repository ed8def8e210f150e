#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TrainWindowModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/orders.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindTradeHandlers(ServerEventManager& on) {
  on.Push("game.order.info", &OrderManager::PushRefreshOrderManagerData);
  on.Push("game.order.info.all", &OrderManager::OnPushAllOrderInfo);
  on.Push("friend.help.launch", &OrderManager::PushAskFriendHelpOrder);

  on.Push("game.harbor.refresh.time", &TrainWindowModule::OnPushHarborOrderRefreshTime);

  on.Push("game.friend.help.info", &OrderHelpModule::PushFriendHelpGiftCount);
  on.Push("friend.help.submit", &OrderHelpModule::PushHelpFriendOrder);

  on.Push("game.ad.info.change", &TradeModule::GetPushAdInfoChange);
  on.Push("game.user.trade.change", &TradeModule::GetPushUserTradeChange);
  on.Push("trade.slot.unlock", &TradeModule::PushUserTradeUnlockSlot);
  on.Push("trade.shelve", &TradeModule::GetUserTradeShelveResp);
  on.Push("trade.unshelve", &TradeModule::PushUserTradeUnShelve);
  on.Push("trade.open.ad", &TradeModule::GetUserTradeOpenAdResp);
  on.Push("trade.world", &TradeModule::AcceptingAdvertiseProductInfo);
  on.Push("game.user.trade.info", &TradeModule::AcceptingPlayerProductInfo);
  on.Push("trade.buy.permit.cnt", &TradeModule::OnTradeBuyPermitCnt);
}

}  // namespace game
