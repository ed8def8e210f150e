#include "server/features/Orders.h"

#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "server/Directory.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Guides.h"
#include "server/features/Island.h"
#include "server/features/OrderMaker.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"
#include "server/social/Users.h"

namespace server {
namespace {

using game::NetWorkErrorCode;

constexpr const char* kOrderWaitEnds = "order";

int64_t BuildingOf(Player& player, OrderType type) {
  const int unit = type == OrderType::Plane ? game::kFreightStation : game::kHarbor;
  for (const auto& [id, building] : player.Get<Island>().buildings)
    if (building.unit == unit) return id;
  return 0;
}

ws::OrderSlotInfo& AddSlot(google::protobuf::RepeatedPtrField<ws::OrderSlotInfo>& slots, ItemConf item) {
  ws::OrderSlotInfo& slot = *slots.Add();
  slot.set_itemid(item.id);
  slot.set_itemnum(item.num);
  return slot;
}

// One who has left the game since has no name any more.
void NameHelper(Player& owner, int helper, ws::UserInfo& message) {
  if (const std::optional<Person> person = FindPerson(owner.realm, helper)) person->ToMessage(message);
}

// The tutorial has the player load their first ship, also one whose barns are bare.
void MakeAffordable(Player& player, const Order& ship) {
  for (const auto& [item, count] : ship.Needs())
    if (const int lacking = count - CountItem(player, item); lacking > 0)
      GiveItems(player, {{item, lacking}});
}

void TellOrders(Player& player) {
  ws::PushForOrderInfo all;
  ListOrders(player, *all.mutable_userorderinfolist());
  player.Push("game.order.info", all);
}

bool IsNewWorkshop(Player& player, const Deed& deed) {
  const game::BuildingConfData* kind =
      deed.verb == Verb::Built ? Data().buildings.GetOrDefault(deed.what) : nullptr;
  return kind && !kind->productIdList.empty() && CountUnits(player.Get<Island>(), deed.what) == 1;
}

// At the trading post. What waits for goods that take a night keeps no place from the orders of this evening.
int CountPlanes(Player& player) {
  const auto isForTomorrow = [&player](const OrderGoods& one) {
    return TakesANight(one.item) && CountItem(player, one.item) < one.count;
  };
  return int(std::ranges::count_if(player.Get<Orders>().all, [&](const auto& entry) {
    const Order& order = entry.second;
    return order.type == OrderType::Plane && !game::IsHomeOrder(order.diff) &&
           std::ranges::none_of(order.goods, isForTomorrow);
  }));
}

// The player's orders are those of their level, and some on top: for what a new workshop or pen makes, and
// for a new crop that takes a night. The game is told.
void GrowBoard(Player& player, DeedList deeds) {
  const int64_t known = player.Get<Orders>().lastId;
  constexpr int kNews = 2;  // of many levels at once: what the others bring is old beside that
  int newLevels = 0;
  if (CountDeeds(deeds, {Verb::Earned, game::kLevelKey}) > 0) {
    FillBoard(player);
    // What a level brings may lift the player to the next one before this is heard.
    const int level = CountItem(player, game::kLevelKey);
    newLevels = level - std::exchange(player.Edit<Orders>().level, level);
  }
  if (HasPassed(player, Gate::TradingPost)) {
    if (const int crop = NewCropOfTheNight(player, std::min(newLevels, kNews)))
      AddOrder(player, OrderMaker(player).PlaneForTomorrow(crop));
    for (const Deed& deed : deeds)
      if (IsNewWorkshop(player, deed))
        if (std::optional<Order> order = OrderMaker(player).PlaneForNews(deed.what))
          AddOrder(player, std::move(*order));
  }
  ws::PushForOrderInfo news;
  for (const auto& [id, order] : player.Get<Orders>().all)
    if (id > known) ToMessage(player, order, *news.add_userorderinfolist());
  if (news.userorderinfolist_size() > 0) player.Push("game.order.info", news);
}

// When each ship is back with other crates; 0: it is there.
void TellReturns(Player& player) {
  ws::PushHarborOrderRefreshTime returns;
  for (const auto& [id, order] : player.Get<Orders>().all) {
    if (order.type != OrderType::Train) continue;
    *returns.add_orderrefreshlist() = ws::OrderRefreshTime({.orderid = id, .refreshtime = order.finish});
  }
  player.Push("game.harbor.refresh.time", returns);
}

// Nothing in the game looks at the clock for an order, so it is told.
void EndOrderWait(Player& player, int64_t id) {
  if (!player.Get<Orders>().all.contains(id)) return;
  Order& order = EditOrder(player, id);
  if (order.type == OrderType::Train) {
    order = OrderMaker(player).Ship();
    order.id = id;
  }
  order.start = Now(), order.finish = 0;
  CancelDeadline(player, kOrderWaitEnds, id);
  TellOrder(player, order);
  if (order.type == OrderType::Train) TellReturns(player);
}

// The game doesn't always name the building: the order says which it is.
void BuyTime(Player& player, const ws::ExchangeTimeReq& request) {
  Order& order = EditOrder(player, request.orderid());
  if (order.finish == 0) {
    if (Now() >= order.start) throw Refusal{NetWorkErrorCode::StateError, "this order is there already"};
    order.start = Now();
    return PayItems(player, {{game::kDiamondKey, 0}});  // it came before this was heard, so the gems stay
  }
  // The tutorial shows it for one gem, once for each type.
  if (request.isinguide() && std::ranges::count(player.Get<Orders>().hurriedInGuide, order.type) == 0 &&
      TakeLesson(player)) {
    player.Edit<Orders>().hurriedInGuide.push_back(order.type);
    PayItems(player, {{game::kDiamondKey, 1}});
  } else {
    PayForTime(player, order.finish, request.costitemnum());
  }
  EndOrderWait(player, order.id);
}

}  // namespace

ItemCounts Order::Needs() const {
  ItemCounts needs;
  for (const OrderGoods& one : goods)
    if (!game::IsFilled(one.state)) AddCount(needs, one.item, one.count);
  return needs;
}

std::vector<ItemConf> Order::PayAt(Moment time) const {
  std::vector<ItemConf> pay = rewards;
  constexpr int kTimes = 3;
  if (GivesMore(Sender(diff), time))
    for (ItemConf& one : pay)
      if (one.id != game::kCoinKey && one.id != game::kExpKey) one.num *= kTimes;
  return pay;
}

void Order::KeepHalfThePay() {
  for (ItemConf& reward : rewards) reward.num /= 2;
  std::erase_if(rewards, [](const ItemConf& reward) { return reward.num == 0; });
}

Order* FindOrder(Player& player, int64_t id) {
  // Whoever asks for it changes it.
  player.realm.Afterwards([&player, asked = CountPleas(player) > 0] {
    if ((CountPleas(player) > 0) != asked) TellFriendsOfChange(player);
  });
  Orders* board = player.EditSeen<Orders>([&](const Orders& board) { return board.all.contains(id); });
  return board ? &board->all.at(id) : nullptr;
}

Order& EditOrder(Player& player, int64_t id) {
  if (Order* order = FindOrder(player, id)) return *order;
  throw Refusal{NetWorkErrorCode::ParamError, "there is no such order"};
}

Order& EditOrder(Player& player, int64_t id, OrderType type) {
  Order& order = EditOrder(player, id);
  if (order.type != type) throw Refusal{NetWorkErrorCode::ParamError, "that is another kind of order"};
  if (order.finish != 0) throw Refusal{NetWorkErrorCode::StateError, "this order isn't there yet"};
  return order;
}

Order& AddOrder(Player& player, Order order) {
  Orders& orders = player.Edit<Orders>();
  order.id = ++orders.lastId;
  return orders.all[order.id] = order;
}

void MakeWait(Player& player, Order& order, int seconds) {
  order.start = Now();
  order.finish = Now() + seconds;
  SetDeadline(player, kOrderWaitEnds, order.id, order.finish);
  if (order.type == OrderType::Train) TellReturns(player);
}

bool IsBoardFull(Player& player) { return CountPlanes(player) >= OrderRulesOf(player).planes; }

void FillBoard(Player& player) {
  if (!HasPassed(player, Gate::TradingPost)) return;
  int planes = CountPlanes(player), home = 0, ships = 0;
  for (const auto& [id, order] : player.Get<Orders>().all)
    ships += order.type == OrderType::Train, home += game::IsHomeOrder(order.diff);
  const bool lacksShip = ships == 0 && HasPassed(player, Gate::Harbor);
  const OrderRules& rules = OrderRulesOf(player);
  if (planes >= rules.planes && home >= rules.home && !lacksShip) return;

  OrderMaker make(player);
  for (; planes < rules.planes; ++planes) AddOrder(player, planes == 0 ? make.FirstPlane() : make.Plane());
  for (; home < rules.home; ++home) AddOrder(player, make.HomeOrder());
  if (lacksShip) MakeAffordable(player, AddOrder(player, make.FirstShip()));
}

void PayForOrder(Player& player, const Order& order,
                 const google::protobuf::RepeatedPtrField<ws::CommonItemInfo>& bought) {
  // The game has taken all of this already, and so is told what is left, also of what costs nothing.
  ItemCounts cost;
  ItemCounts needs, filled;
  for (const OrderGoods& goods : order.goods) {
    const bool isFilled = game::IsHelped(order.state) || game::IsFilled(goods.state);
    AddCount(isFilled ? filled : needs, goods.item, goods.count);
    cost[goods.item] = 0;
  }
  for (const ws::CommonItemInfo& item : bought) {
    int& needed = needs[item.itemid()];
    if (item.itemcnt() < 1 || item.itemcnt() > needed + filled[item.itemid()])
      throw Refusal{NetWorkErrorCode::ParamError, "the order doesn't need that"};
    const int paid = std::min(item.itemcnt(), needed);
    needed -= paid;
    AddCount(cost, game::kDiamondKey, GemPrice(item.itemid(), paid));
  }
  for (const auto& [item, count] : needs) AddCount(cost, item, count);
  PayItems(player, cost);
}

void ToMessage(Player& owner, const Order& order, ws::UserOrderInfo& message) {
  const bool isShip = order.type == OrderType::Train;
  message.set_uniqueunitid(BuildingOf(owner, order.type));
  message.set_orderid(order.id);
  message.set_ordertype(int(order.type));
  message.set_state(int(order.state));
  message.set_diff(order.diff);
  message.set_starttime(order.start);
  message.set_finishtime(order.finish);
  if (order.helper != 0) NameHelper(owner, order.helper, *message.mutable_userinfo());
  for (const OrderGoods& goods : order.goods) {
    ws::OrderSlotInfo& slot = AddSlot(*message.mutable_slots(), {goods.item, goods.count});
    slot.set_state(int(goods.state));
    if (goods.helper != 0) NameHelper(owner, goods.helper, *slot.mutable_userinfo());
    if (isShip)
      AddSlot(*message.mutable_placerewardslot(), WorthFor(owner, {{game::kExpKey, goods.exp}}).front())
          .set_state(game::IsFilled(goods.state));
  }
  for (const ItemConf& reward : WorthFor(owner, order.PayAt(Now())))
    AddSlot(isShip ? *message.mutable_rewardslot() : *message.mutable_orderreward(), reward);
  if (isShip) return;
  for (const ItemConf& reward : WorthFor(owner, order.PayAt(Now() + kDay)))
    AddSlot(*message.mutable_rewardslot(), reward);  // what it brings tomorrow
}

void TellOrder(Player& player, const Order& order) {
  ws::PushForOrderInfo message;
  ToMessage(player, order, *message.add_userorderinfolist());
  player.Push("game.order.info", message);
}

void ListOrders(Player& owner, google::protobuf::RepeatedPtrField<ws::UserOrderInfo>& list) {
  for (const auto& [id, order] : owner.Get<Orders>().all) ToMessage(owner, order, *list.Add());
}

int CountPleas(Player& player) {
  int pleas = 0;
  for (const auto& [id, order] : player.Get<Orders>().all)
    pleas += (order.state == OrderCommonState::RequestedHelp) +
             int(std::ranges::count(order.goods, OrderCommonState::RequestedHelp, &OrderGoods::state));
  return pleas;
}

FEATURE(Orders) {
  constexpr int kOrderTime = 1;  // see TimePurchaseType
  Rows<OrderRules>();
  // A night's crop that the player has used up makes room for another order. The state that they are told on
  // entering has it.
  game.BeforeEnter([](Player& player) { player.realm.Do([&] { FillBoard(player); }); });
  on.Snapshot([](Player& player, ws::GetUserAssetResp& state) {
    ListOrders(player, *state.mutable_orderinfolist());
  });
  on.State(TellReturns);
  on.PartOfState(TellOrders);
  on.TellAnew("orders", kDays, TellOrders);  // others pay double
  on.Deeds(GrowBoard);
  on.Deadline(kOrderWaitEnds, EndOrderWait);
  on.SpeedUp(kOrderTime, BuyTime);
}

}  // namespace server
