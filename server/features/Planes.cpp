// The orders of the trading post, and those of the home screen among them.
#include "game/protocol/game/orders.pb.h"
#include "game/rules/ItemIds.h"
#include "server/features/Features.h"
#include "server/features/OrderMaker.h"
#include "server/features/Rewards.h"

namespace server {
namespace {

Order AnotherLike(Player& player, const Order& order) {
  OrderMaker make(player);
  make.Replace(order);
  return game::IsHomeOrder(order.diff) ? make.HomeOrder() : make.Plane();
}

// The game has dropped the order by itself, and only learns of the next one. None follows what a new building
// has brought on top.
void Submit(Player& player, const ws::SubmitPlaneOrderReq& request, ws::SubmitPlaneOrderResp& reply) {
  reply.set_orderid(request.orderid());
  Order order = EditOrder(player, request.orderid(), OrderType::Plane);
  const bool isAtHome = game::IsHomeOrder(order.diff);
  player.Edit<Orders>().all.erase(order.id);
  if (isAtHome || !IsBoardFull(player)) {
    Order& next = AddOrder(player, AnotherLike(player, order));
    if (isAtHome) MakeWait(player, next, OrderRulesOf(player).pause);
    TellOrder(player, next);
  }

  PayForOrder(player, order, request.gemexchangeitem());
  ThankHelpers(player, order);
  GiveRewards(player, order.PayAt(Now()));
  for (const OrderGoods& goods : order.goods)
    Did(player, {Verb::Delivered, goods.item, goods.count, game::kFreightStation});
  Did(player, {Verb::FinishedOrder, game::kFreightStation});
}

// The new one keeps the id, since the game never drops an order for a push.
void Discard(Player& player, const ws::RefreshPlaneOrderReq& request, ws::RefreshPlaneOrderResp& reply) {
  reply.set_orderid(request.orderid());
  Order& order = EditOrder(player, request.orderid(), OrderType::Plane);
  if (game::IsHelped(order.state))
    throw Refusal{game::NetWorkErrorCode::StateError, "a friend has filled this order"};
  order = AnotherLike(player, order);
  order.id = request.orderid();
  MakeWait(player, order, OrderRulesOf(player).discarded);
  TellOrder(player, order);
}

}  // namespace

FEATURE(Planes) {
  game.Answer("order.plane.submit", Submit);
  game.Answer("order.plane.refresh", Discard);
}

}  // namespace server
