// The orders of planes and ships that a player has. OrderMaker.h makes them up; Planes.cpp, Ships.cpp and
// OrderHelp.cpp answer what is done with them.
#pragma once
#include <map>
#include <vector>

#include "game/protocol/game/records.pb.h"
#include "game/rules/OrderStates.h"
#include "server/features/Items.h"

namespace server {

using game::OrderCommonState;
using game::OrderType;

// What is asked for. Only on a ship each has a state, a helper and a reward of its own.
struct OrderGoods {
  int item = 0, count = 0;
  int exp = 0;
  OrderCommonState state = OrderCommonState::Idle;
  int helper = 0;
  FIELDS(item, count, exp, state, helper)
};

struct Order {
  int64_t id = 0;
  OrderType type = OrderType::Plane;
  int diff = 0;
  std::vector<OrderGoods> goods;
  std::vector<game::ItemConf> rewards;
  OrderCommonState state = OrderCommonState::Idle;
  int helper = 0;
  Moment start = 0, finish = 0;  // of its wait or its voyage; it is there since `start` if `finish` is 0
  FIELDS(id, type, diff, goods, rewards, state, helper, start, finish)

  // Of all that isn't loaded yet.
  ItemCounts Needs() const;
  // What it brings then: more on its sender's days.
  std::vector<game::ItemConf> PayAt(Moment time) const;
  // What can't be halved is gone.
  void KeepHalfThePay();
};

struct Orders {
  explicit Orders(Owner owner = {}) : lastId(owner.FirstId()) {}
  std::map<int64_t, Order> all;
  int64_t lastId;
  std::vector<OrderType> hurriedInGuide;
  int level = 0;  // for which the board has grown
  FIELDS(all, lastId, hurriedInGuide, level)
};

// One of a neighbour may be from an earlier board. Null when the player has no such order.
Order* FindOrder(Player& player, int64_t id);
// Refuses then.
Order& EditOrder(Player& player, int64_t id);
// Also when it is of the other type, waits or is at sea.
Order& EditOrder(Player& player, int64_t id, OrderType type);
// Refuses when the ship has no such crate.
OrderGoods& CrateOf(Order& ship, int index);
// After so many seconds a plane's order is there, and a ship is back with other crates.
void MakeWait(Player& player, Order& order, int seconds);
// Gives it its id. The game isn't told.
Order& AddOrder(Player& player, Order order);
// Adds the planes, and the first ship, that the player's level brings.
void FillBoard(Player& player);
// The trading post has as many orders as the player's level brings, or more: new buildings bring one on top.
bool IsBoardFull(Player& player);

// Takes the goods, but for those that the player buys for gems on the way. Refuses when they buy more than it
// asks for, or can't pay. What a friend has filled in the meantime costs nothing.
void PayForOrder(Player& player, const Order& order,
                 const google::protobuf::RepeatedPtrField<ws::CommonItemInfo>& bought);
// With all crates loaded it pays its rewards and leaves, and friends who helped are thanked. The game isn't
// told of the order.
void SailIfFull(Player& player, Order& ship);

// Sends a letter to each friend who has filled the order or one of its crates, and has none for it yet.
void ThankHelpers(Player& player, Order& order);

void ToMessage(Player& owner, const Order& order, ws::UserOrderInfo& message);
void TellOrder(Player& player, const Order& order);
// All of them, for the player's own state and for visitors.
void ListOrders(Player& owner, google::protobuf::RepeatedPtrField<ws::UserOrderInfo>& list);
// How many of their orders and crates ask for help. Friends hear of each, and when none is left.
int CountPleas(Player& player);

}  // namespace server
