// Orders of planes and ships, and friends who help with them.
#include "game/orders/OrderBoard.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/OrderManager.h"
#include "game/orders/PlaneDialog.h"
#include "game/orders/TrainWindowModule.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "server/features/Orders.h"
#include "tests/game/net/Deeds.h"

namespace game {
namespace {

// Scripts the requests a player makes about orders: each entry pairs a request name with a
// function that first sets up the server's record, then moves through the client's windows and
// last sets off the request inside me.Ask. Plane orders are looked up on the OrderBoard and other
// types in the OrderManager, both by place, while the server's copy is then edited by order id.
// Deeds that must not deliver ask for 99 wheat where nine are handed out.
int64_t OrderAt(OrderType type, size_t place) {
  return (type == OrderType::Plane ? OrderBoard::OwnOrders() : GameManager::OrderManager().GetOrderList(type))
      .at(place)
      ->orderid();
}

// The first order of that type asks for wheat instead, and the player has some.
void AskForWheat(Doer& me, OrderType type, std::vector<server::OrderGoods> goods, int helper = 0) {
  me.Have(kWheat, 9);
  // The id is read from the client's list before the server is entered, since the record there is
  // found by id and not by place.
  const int64_t id = OrderAt(type, 0);
  me.OnServer([&](server::Player& player) {
    server::Order& order = server::EditOrder(player, id);
    order.goods = std::move(goods);
    if (helper != 0) order.state = OrderCommonState::ReapHelp;
    // Written even when it is 0, so that no earlier helper stays on the order.
    order.helper = helper;
  });
}

// At the first order, whichever pays best.
void OpenBoard(Doer& me) {
  me.Tap({"tradingBtn"});
  // The deeds name the card at index 0, so the list has to stand at its start when they tap.
  GameManager::UIModule().FindDialog<PlaneDialog>()->orderContent->ScrollTo(0);
}

// The order is rewritten before the board opens, so the card that is tapped already asks for the
// given amount.
void ChoosePlane(Doer& me, int wheat) {
  AskForWheat(me, OrderType::Plane, {{kWheat, wheat}});
  OpenBoard(me);
  me.Tap({"PlaneDialog/orderContent/0/card"});
}

const DeedList kOrderDeeds(
    {"Orders",
     {{"order.plane.submit",
       [](Doer& me) {
         ChoosePlane(me, 4);
         me.Ask("sendSelfOrderBtn");
       }},
      {"order.plane.refresh",
       [](Doer& me) {
         ChoosePlane(me, 99);
         me.Tap({"refreshOrderBtn"});
         me.Ask("ExtensionPopupDialog/sureBtn");
       }},
      {"friend.help.launch",
       [](Doer& me) {
         ChoosePlane(me, 99);
         me.Ask("askForHelpBtn");
       }},
      {"friend.help.gift",
       [](Doer& me) {
         // The helper's id also puts the order into the state ReapHelp, which this deed needs for
         // its mail tag.
         AskForWheat(me, OrderType::Plane, {{kWheat, 2}}, 90002);
         OpenBoard(me);
         me.Ask("PlaneDialog/orderContent/0/mailTag");
       }},
      {"friend.help.submit",
       [](Doer& me) {
         constexpr int kHost = 90002;
         me.Have(kWheat, 9);
         Repeated<ws::UserOrderInfo> theirs;
         me.OnServer([&](server::Player& player) {
           server::Player& host = player.realm.GetPlayer(kHost);
           // With the host's other orders gone, the one added below is the only one that ends up
           // in the list.
           host.Edit<server::Orders>().all.clear();
           server::AddOrder(host, {.goods = {{kWheat, 2}}, .state = OrderCommonState::RequestedHelp});
           server::ListOrders(host, theirs);
         });
         GameManager::VisitHomeModule().visitPersonInfo.set_userid(std::to_string(kHost));
         GameManager::OrderHelpModule().RefreshOrderHelpModule();
         // Filled in after the refresh and before the dialog opens, so that the dialog has the
         // host's order to show.
         GameManager::OrderHelpModule().UpDataUserOrderDic(theirs);
         PlaneDialog::ShowDialog(OrderPanelType::Other);
         me.Ask("helpOtherBtn");
       }},
      {"order.slot.refresh",
       [](Doer& me) {
         // Names the first train order and its slot 0 directly, without a window.
         me.Ask([] {
           GameManager::TrainWindowModule().SendRefreshOrderSlotToSever(OrderAt(OrderType::Train, 0), 0);
         });
       }},
      {"order.slot.place",
       [](Doer& me) {
         AskForWheat(me, OrderType::Train, {{kWheat, 3, 2}, {kWheat, 2, 5}});
         me.Tap({"harborBtn", "crate0/button"});
         me.Ask("HarborSlotBubble/sendBtn");
       }},
      {"order.slot.multi.place",
       [](Doer& me) {
         AskForWheat(me, OrderType::Train, {{kWheat, 3, 2}, {kWheat, 2, 5}});
         me.Tap({"harborBtn"});
         me.Ask("oneStowageButton");
       }},
      {"order.unlock", [](Doer& me) {
         me.Have(kCoinKey, 9000);
         me.Tap({"harborBtn", "unlockBtn"});
         me.Ask("ExtensionPopupDialog/sureBtn");
       }}}});

}  // namespace
}  // namespace game
