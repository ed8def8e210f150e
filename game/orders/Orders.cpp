/*
 * Keeps orders by id, with a separate list of places for each type, and answers questions about
 * their state and goods. Removing an order leaves its id behind in places_: Of skips such an id,
 * and Merge hands its place to a newcomer. The functions after the book keep nothing and read the
 * records passed to them, for the time left also the clock.
 */
#include "game/orders/Orders.h"

#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "game/rules/ItemIds.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

// States outside the help sequence, such as Idle and Product, count as no request.
OrderHelpState HelpStateOf(OrderCommonState state) {
  switch (state) {
    case OrderCommonState::RequestedHelp:
      return OrderHelpState::RequestedHelp;
    case OrderCommonState::ReapHelp:
      return OrderHelpState::ReapHelp;
    case OrderCommonState::Thankful:
      return OrderHelpState::Thankful;
    default:
      return OrderHelpState::NoRequestHelp;
  }
}

}  // namespace

// --- The book ---

void OrderBook::Merge(const ws::UserOrderInfo& order) {
  const auto type = OrderType(order.ordertype());
  if (order.orderid() > 0 && (type == OrderType::Train || type == OrderType::Plane)) {
    std::vector<int64_t>& places = places_[type];
    if (std::ranges::count(places, order.orderid()) == 0) {
      // An id without an order marks a free place. With places 7, 8, 9 and order 8 removed, order
      // 12 makes them 7, 12, 9, and the others stay where they were.
      const auto free = std::ranges::find_if(places, [this](int64_t id) { return !orders_.contains(id); });
      free == places.end() ? places.push_back(order.orderid()) : void(*free = order.orderid());
    }
    orders_[order.orderid()] = order;
    return;
  }
  LogError("ProcessOrderList  order id is 0");
  FirebaseAnalyticsUtil::LogErrorEvent("order.plane.refresh", "ProcessOrderList order id is 0");
}

void OrderBook::Reset(const Repeated<ws::UserOrderInfo>& all) {
  // The missing ones go first, so that their places are free when the new ones are merged. The
  // other way round, new orders would be added at the end.
  std::erase_if(orders_, [&all](const auto& known) {
    return std::ranges::count(all, known.first, &ws::UserOrderInfo::orderid) == 0;
  });
  for (const ws::UserOrderInfo& order : all) Merge(order);
}

OrderList OrderBook::Of(OrderType type) const {
  OrderList list;
  if (const auto* places = FindValue(places_, type))
    for (const int64_t id : *places)
      if (const ws::UserOrderInfo* order = Find(id)) list.push_back(order);
  return list;
}

const ws::UserOrderInfo* OrderBook::Find(int64_t orderId) const { return FindValue(orders_, orderId); }

ws::UserOrderInfo* OrderBook::Edit(int64_t orderId, OrderType type) {
  const auto found = orders_.find(orderId);
  // An id of the other type gives null as well, so a caller can't change a ship as if it were a
  // plane's order.
  return found == orders_.end() || found->second.ordertype() != int(type) ? nullptr : &found->second;
}

// --- An order ---

OrderHelpState HelpStateOf(const ws::UserOrderInfo& plane) { return HelpStateOf(StateOf(plane)); }

OrderHelpState HelpStateOf(const ws::OrderSlotInfo& crate) {
  // A loaded crate that still carries a user was filled by a friend. Its state alone would read as
  // no request.
  const bool wasThanked = StateOf(crate) == OrderCommonState::Product && crate.has_userinfo();
  return wasThanked ? OrderHelpState::Thankful : HelpStateOf(StateOf(crate));
}

int SecondsLeft(const ws::UserOrderInfo& order) {
  const int64_t now = DateUtil::NewDate();
  // Clamping before the subtraction keeps the result between 0 and INT32_MAX. With now at 1000, a
  // finish at 1090 gives 90, and one at 900 gives 0.
  return int(std::clamp(order.finishtime(), now, now + INT32_MAX) - now);
}

bool IsFull(const ws::UserOrderInfo& ship) {
  // all_of is true for an empty list, so without the size check a ship without crates would be
  // full.
  return ship.slots_size() > 0 &&
         std::ranges::all_of(ship.slots(), [](const auto& crate) { return IsFilled(StateOf(crate)); });
}

// --- Its goods ---

std::vector<ItemConf> GoodsFor(const ws::UserOrderInfo& order) {
  return IsHelped(StateOf(order)) ? std::vector<ItemConf>() : ToItemConfs(order.slots());
}

std::vector<ItemConf> AskedBy(const OrderList& orders) {
  std::vector<ItemConf> asked;
  for (const ws::UserOrderInfo* order : orders)
    for (const ws::OrderSlotInfo& slot : order->slots())
      if (StateOf(slot) == OrderCommonState::Idle) asked.push_back(ToItemConf(slot));
  return asked;
}

ItemConf ExtraOf(const ws::UserOrderInfo& order) {
  for (const ItemConf& reward : ToItemConfs(order.orderreward()))
    if (reward.id != kCoinKey && reward.id != kExpKey && reward.id != kIsLandPowerKey) return reward;
  return {};
}

int CountOf(int itemId, const Repeated<ws::OrderSlotInfo>& slots) {
  // Takes the amount of the first slot with that item and doesn't add up further ones.
  const auto found = std::ranges::find(slots, itemId, &ws::OrderSlotInfo::itemid);
  return found == slots.end() ? 0 : found->itemnum();
}

}  // namespace game
