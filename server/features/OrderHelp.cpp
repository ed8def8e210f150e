// Help with orders: a player asks, anybody else brings what is missing, and the player thanks them. Whoever
// brings more of the goods gets the pay, and the other half as much. Neighbours answer after a while with all
// of them, and ask too.
#include "game/protocol/game/orders.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "server/content/Settings.h"
#include "server/features/Buffs.h"
#include "server/features/Features.h"
#include "server/features/Feed.h"
#include "server/features/Gates.h"
#include "server/features/Gifts.h"
#include "server/features/Guides.h"
#include "server/features/OrderMaker.h"
#include "server/features/Orders.h"
#include "server/features/Rewards.h"
#include "server/features/Visits.h"
#include "server/neighbours/Habits.h"
#include "server/social/Chat.h"
#include "server/social/Friendships.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr const char* kNeighbourComes = "order help";

struct HelpRequests {
  DailyCount planes, ships;
  FIELDS(planes, ships)
};

// The orders of the last island that the player visited, as they saw them there: that holds, whatever the
// host gains or uses in the meantime.
struct OrdersSeen {
  std::map<int64_t, Order> all;
  FIELDS(all)
};

// What help is about: a plane's order as a whole, or one crate of a ship.
struct OrderPart {
  OrderPart(Order& order, int slot)
      : crate(order.type == OrderType::Train ? &CrateOf(order, slot) : nullptr),
        state(crate ? crate->state : order.state),
        helper(crate ? crate->helper : order.helper),
        needs(crate ? ItemCounts{{crate->item, crate->count}} : order.Needs()),
        reward(crate ? ItemCounts{{game::kExpKey, crate->exp}} : Sum(order.PayAt(Now()))),
        building(crate ? game::kHarbor : game::kFreightStation) {}

  OrderGoods* const crate;
  OrderCommonState& state;
  int& helper;
  void FillBy(int person) const {
    state = OrderCommonState::ReapHelp;
    helper = person;
  }

  const ItemCounts needs, reward;
  const int building;
};

// --- Asking ---

int RequestsLeft(Player& player, OrderType type) {
  const HelpRequests& made = player.Get<HelpRequests>();
  if (type == OrderType::Train) return GameSettings().harborhelpnum() - made.ships.Today();
  const int fromPass = PassBuff(player, int(game::BuffType::OrderHelpCount));
  return std::max(0, GameSettings().tradehelpnum() + fromPass - made.planes.Today());
}

void TellRequestsLeft(Player& player) {
  player.Push("game.friend.help.info",
              ws::AskFriendHelpGiftCount({.tradeaskremaincount = RequestsLeft(player, OrderType::Plane),
                                          .harboraskremaincount = RequestsLeft(player, OrderType::Train)}));
}

DailyCount& RequestsOf(Player& player, OrderType type) {
  return type == OrderType::Train ? player.Edit<HelpRequests>().ships : player.Edit<HelpRequests>().planes;
}

// What people do for each other uses up none of the day's requests: they can go on for a whole evening.
void TakeBackRequest(Player& owner, OrderType type) {
  if (DailyCount& made = RequestsOf(owner, type); made.Today() > 0) made.Add(-1);
  TellRequestsLeft(owner);
}

// Only the tutorial, which shows how the goods arrive, can't wait.
int64_t SecondsUntilANeighbourComes(Player& player, int64_t order) {
  constexpr int kHelpWithOrders = 18;
  if (IsInGuide(player, kHelpWithOrders)) return 3;
  const int latest = OrderRulesOf(player).help;
  return HeadStartOfFriends(player) + Dice(kNeighbourComes, order, Now()).Range(latest / 2, latest);
}

void AskFriends(Player& player, const ws::AskFriendHelpOrderReq& message, ws::AskFriendHelpOrderResp& reply) {
  using enum OrderCommonState;
  Order& order = EditOrder(player, message.orderid());
  const OrderPart part(order, message.slotid());
  const bool hasAsked = std::ranges::any_of(
      order.goods, [](const OrderGoods& crate) { return crate.state == RequestedHelp || crate.helper != 0; });
  if (order.finish != 0 || part.state != Idle || hasAsked)
    throw Refusal{NetWorkErrorCode::StateError, "no help can be asked for this"};
  if (RequestsLeft(player, order.type) <= 0)
    throw Refusal{NetWorkErrorCode::ErrUnlock, "no request is left today"};

  part.state = RequestedHelp;
  SetDeadline(player, kNeighbourComes, order.id, Now() + SecondsUntilANeighbourComes(player, order.id));
  RequestsOf(player, order.type).Add();
  Did(player, {Verb::AskedForHelp, part.needs.begin()->first, 1, part.building});
  TellRequestsLeft(player);
  ToMessage(player, order, *reply.mutable_orderinfo());
}

// --- Helping ---

// The order as helpers see it: with what its owner lacks of the goods, and the pay for bringing that. On a
// ship they take the crate's stars, which the owner would have got for loading it.
Order ForHelper(Player& owner, Order order) {
  if (FindNeighbour(owner.id)) return order;  // they ask for what they have none of
  ItemCounts stock = AllItems(owner);
  OrderGoods* asked = nullptr;
  int whole = 0, missing = 0;
  for (OrderGoods& goods : order.goods) {
    if ((order.type == OrderType::Train ? goods.state : order.state) != OrderCommonState::RequestedHelp)
      continue;
    asked = &goods;
    whole += goods.count;
    const int own = std::min(goods.count, stock[goods.item]);
    stock[goods.item] -= own;
    missing += goods.count -= own;
  }
  if (!asked) return order;
  // The owner may have got all of it in the meantime: a friend who comes still brings something.
  if (missing == 0) missing = asked->count = 1;
  if (order.type == OrderType::Train) return order;
  std::erase_if(order.goods, [](const OrderGoods& goods) { return goods.count == 0; });
  if (2 * missing <= whole) order.KeepHalfThePay();
  return order;
}

void ShowToHelpers(Player& host, Player& visitor, ws::GetFriendAssetResp& island) {
  OrdersSeen seen;
  for (ws::UserOrderInfo& message : *island.mutable_orderinfolist()) {
    const auto order = host.Get<Orders>().all.find(message.orderid());
    if (order == host.Get<Orders>().all.end()) continue;
    message.Clear();
    ToMessage(host, seen.all[order->first] = ForHelper(host, order->second), message);
  }
  // A guest looks every few seconds, and mostly sees the same.
  if (Pack(seen) != Pack(visitor.Get<OrdersSeen>())) visitor.Edit<OrdersSeen>() = std::move(seen);
}

void TellOwner(Player& owner, Order& order, int helper, const ItemCounts& brought) {
  CancelDeadline(owner, kNeighbourComes, order.id);
  TellOrder(owner, order);  // first: the news leads there
  Notify(owner, helper, game::SocialNotifyType::HelpOrder, brought);
}

void Help(Player& player, const ws::HelpFriendFinishOrderReq& message, ws::HelpFriendFinishOrderResp& reply) {
  if (message.userid() == player.id) throw Refusal{NetWorkErrorCode::ParamError, "nobody helps themselves"};
  Player& owner = player.realm.GetPlayer(message.userid());
  const Refusal tooLate{NetWorkErrorCode::ErrOrderHelp, "no help is needed there"};
  Order* found = FindOrder(owner, message.orderid());
  if (!found) throw tooLate;
  Order& order = *found;
  const OrderPart part(order, message.slotid());
  if (part.state != OrderCommonState::RequestedHelp) throw tooLate;

  const auto& allSeen = player.Get<OrdersSeen>().all;
  Order seen = allSeen.contains(order.id) ? allSeen.at(order.id) : order;
  const OrderPart missing(seen, message.slotid());
  ItemCounts ofOwner = part.needs;
  for (const auto& [item, count] : missing.needs) ofOwner[item] -= count;
  std::erase_if(ofOwner, [](const auto& goods) { return goods.second == 0; });
  // It is another order by now, or the owner has used up their part: two friends who put that on a stall for
  // a moment would be paid for goods that nobody gives. The guest looks again, and sees what is missing now.
  for (const auto& [item, count] : ofOwner)
    if (count < 0 || count > CountItem(owner, item)) throw tooLate;
  PayItems(player, missing.needs);
  PayItems(owner, ofOwner);
  GiveRewards(player, missing.reward);
  Did(player, {Verb::Helped, owner.id, 1, part.building});
  for (const auto& [item, count] : missing.needs) Did(player, {Verb::Delivered, item, count, part.building});
  part.FillBy(player.id);
  missing.FillBy(player.id);
  TakeBackRequest(owner, order.type);
  ToMessage(owner, seen, *reply.mutable_orderinfo());
  if (!part.crate && missing.reward == part.reward) order.KeepHalfThePay();
  TellOwner(owner, order, player.id, missing.needs);
  if (const Neighbour* neighbour = FindNeighbour(owner.id)) {
    SendThanks(player, owner.id);
    Speak(*neighbour, Occasion::Thanks, player);
  }
}

void ThankHelper(Player& player, const OrderPart& part) {
  // A crate that is Thankful doesn't count as loaded for every game.
  part.state = part.crate ? OrderCommonState::Product : OrderCommonState::Thankful;
  if (!FindNeighbour(part.helper) && player.realm.HasPlayer(part.helper))
    SendThanks(player.realm.GetPlayer(part.helper), player.id);
}

void Thank(Player& player, const ws::HelpFriendSendGiftReq& message, ws::HelpFriendSendGiftResp& reply) {
  Order& order = EditOrder(player, message.orderid());
  const OrderPart part(order, message.slotid());
  if (part.helper == 0) throw Refusal{NetWorkErrorCode::StateError, "nobody has helped there"};
  // A ship that has left took the letter along, maybe while the player was still tapping for it.
  if (part.state == OrderCommonState::ReapHelp) {
    ThankHelper(player, part);
    if (part.crate && order.finish == 0) SailIfFull(player, order);
  }
  TellOrder(player, order);
  ToMessage(player, order, *reply.mutable_orderinfo());
}

// --- Neighbours ---

// Until then a friend may bring what they have promised. 0 without a promise.
Moment PromisedUntil(Player& owner, const Order& order) {
  Moment latest = 0;
  for (const int helper : FriendsOf(owner.realm, owner.id))
    latest = std::max(
        latest, TimeOfPost(owner.realm, game::PromiseId(std::to_string(helper), std::to_string(owner.id),
                                                        order.id, order.start)));
  return latest ? latest + game::kPromiseHolds : 0;
}

// Unless the player has done it themselves in the meantime.
void NeighbourComes(Player& player, int64_t id) {
  if (!player.Get<Orders>().all.contains(id)) return;
  if (const Moment promised = PromisedUntil(player, player.Get<Orders>().all.at(id)); Now() < promised)
    return SetDeadline(player, kNeighbourComes, id, promised);
  Order& order = EditOrder(player, id);
  engine::Random dice = Dice(kNeighbourComes, id, Now());
  for (int slot = 0; slot < std::ssize(order.goods); ++slot)
    if (const OrderPart part(order, slot); part.state == OrderCommonState::RequestedHelp) {
      part.FillBy(AnyNeighbour(dice).id);
      if (!part.crate) order.KeepHalfThePay();
      TellOwner(player, order, part.helper, part.needs);
    }
}

// A new board. Half of the time some orders ask for help: with goods that all players who may come can make.
void AskAround(Player& neighbour, engine::Random& dice) {
  neighbour.Keep<Orders>();
  neighbour.Edit<Orders>().all.clear();
  FillBoard(neighbour);
  if (dice.Range(0, 2) != 0) return;
  OrderMaker make(neighbour);
  for (auto& [id, player] : neighbour.realm.Players())
    if (!FindNeighbour(id) && HasPassed(player, Gate::OrderHelp)) make.LetHelp(player);
  for (auto& [id, order] : neighbour.Edit<Orders>().all) {
    const bool isShip = order.type == OrderType::Train;
    if (dice.Range(0, isShip ? 2 : 4) != 0) continue;
    const int slot = dice.Range(0, int(order.goods.size()));
    if (isShip) {
      order.goods[size_t(slot)] = make.Crate();
    } else {
      Order wish = game::IsHomeOrder(order.diff) ? make.HomeOrder() : make.Plane();
      order.diff = wish.diff;
      order.goods = std::move(wish.goods);
      order.rewards = std::move(wish.rewards);
    }
    OrderPart(order, isShip ? slot : 0).state = OrderCommonState::RequestedHelp;
  }
}

}  // namespace

void ThankHelpers(Player& player, Order& order) {
  const int parts = order.type == OrderType::Train ? int(order.goods.size()) : 1;
  for (int slot = 0; slot < parts; ++slot)
    if (const OrderPart part(order, slot); part.state == OrderCommonState::ReapHelp)
      ThankHelper(player, part);
}

FEATURE(OrderHelp) {
  game.Answer("friend.help.launch", AskFriends);
  game.Answer("friend.help.submit", Help);
  game.Answer("friend.help.gift", Thank);
  on.StateOf("order help", kDays, TellRequestsLeft);
  on.Deeds([](Player& player, DeedList deeds) {
    if (CountDeeds(deeds, {Verb::Earned, int(game::BuffType::OrderHelpCount)}) > 0) TellRequestsLeft(player);
  });
  on.Deadline(kNeighbourComes, NeighbourComes);
  OnVisit(game, ShowToHelpers);
  AddChore(game, {.name = "orders", .every = 4 * kHour, .act = AskAround});
}

}  // namespace server
