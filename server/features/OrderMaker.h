// Makes orders up for one player: of goods that their buildings can make soon, and of what they have plenty
// of that nobody could get for an order: fish, and what takes a night. Only a crop that is new is asked for
// the evening before. They pay more than the warehouse.
#pragma once
#include <functional>
#include <optional>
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
  int level = 0, planes = 0, now = 0, choices = 0, home = 0, kinds = 0, worth = 0, pay = 0, work = 0,
      discarded = 0, pause = 0, crates = 0, voyage = 0, help = 0;
  FIELDS(level, planes, now, choices, home, kinds, worth, pay, work, discarded, pause, crates, voyage, help)

  // Of a whole order, whether it asks for much of one thing or for a little of many.
  int WorthOfAll() const { return worth * (kinds + 1) / 2; }
};
const OrderRules& OrderRulesOf(Player& player);

// The stars that one piece has brought by the time that it is made, with all that goes into it. Delivering it
// brings as many again.
double StarsOfWork(int item);

// What an order counts one piece as: the warehouse's price, and more for each step after the harvest. All of
// them take the player's attention.
double WorthInOrders(int item);
// All that is asked for together, which may be dear: see game/rules/OrderStates.h.
double WorthInOrders(const std::vector<game::ItemConf>& goods);

// In coins, for one piece in the best-paid order of any level. Only the season pass adds to it.
double MostPaidFor(int item);

// It takes a night, or something that goes into it does.
bool TakesANight(int item);

// Each pays with what they have most of: see the sheet of gifts. On the board it is the order's `diff`.
enum class Sender { Ship, Market, School, Gardeners, Builders, Feast };

// How many orders there should be of each, from the market on, that ask somebody of that level for goods:
// half of them pay in coins, and the others in all other ways in turn.
std::vector<int> SharesOfSenders(int level);
// On some days of the week.
bool GivesMore(Sender sender, Moment time);

struct Payee {
  int level = 0;
  std::function<int(int item)> has;
};
// So many different ones for a ship, as the sheet has them. What the player has plenty of is rare.
std::vector<game::ItemConf> GiftsOfAShip(size_t count, const Payee& player, engine::Random& dice);
// What an order brings whose goods are worth so many coins and stars: for most of the coins there is as much
// of what the player has least of among the sender's gifts. That comes first, and tells what the order is
// good for.
std::vector<game::ItemConf> PayOf(Sender sender, double coins, int stars, const Payee& player,
                                  engine::Random& dice);

// What the player's level and finished buildings let them make, with all that goes into it. Never empty.
std::vector<const game::ItemConfData*> MakeableGoods(Player& player);
// What others ask the player for: all of it but the feed, on which the player's own animals live, and what
// takes a night. Also what is left of the animals' first goods, while feed for more can't be made yet.
std::vector<const game::ItemConfData*> OrderableGoods(Player& player);

// The crop that grows over night and came with the last so many levels of the player; 0 when none did.
int NewCropOfTheNight(Player& player, int levels);

// The orders have no ids yet. Its dice are seeded by the player and by how many orders were made for them.
class OrderMaker {
 public:
  explicit OrderMaker(Player& player);
  // From now on only for what that other player can make, too, as far as there is any.
  void LetHelp(Player& helper);
  // From now on for other goods than these, as far as there are any: the player sees that the order is new.
  void Replace(const Order& before);

  const OrderRules& rules;

  // No kind of goods is in it twice. Some of those on the board want what another one wants, too, and pay in
  // different ways. While an expedition is on, one order of the board pays power for it.
  Order Plane();
  Order PlaneForPower();
  // For the first goods that the player can make with a building of that kind, if any.
  std::optional<Order> PlaneForNews(int unit);
  // For a crop that grows over night: it says tonight what it pays tomorrow.
  Order PlaneForTomorrow(int crop);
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

  // The others at the trading post, or at home.
  std::vector<const Order*> Board(bool isAtHome) const;
  struct Rival {
    int least = 1;  // pieces that a second order has to want, so that the player has too few for both
    // Higher for what takes long to make, and highest where there is enough for one order now.
    int merit = -1;
  };
  // By the goods that an order of the trading post without a rival asks for: where another one wants them,
  // too, the player chooses how they are paid. Empty when the board has all its choices.
  std::map<int, Rival> WorthARival() const;
  // So many kinds, or all that there are, together of about that worth: one of the `scarce`, and what fills
  // the store, or few orders ask for, or none has asked for long. What the player's workers help with may be
  // in one order more than the rest. What two ask for already, or the order before did, comes last, and after
  // that only what would keep a workshop busy for too long.
  std::vector<OrderGoods> Goods(int kinds, int worth, std::map<int, Rival> scarce = {},
                                bool isForNow = false);
  OrderGoods AboutWorth(int item, int worth, int least, int most);
  // The player has them or can make them soon, and so can send them before they leave.
  bool IsForNow(const std::vector<OrderGoods>& goods) const;
  // Which number from 1 on the fewest orders of the board, or of the home screen, have for its share. Players
  // send those first that they like, and if others like them didn't come, the board would fill with the rest.
  // What is `taken` comes last.
  int Rarest(bool isAtHome, const std::vector<int>& shares, int (*numberOf)(const Order&),
             const std::set<int>& taken = {});
  int RarestSize(bool isAtHome, int most);
  std::vector<OrderGoods> PlaneGoods();
  Payee Me() const;  // what others offer already counts as theirs
  Order PlaneOf(std::vector<OrderGoods> goods, Sender sender);
  bool IsPowerWanted() const;
  // It pays for goods of that worth.
  Order ShipOf(std::vector<OrderGoods> crates, double worth);

  Player& player_;
  std::vector<Item> orderable_;  // at most one of them is only asked from the store
  int64_t replaced_ = 0;
  std::set<int> before_;  // what that one asked for
  engine::Random dice_;
};

}  // namespace server
