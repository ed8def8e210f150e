/*
 * Ties the names of the server's messages about orders and trade to the methods that take them.
 * BindTradeHandlers has to run before such messages can reach the modules through this table. The
 * entries with a method hand it the message; those without one only settle how a refusal is
 * treated.
 */
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TrainWindowModule.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/orders.pb.h"
#include "game/shell/ServerEventManager.h"

namespace game {

void BindTradeHandlers(ServerEventManager& on) {
  on.Push("game.order.info", &OrderManager::PushRefreshOrderManagerData).WholeState().TellsRefusal();
  on.Push("game.order.info.all", &OrderManager::OnPushAllOrderInfo);
  on.Push("friend.help.launch", &OrderManager::PushAskFriendHelpOrder).AlsoState("game.order.info");

  on.Push("game.harbor.refresh.time", &TrainWindowModule::OnPushHarborOrderRefreshTime).TellsRefusal();

  on.Push("game.friend.help.info", &OrderHelpModule::PushFriendHelpGiftCount);
  on.Push("friend.help.submit", &OrderHelpModule::PushHelpFriendOrder);

  on.Push("game.ad.info.change", &TradeModule::GetPushAdInfoChange).TellsRefusal();
  on.Push("game.user.trade.change", &TradeModule::GetPushUserTradeChange);
  on.Push("trade.slot.unlock", &TradeModule::PushUserTradeUnlockSlot).TellsRefusal();
  on.Push("trade.shelve", &TradeModule::GetUserTradeShelveResp).TellsRefusal();
  on.Push("trade.unshelve", &TradeModule::PushUserTradeUnShelve).TellsRefusal();
  on.Push("trade.open.ad", &TradeModule::GetUserTradeOpenAdResp).TellsRefusal();
  on.Push("trade.world", &TradeModule::AcceptingAdvertiseProductInfo).TellsRefusal();
  // This one replaces the whole stall: the method clears its places and fills them from the
  // message, while game.user.trade.change alters a single place.
  on.Push("game.user.trade.info", &TradeModule::AcceptingPlayerProductInfo).WholeState();
  on.Push("trade.buy.permit.cnt", &TradeModule::OnTradeBuyPermitCnt);

  // No method is bound to these. For trade.ad.exchange and trade.sell.reward, TradeModule has
  // already changed its data when it sends the request.
  on.Kind("order.plane.refresh").TellsRefusal();
  on.Kind("order.plane.submit").TellsRefusal();
  on.Kind("order.slot.collect").TellsRefusal();
  on.Kind("order.slot.multi.place").TellsRefusal();
  on.Kind("order.slot.place").TellsRefusal();
  on.Kind("order.unlock").TellsRefusal();
  on.Kind("trade.ad.exchange").TellsRefusal();
  on.Kind("trade.sell.reward").TellsRefusal();
}

}  // namespace game
