// Makes orders up for one player: of goods that their buildings can make, and of fish that they have caught.
// They pay more than the warehouse.
#pragma once
#include <set>

#include "engine/core/Random.h"
#include "server/features/Orders.h"

namespace game {
struct ItemConfData;
}

namespace server {

// See the sheet.
struct OrderRules {
  static constexpr auto kSheet = "order_rules";
  int level = 0, planes = 0, home = 0, kinds = 0, worth = 0, pay = 0, discarded = 0, pause = 0, crates = 0,
      voyage = 0;
  FIELDS(level, planes, home, kinds, worth, pay, discarded, pause, crates, voyage)
};
const OrderRules& OrderRulesOf(Player& player);

// The stars that one piece has brought by the time that it is made, with all that goes into it. Delivering it
// brings as many again.
double StarsOfWork(int item);

// What an order counts one piece as: the warehouse's price, and more for each step after the harvest. All of
// them take the player's attention.
double WorthInOrders(int item);

// What the player's level and finished buildings let them make, with all that goes into it. Never empty.
std::vector<const game::ItemConfData*> MakeableGoods(Player& player);
// What others ask the player for: all of it but the feed, on which the player's own animals live. Also what
// is left of the animals' first goods, while feed for more can't be made yet.
std::vector<const game::ItemConfData*> OrderableGoods(Player& player);

// The orders have no ids yet. Its dice are seeded by the player and by how many orders were made for them.
class OrderMaker {
 public:
  explicit OrderMaker(Player& player);
  // From now on only for what that other player can make, too, as far as there is any.
  void LetHelp(Player& helper);
  // From now on for other goods than these, as far as there are any: the player sees that the order is new.
  void Replace(const std::vector<OrderGoods>& before);

  const OrderRules& rules;

  // No kind of goods is in it twice. While an expedition is on, one order of the board pays power for it.
  Order Plane();
  // The same order, paying that instead of experience.
  static Order PayingPower(Order plane);
  Order HomeOrder();
  Order Ship();
  OrderGoods Crate();  // for a ship
  // To another one, for which the ship pays instead.
  void ChangeCrate(Order& ship, OrderGoods& crate);

  // For the tutorials: bread, one for a beginner, and three crates of what the player has, as far as they
  // have anything.
  Order FirstPlane();
  Order FirstShip();

 private:
  using Item = const game::ItemConfData*;

  // So many different ones, or all that there are. What few orders ask for already comes first, then what is
  // too cheap for an order of that worth, and last what the order before asked for.
  std::vector<Item> Pick(int kinds);
  // How many kinds of goods the next order asks for: that of which there are fewest orders. Players send
  // small ones first, and if others didn't come for them, the board would fill with those that take longest.
  int RarestSize(bool isAtHome, int most) const;
  OrderGoods AboutWorth(Item item, int worth);
  // So many different rewards besides coins, for an order of so many kinds or, with none, for a ship.
  std::vector<game::ItemConf> Extras(int kinds, size_t count);
  Order PlaneOf(std::vector<OrderGoods> goods, int diff);
  bool IsPowerWanted() const;
  // It pays for goods of that worth.
  Order ShipOf(std::vector<OrderGoods> crates, double worth);

  Player& player_;
  std::vector<Item> orderable_;
  std::set<int> before_;  // what it replaces asked for
  engine::Random dice_;
};

}  // namespace server
