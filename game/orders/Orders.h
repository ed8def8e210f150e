// One player's orders, and the questions that all their windows ask.
#pragma once
#include <map>
#include <span>
#include <vector>

#include "engine/core/Phrase.h"
#include "game/player/CommonItems.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/records.pb.h"
#include "game/rules/OrderStates.h"

namespace game {

// By their ids. Good until the server speaks again: what lasts longer keeps the ids.
using OrderList = std::vector<const ws::UserOrderInfo*>;

class OrderBook {
 public:
  // In place of the order with that id, or as a new one. One that can't be an order is dropped and reported.
  void Merge(const ws::UserOrderInfo& order);
  void Remove(int64_t orderId) { orders_.erase(orderId); }
  // There are no others.
  void Reset(const Repeated<ws::UserOrderInfo>& all);

  // Each keeps its place, and a new one takes that of one that is gone.
  OrderList Of(OrderType type) const;
  // Null when there is none.
  const ws::UserOrderInfo* Find(int64_t orderId) const;
  ws::UserOrderInfo* Edit(int64_t orderId, OrderType type);

 private:
  std::map<int64_t, ws::UserOrderInfo> orders_;
  std::map<OrderType, std::vector<int64_t>> places_;  // the order that is there, or was there last
};

inline OrderCommonState StateOf(const ws::UserOrderInfo& order) { return OrderCommonState(order.state()); }
inline OrderCommonState StateOf(const ws::OrderSlotInfo& slot) { return OrderCommonState(slot.state()); }
OrderHelpState HelpStateOf(const ws::UserOrderInfo& plane);
OrderHelpState HelpStateOf(const ws::OrderSlotInfo& crate);

// Until a plane's order comes, or a ship is back.
int SecondsLeft(const ws::UserOrderInfo& order);
inline bool Waits(const ws::UserOrderInfo& order) { return SecondsLeft(order) > 0; }
// From when a ship sails until it is back with other crates.
inline bool IsAtSea(const ws::UserOrderInfo& ship) {
  return Waits(ship) || StateOf(ship) == OrderCommonState::Product;
}
// It has crates, and all are loaded.
bool IsFull(const ws::UserOrderInfo& ship);

inline ItemConf ToItemConf(const ws::OrderSlotInfo& slot) { return {slot.itemid(), slot.itemnum()}; }
// What the order takes: nothing once a friend has filled it.
std::vector<ItemConf> GoodsFor(const ws::UserOrderInfo& order);
// What these orders still wait for.
std::vector<ItemConf> AskedBy(const OrderList& orders);
// What a plane's order brings besides coins, stars and power. Without an id: nothing.
ItemConf ExtraOf(const ws::UserOrderInfo& order);
// How many of the item are among those.
int CountOf(int itemId, const Repeated<ws::OrderSlotInfo>& slots);

}  // namespace game
