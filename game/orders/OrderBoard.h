// In which order the trading post shows its cards, and which of them it chooses for the player.
#pragma once
#include <map>
#include <set>

#include "game/orders/Orders.h"

namespace game {

struct OrderBoard {
  // The player has that tutorial's level, and hasn't done it.
  static bool GetIsPlayGuide(int guideId);

  // The order has come, and the player has all its goods; the order has come, and they lack some.
  static bool OrderIsSend(const ws::UserOrderInfo& order);
  static bool IsShort(const ws::UserOrderInfo& order);
  // What both ask for, and the player has too little of for both.
  static std::set<int> Contested(const ws::UserOrderInfo& one, const ws::UserOrderInfo& other);
  // How many others want that, too: orders, ships and visitors. By the goods of which there is too little.
  static std::map<int, int> RivalsOf(const ws::UserOrderInfo& order);

  // Why it is worth keeping goods for: its sender gives more today, or tomorrow, or it asks for so many kinds
  // that it pays more for all. Or that what it lacks grows over night. Else empty.
  static Phrase MeritOf(const ws::UserOrderInfo& order);
  // The most coins that an order pays which lacks such goods; 0 when none does.
  static int CoinsFor(int item);
  // How many more or fewer coins these goods bring than they would in the orders that are open. Empty if they
  // bring about as many.
  static Phrase MeritOf(ItemConf goods, int coins);

  // The player's own orders: those of events come first, and before them what a tutorial is about.
  static OrderList OwnOrders();
  // The card that calls for the player, or -1: the first whose goods they have, or else that a friend has
  // filled.
  static int Suggested(const OrderList& own);
  // Those whose goods the player has come to the front, the best paid first. The others stay in their order.
  static void ReadyFirst(OrderList& orders);
  // The first of them, or else of all that have come the one that pays most; 0 when there is none.
  static int64_t BestPaid();
  static int SuggestedToHelper(const OrderList& others);
  // Those about asking for help and about discarding, when they are due and these orders suit them.
  static void StartGuides(const OrderList& orders);
};

}  // namespace game
