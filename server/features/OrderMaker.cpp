/*
 * Makes up orders that suit one player: which goods, how many, from which sender and for what pay.
 * An OrderMaker starts from the goods its player can deliver; Goods picks among them by rank,
 * Supply limits the counts by store and workshop time, and PlaneOf or ShipOf adds the pay. The
 * player's open orders are read throughout, so that goods, senders and gifts vary. New orders are
 * returned, not put on the board, and an order that is to make way must be named with Replace
 * first, or it still counts as open.
 */
#include "server/features/OrderMaker.h"

#include <cmath>
#include <ranges>

#include "engine/core/Lookup.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MergeItem.h"
#include "game/rules/Pace.h"
#include "game/rules/Weekday.h"
#include "game/rules/Worth.h"
#include "server/content/Content.h"
#include "server/features/Buffs.h"
#include "server/features/Gates.h"
#include "server/features/Island.h"
#include "server/features/LiveEvents.h"
#include "server/features/Pace.h"
#include "server/features/Unlocks.h"
#include "server/neighbours/Neighbour.h"

namespace server {
namespace {

constexpr int kBread = 206;
constexpr int kMostOfACrop = 9, kMostMade = 4;  // in one order
constexpr int kPlenty = 12;                     // more would only fill the store
constexpr int kSoon = 15 * 60;                  // seconds that somebody stays for an order

// A row of the gift sheet: what a sender can give from that level on. The weight matters for the
// draw of a ship's gifts, and the day is compared with a weekday in GivesMore.
struct OrderGift {
  static constexpr auto kSheet = "order_gifts";
  Sender sender = Sender::Ship;
  int level = 0;
  ItemConf gift;
  int weight = 0, day = 0;
  FIELDS(sender, level, gift, weight, day)
};

// What it has at that level, for a player of that level.
std::vector<OrderGift> GiftsOf(Sender sender, int level) {
  std::vector<OrderGift> gifts;
  // A copy, since the gift is scaled to the player's level below and the sheet must stay as it is.
  for (OrderGift row : Rows<OrderGift>()) {
    if (row.sender != sender || row.level > level) continue;
    row.gift = game::WorthAt(level, row.gift);
    gifts.push_back(row);
  }
  return gifts;
}

// Kept with the player. A round is one OrderMaker, not one order: all that a maker asks for is
// marked with the same number.
struct OrdersMade {
  int rounds = 0;
  std::map<int, int> askedIn;  // in which of them each of the goods was last asked for
  FIELDS(rounds, askedIn)
};

// The item must be known and have an entry in sellList; neither is checked here.
int PriceOf(int item) { return Data().items.GetOrDefault(item)->sellList.front().num; }

// Stars are rounded up for the whole count, not for each piece: 3 pieces at 0.4 stars are 1.2, so
// 2.
OrderGoods GoodsOf(int item, int count) {
  return {.item = item, .count = count, .exp = int(std::ceil(StarsOfWork(item) * count))};
}

bool IsFish(int item) {
  return game::FindRow(Data().gamePlay.fishShowConfig.fishInfo, &game::FishInfo::fishId, item);
}

// Null for fish: the work that bears a fish's name cuts it up.
const game::ItemConfData* MadeGoods(int item) {
  return IsFish(item) ? nullptr : Data().items.GetOrDefault(item);
}

// The longest chain of work, not the sum of all parts: what has no parts but yields something
// counts 1, goods made of it 2. Fish count 0.
int CountSteps(int item) {
  const game::ItemConfData* goods = MadeGoods(item);
  int steps = 0;
  if (goods)
    for (const ItemConf& part : goods->MadeOf()) steps = std::max(steps, CountSteps(part.id));
  return steps + (goods && !goods->collectRewards.empty());
}

// Goes down through the costs, so goods that are quick themselves also count if a part of theirs
// takes a night.
bool HasANight(int item) {
  const game::ItemConfData* goods = MadeGoods(item);
  return goods && (goods->buildTime >= game::kForTheNight ||
                   std::ranges::any_of(goods->costList, HasANight, &ItemConf::id));
}

// So many of them are made soon, also by somebody whose barns are bare.
int MadeSoon(int item) {
  const game::ItemConfData* goods = MadeGoods(item);
  // A cost in coins holds nothing up, so it counts as there.
  if (item == game::kCoinKey) return kMostOfACrop;
  // 0 means that it can't be had soon, and through the loop below this passes on to all that is
  // made of it.
  if (!goods || goods->buildTime <= 0 || goods->buildTime > kSoon) return 0;
  for (const ItemConf& part : goods->MadeOf())
    if (MadeSoon(part.id) == 0) return 0;
  // Goods of two steps that take 300 seconds give 900 / 300 = 3. The time for their parts is not
  // added; the parts only have to be quick enough by themselves.
  return CountSteps(item) > 1 ? kSoon / goods->buildTime : kMostOfACrop;  // all fields at once
}

// What it takes to make goods, with all that they are made of.
struct Making {
  int steps = 0;  // from the field on: what grows is the first
  bool takesANight = false;
  int soon = 0;
  // The seconds for which one piece keeps each kind of workshop at work. Fields and pens bear many at once.
  std::map<int, double> work;

  // At most 9 of what has a single step, and 4 of what is made of something else.
  int MostInAnOrder() const { return steps > 1 ? kMostMade : kMostOfACrop; }

  // Looks the item up in a table that All's constructor works out for the whole product list.
  // Anything outside that list gets the empty Making: no steps, no work and nothing soon.
  static const Making& Of(int item) {
    struct All {
      All() {
        std::map<int, int> workshops;
        for (const auto& kind : Data().buildings.buildingDetailV2.detailList)
          if (kind.buildingType == game::BuildingType::Factory)
            for (const int id : kind.productIdList) workshops[id] = kind.id;
        for (const auto& goods : Data().items.productConfig.detailList) {
          Making& making = byItem[goods.id];
          // This also empties the work, so AddWork has to come after it.
          making = {CountSteps(goods.id), HasANight(goods.id), MadeSoon(goods.id)};
          AddWork(goods.id, 1, workshops, making.work);
        }
      }
      std::unordered_map<int, Making> byItem;
    };
    static const Making none;
    const Making* known = engine::FindValue(engine::Run::Get<All>().byItem, item);
    return known ? *known : none;
  }

 private:
  // Adds up the workshop seconds for that many pieces, down through all parts. A run can yield
  // several pieces, which share its time and parts: one piece of something that yields 2 in 60
  // seconds is half a run, so 30 seconds and half of the parts.
  static void AddWork(int item, double count, const std::map<int, int>& workshops,
                      std::map<int, double>& work) {
    const game::ItemConfData* goods = MadeGoods(item);
    if (!goods || goods->collectRewards.empty()) return;
    const double times = count / goods->collectRewards.front().num;
    // What no factory makes adds no time of its own, but its parts are still followed below.
    if (const int workshop = engine::ValueOr(workshops, item)) work[workshop] += times * goods->buildTime;
    for (const ItemConf& part : goods->MadeOf()) AddWork(part.id, times * part.num, workshops, work);
  }
};

// Fish come by luck, and a night is long: orders ask for no more of them than there are.
bool IsOnlyAskedFromStore(int item) { return IsFish(item) || TakesANight(item); }

// What the player has that no order asks for yet.
ItemCounts FreeGoods(Player& player) {
  // A count may fall below zero: 5 in store with 8 asked for leaves -3. Supply takes that as work
  // still to be done.
  ItemCounts free = AllItems(player);
  for (const auto& [id, order] : player.Get<Orders>().all)
    for (const auto& [item, count] : order.Needs()) free[item] -= count;
  return free;
}

// How many pieces an order may ask for, so that what all of them lack can be made while the player waits.
class Supply {
 public:
  // Every finished building gives its kind of workshop the longest time once, so two of a kind
  // have twice as much between them. What the open orders still lack is then taken off, before any
  // new order gets a share.
  Supply(Player& player, int longest) : free_(FreeGoods(player)) {
    for (const auto& [id, building] : player.Get<Island>().buildings)
      if (building.state == game::BuildState::BuildComplete) left_[building.unit] += longest;
    for (const auto& [item, count] : free_) Work(item, std::max(0, -count));
  }

  int Held(int item) const { return std::max(0, engine::ValueOr(free_, item)); }
  // With 1 held, 600 seconds left and 200 needed for a piece, 1 + 3 = 4 can be asked for. If
  // several kinds of workshop are needed, the one with the least room decides, and MostInAnOrder
  // is the upper limit.
  int MostOf(int item) const {
    if (IsOnlyAskedFromStore(item)) return std::min(Held(item), kMostOfACrop);
    int most = Making::Of(item).MostInAnOrder();
    for (const auto& [workshop, seconds] : Making::Of(item).work)
      most = std::min(most, Held(item) + int(std::max(0., engine::ValueOr(left_, workshop)) / seconds));
    return most;
  }
  void Take(int item, int count) {
    // This must come before the subtraction, as it needs to know what is still held: taking 5 with
    // 2 held books the work for 3.
    Work(item, std::max(0, count - Held(item)));
    free_[item] -= count;
  }

 private:
  void Work(int item, int count) {
    // The time left may fall below zero when the open orders already need more than there is;
    // MostOf then reads it as none.
    for (const auto& [workshop, seconds] : Making::Of(item).work) left_[workshop] -= seconds * count;
  }

  ItemCounts free_;
  std::map<int, double> left_;  // seconds, by the kind of workshop
};

// By how many coins it is too dear, or too cheap in any number that there can be, for an order that has so
// much left for so many kinds.
int Misfit(int item, int worth, int kinds, int atMost) {
  const int price = PriceOf(item);
  // With a worth of 300 for 3 kinds, one piece may cost up to 210, and as many pieces as possible
  // must reach 100 * 6 / 10 = 60 together. For the last kind one piece may cost up to 420, so that
  // a dear thing can still stand alone.
  const int most = worth * (kinds > 1 ? 7 : 14) / 10, least = worth / kinds * 6 / 10;
  // Of what nobody has to make for the order, a little will do.
  return std::max({0, price - most, IsOnlyAskedFromStore(item) ? 0 : least - price * atMost});
}

// The kind of these of which there is most to spare, once that is worth an order; 0 without any. Two that
// wanted the same fish would both stand there until one is caught again. A shark in the first evening is too
// dear for any order: it would pay more than all others together. What only fits into an order by itself
// comes last, as few are for one thing.
int MostInStore(Player& player, const OrderRules& rules) {
  // The 1 for the most pieces has no effect here: for goods that are only asked from the store,
  // Misfit looks at the dear side alone.
  const auto fits = [&](int item, int kinds) { return Misfit(item, rules.WorthOfAll(), kinds, 1) == 0; };
  int best = 0;
  std::pair<bool, int> most;
  for (const auto& [item, count] : FreeGoods(player)) {
    if (!IsOnlyAskedFromStore(item) || !fits(item, 1) || PriceOf(item) * count < rules.worth) continue;
    const std::pair spare(fits(item, 2), PriceOf(item) * count);
    if (spare <= most) continue;
    best = item;
    most = spare;
  }
  return best;
}

double WorthOf(const std::vector<OrderGoods>& goods) {
  std::vector<ItemConf> items;
  for (const OrderGoods& one : goods) items.push_back({one.item, one.count});
  return WorthInOrders(items);
}

// What the finished buildings make and the player knows, also where what it needs can't be made.
std::vector<const game::ItemConfData*> KnownGoods(Player& player) {
  // Wheat is on offer even without a building that lists it.
  std::set<int> units, offered{game::kWheat};
  for (const auto& [id, building] : player.Get<Island>().buildings)
    if (building.state == game::BuildState::BuildComplete) units.insert(building.unit);
  for (const auto& building : Data().buildings.buildingDetailV2.detailList)
    if (!building.productIdList.empty() && units.contains(building.id))
      offered.insert(building.productIdList.begin(), building.productIdList.end());

  std::vector<const game::ItemConfData*> items;
  // Only what some level unlocks gets in, even if a finished building makes more.
  for (const game::LevelConfData& row : Data().levels.growConfig.levelConfig)
    for (const int id : row.unlockItems)
      if (const auto* item = Data().items.GetOrDefault(id); item && offered.contains(id) && Knows(player, id))
        items.push_back(item);
  return items;
}

}  // namespace

// The stars for one piece, with those of its parts. Parts worth 3 stars and a reward of 5 for a
// run that yields 2 give (3 + 5) / 2 = 4. The first entry of collectRewards tells the yield.
double StarsOfWork(int item) {
  const game::ItemConfData* goods = Data().items.GetOrDefault(item);
  if (!goods || goods->collectRewards.empty()) return 0;
  double stars = 0;
  for (const ItemConf& part : goods->MadeOf()) stars += StarsOfWork(part.id) * part.num;
  for (const ItemConf& reward : goods->collectRewards)
    if (reward.id == game::kExpKey) stars += reward.num;
  return stars / goods->collectRewards.front().num;
}

bool TakesANight(int item) { return Making::Of(item).takesANight; }

// Each step after the first adds a tenth of the price: 50 coins with 3 steps are worth 60.
double WorthInOrders(int item) {
  constexpr double kForAStep = 0.1;
  return PriceOf(item) * (1 + kForAStep * std::max(0, Making::Of(item).steps - 1));
}

double WorthInOrders(const std::vector<ItemConf>& goods) {
  double worth = 0;
  for (const ItemConf& one : goods) worth += WorthInOrders(one.id) * one.num;
  // This counts entries, not different goods: two crates of the same goods are two towards the
  // higher worth.
  return std::ssize(goods) < game::kKindsOfADearOrder ? worth
                                                      : worth * (100 + game::kMoreForADearOrder) / 100;
}

// Takes the best pay of all rows of the rules and the extra for a dear order, whatever the
// player's level. What a pass adds in PlaneOf is not part of it.
double MostPaidFor(int item) {
  const int pay = std::ranges::max(Rows<OrderRules>(), {}, &OrderRules::pay).pay;
  return WorthInOrders(item) * pay / 100 * (100 + game::kMoreForADearOrder) / 100;
}

// The share at index 0 belongs to sender 1. With 5 senders the shares are 4, 1, 1, 1, 1, so the
// first comes as often as all others together. At least one gift must be open at that level, as
// front() needs an entry.
std::vector<int> SharesOfSenders(int level) {
  int senders = 0;
  for (const OrderGift& row : Rows<OrderGift>())
    if (row.level <= level) senders = std::max(senders, int(row.sender));
  std::vector<int> shares(size_t(senders), 1);
  shares.front() = senders - 1;
  return shares;
}

// The level of the row is not looked at, only its sender and day.
bool GivesMore(Sender sender, Moment time) {
  const int day = game::WeekdayAt(time);
  return std::ranges::any_of(Rows<OrderGift>(), [sender, day](const OrderGift& row) {
    return row.sender == sender && row.day == day;
  });
}

std::vector<ItemConf> GiftsOfAShip(size_t count, const Payee& player, engine::Random& dice) {
  constexpr int kRarer = 20;
  const std::vector<OrderGift> offered = GiftsOf(Sender::Ship, player.level);
  std::vector<int> weights;
  for (const auto& [sender, level, gift, weight, day] : offered) {
    const bool hasPlenty =
        game::TypeOfItem(gift.id) == game::ItemType::Product && player.has(gift.id) >= kPlenty;
    // What the player has 12 or more of can still come, but anything else weighs 20 times as much.
    weights.push_back(hasPlenty ? weight : weight * kRarer);
  }
  std::vector<ItemConf> gifts;
  // A drawn row gets the weight 0 and can't come twice. When fewer gifts are offered than asked
  // for, the loop ends with all of them instead of drawing from nothing.
  while (gifts.size() < std::min(count, offered.size())) {
    const auto row = size_t(dice.Weighted(weights));
    gifts.push_back(offered[row].gift);
    weights[row] = 0;
  }
  return gifts;
}

// Three quarters of the coins' worth go into one gift, the one the player has least of, and the
// rest is paid out. With 400 coins and 10 earned a minute, the gift stands for 30 minutes, which
// is 15 times the number in its row, beside 100 coins.
std::vector<ItemConf> PayOf(Sender sender, double coins, int stars, const Payee& player,
                            engine::Random& dice) {
  constexpr int kMinutesOfAGift = 2;
  constexpr double kInGifts = 0.75;
  std::vector<OrderGift> offered = GiftsOf(sender, player.level);
  // The search below takes the first of equals, so without a random start the top row would win
  // every tie.
  std::ranges::rotate(offered, offered.begin() + dice.Range(0, int(offered.size())));  // of several equals
  ItemConf gift =
      std::ranges::min(offered, {}, [&](const OrderGift& row) { return player.has(row.gift.id); }).gift;
  const double minutes = kInGifts * coins / game::EarnedAMinute(player.level);
  gift.num = std::max(1, int(std::lround(gift.num * minutes / kMinutesOfAGift)));
  return game::MergeItem({gift, {game::kCoinKey, int((1 - kInGifts) * coins)}, {game::kExpKey, stars}});
}

std::vector<const game::ItemConfData*> MakeableGoods(Player& player) {
  std::vector<const game::ItemConfData*> items;
  // Coins are the seed: what costs only coins is makeable at once, then what is made of that, and
  // so on until a pass adds nothing.
  std::set<int> makeable{game::kCoinKey};
  const auto isMakeable = [&](const ItemConf& need) { return makeable.contains(need.id); };
  const auto goods = KnownGoods(player);
  // Some are known at an earlier level than what they need, as milk is before the cows' feed.
  for (bool grows = true; std::exchange(grows, false);) {
    for (const game::ItemConfData* item : goods) {
      if (makeable.contains(item->id) || !std::ranges::all_of(item->costList, isMakeable)) continue;
      makeable.insert(item->id);
      items.push_back(item);
      grows = true;
    }
  }
  // Keeps the list from being empty, for callers that pick the best of it.
  if (items.empty()) items.push_back(Data().items.GetOrDefault(game::kWheat));
  return items;
}

std::vector<const game::ItemConfData*> OrderableGoods(Player& player) {
  const std::vector<int>& feed = Data().buildings.GetOrDefault(game::kFeedMill)->productIdList;
  const auto isFeed = [&](int id) { return std::ranges::count(feed, id) > 0; };
  auto items = MakeableGoods(player);
  for (const game::ItemConfData* item : KnownGoods(player)) {
    // Goods of animals whose feed can't be made are missing from MakeableGoods. They are asked for
    // all the same while the player has some in store.
    const bool isOfAnimals = std::ranges::any_of(item->costList, isFeed, &ItemConf::id);
    if (isOfAnimals && CountItem(player, item->id) > 0 && std::ranges::count(items, item) == 0)
      items.push_back(item);
  }
  // Comes last, so that it also covers what the loop has just added.
  std::erase_if(items, [&](const auto* item) { return isFeed(item->id) || TakesANight(item->id); });
  return items;
}

// Looks at the newest levels only: at level 10 with 3 levels, at what 10, 9 and 8 unlock. The
// single step leaves out goods made of such a crop. 0 means that there is none.
int NewCropOfTheNight(Player& player, int levels) {
  std::vector<int> news;
  for (int level = CountItem(player, game::kLevelKey); levels > 0; --level, --levels)
    if (const game::LevelConfData* row = Data().levels.GetOrDefault(level))  // null beyond the last one
      news.insert(news.end(), row->unlockItems.begin(), row->unlockItems.end());
  for (const game::ItemConfData* item : KnownGoods(player))
    if (TakesANight(item->id) && Making::Of(item->id).steps == 1 && std::ranges::count(news, item->id) > 0)
      return item->id;
  return 0;
}

// The last row that the player's level reaches wins, so the rows must be sorted by rising level.
// Below the first row's level that row still holds.
const OrderRules& OrderRulesOf(Player& player) {
  const OrderRules* found = &Rows<OrderRules>().front();
  for (const OrderRules& row : Rows<OrderRules>())
    if (row.level <= CountItem(player, game::kLevelKey)) found = &row;
  return *found;
}

// Counting up the rounds gives every maker other dice, and Goods a new number to mark its picks
// with.
OrderMaker::OrderMaker(Player& player)
    : rules(OrderRulesOf(player)),
      player_(player),
      orderable_(OrderableGoods(player)),
      dice_(Dice("order", player.id, ++player.Edit<OrdersMade>().rounds)) {
  // OrderableGoods has dropped what takes a night. Here one kind at most comes back, if there is
  // enough of it in store.
  if (const int stored = MostInStore(player, rules)) orderable_.push_back(Data().items.GetOrDefault(stored));
}

// Narrows the offer to what this helper can deliver too, further with each helper. One who shares
// nothing with the rest is passed over, so the offer never runs empty.
void OrderMaker::LetHelp(Player& helper) {
  std::vector<Item> shared = orderable_;
  const std::vector<Item> theirs = OrderableGoods(helper);
  std::erase_if(shared, [&](Item item) { return std::ranges::count(theirs, item) == 0; });
  if (!shared.empty()) orderable_ = std::move(shared);
}

// The old order no longer counts as open from here on, and its goods rank behind almost all
// others, so that the new one looks different.
void OrderMaker::Replace(const Order& before) {
  replaced_ = before.id;
  for (const OrderGoods& goods : before.goods) before_.insert(goods.item);
}

std::vector<const Order*> OrderMaker::Board(bool isAtHome) const {
  std::vector<const Order*> board;
  for (const auto& [id, order] : player_.Get<Orders>().all)
    if (order.type == OrderType::Plane && id != replaced_ && game::IsHomeOrder(order.diff) == isAtHome)
      board.push_back(&order);
  return board;
}

// Finds goods that a second sender could ask for while the store can't serve both, so that the
// player has to choose. Once enough goods are wanted by several senders it returns nothing.
std::map<int, OrderMaker::Rival> OrderMaker::WorthARival() const {
  const std::vector<const Order*> board = Board(false);
  std::map<int, std::set<int>> senders;
  for (const Order* order : board)
    for (const OrderGoods& goods : order->goods) senders[goods.item].insert(order->diff);
  const auto isChoice = [](const auto& wanted) { return wanted.second.size() > 1; };
  if (std::ranges::count_if(senders, isChoice) >= rules.choices) return {};

  std::map<int, Rival> scarce;
  for (const Order* order : board) {
    // An order that already competes with another for some of its goods needs no further rival.
    if (std::ranges::any_of(order->goods,
                            [&](const OrderGoods& goods) { return senders[goods.item].size() > 1; }))
      continue;
    for (const OrderGoods& goods : order->goods) {
      // With 5 in store and 3 asked for, 2 are left: a rival who asks for at least 3 can't be
      // served as well. The merit is 2 if the store covers the first order, 1 if not, and 0 if
      // more can be made soon, as waiting would then end the choice.
      const int left = CountItem(player_, goods.item) - goods.count;
      if (left < goods.count)
        scarce[goods.item] = {std::max(1, left + 1), Making::Of(goods.item).soon > 0 ? 0 : 1 + (left >= 0)};
    }
  }
  return scarce;
}

// Looks at each kind by itself and at the whole store, while Supply takes off what the open orders
// ask for.
bool OrderMaker::IsForNow(const std::vector<OrderGoods>& goods) const {
  return std::ranges::all_of(goods, [this](const OrderGoods& one) {
    return one.count <= CountItem(player_, one.item) + Making::Of(one.item).soon;
  });
}

// Picks up to that many different goods, one after the other. Everything still offered is ranked
// anew each time, because a pick uses up store, workshop time and worth. With isForNow the counts
// stay within what is held or soon made.
std::vector<OrderGoods> OrderMaker::Goods(int kinds, int worth, std::map<int, Rival> scarce, bool isForNow) {
  const int mostOrders = isForNow ? 1 : 2;
  std::map<int, int> asked;
  for (const auto& [id, order] : player_.Get<Orders>().all)
    if (id != replaced_)
      for (const OrderGoods& goods : order.goods) ++asked[goods.item];

  Supply supply(player_, rules.work);
  const auto mostOf = [&](int item) {
    const int now = supply.Held(item) + Making::Of(item).soon;
    return isForNow ? std::min(now, supply.MostOf(item)) : supply.MostOf(item);
  };
  const game::Pace pace = PaceOf(player_);
  const auto isHelped = [&](Item item) { return pace.WorkerAt(item->id).npcId != 0; };
  auto& made = player_.Edit<OrdersMade>();
  // The shuffle settles ties, as the search below takes the first of equal ranks.
  std::ranges::shuffle(orderable_, dice_);
  std::vector<Item> offered = orderable_;
  std::vector<OrderGoods> goods;
  for (; kinds > 0 && !offered.empty(); --kinds) {
    // The smallest tuple wins, read from the left, with false before true. So goods that can't be
    // had come last, then those of the replaced order; after that a rivalry counts, but only if
    // the price fits. Further on come the price, a full store, few open orders for the same goods,
    // a worker's help, and at the end what was asked for longest ago.
    const auto rank = [&](Item item) {
      const int most = mostOf(item->id), misfit = Misfit(item->id, worth, kinds, most);
      const int rivalry = std::min(engine::ValueOr(scarce, item->id).merit, misfit == 0 ? 2 : 0);
      return std::pair(
          std::tuple(most == 0, before_.contains(item->id), -rivalry, asked[item->id] >= mostOrders, misfit,
                     supply.Held(item->id) < kPlenty, asked[item->id] - isHelped(item), !isHelped(item),
                     engine::ValueOr(made.askedIn, item->id)),
          item);
    };
    const auto ranked = offered | std::views::transform(rank);  // each once: that is most of the work
    const Item best = std::ranges::min(ranked, {}, [](const auto& one) { return one.first; }).second;
    // At least 1, even if nothing can be had: the offer may hold nothing better, and AboutWorth
    // needs a range that isn't empty.
    const int item = best->id, most = std::max(1, mostOf(item));
    made.askedIn[item] = made.rounds;
    // Of what has filled the store in one night, a good part at once.
    const bool isMuch = IsOnlyAskedFromStore(item) && supply.Held(item) >= kPlenty;
    // With 20 in store, at least 5 are asked for.
    const int least = isMuch ? supply.Held(item) / 4 : engine::ValueOr(scarce, item).least;
    // Must follow the line above, which still reads the least count from it.
    if (scarce.contains(item)) scarce.clear();  // one is enough
    goods.push_back(AboutWorth(item, worth / kinds, least, most));
    supply.Take(item, goods.back().count);
    // What one kind leaves over goes to the others: of 300 for 3 kinds, a first pick of 80 leaves
    // 220, so 110 for each of the next two.
    worth -= PriceOf(item) * goods.back().count;
    std::erase(offered, best);
  }
  return goods;
}

// For a worth of 200 at a price of 50 the count is about 4, and the dice, from 85 to 115 percent,
// make it 3 to 5 before the limits. Where least is above most it gives way, since std::clamp needs
// them in order.
OrderGoods OrderMaker::AboutWorth(int item, int worth, int least, int most) {
  const double count = double(worth) / PriceOf(item) * dice_.Range(85, 116) / 100;
  return GoodsOf(item, std::clamp(int(std::lround(count)), std::min(least, most), most));
}

// --- Planes ---

Payee OrderMaker::Me() const {
  ItemCounts offered;  // by the other orders
  for (const auto& [id, order] : player_.Get<Orders>().all)
    if (id != replaced_)
      for (const ItemConf& reward : order.rewards) offered[reward.id] += reward.num;
  // Gifts that other orders already promise count as held, so PayOf turns to something else. The
  // map moves into the lambda and lives on with it, but the maker is only pointed to and has to
  // outlive the Payee.
  return {CountItem(player_, game::kLevelKey), [this, offered = std::move(offered)](int item) {
            return CountItem(player_, item) + engine::ValueOr(offered, item);
          }};
}

Order OrderMaker::PlaneOf(std::vector<OrderGoods> goods, Sender sender) {
  int exp = 0;
  for (const OrderGoods& one : goods) exp += one.exp;
  const int fromPass = PassBuff(player_, int(game::BuffType::TradingpostRewardUp));
  // A worth of 200 with a pay of 90 and 10 from the pass gives 198 coins. It is worked out here
  // because the goods are moved away in the next statement.
  const double coins = WorthOf(goods) * rules.pay / 100 * (100 + fromPass) / 100;
  return {.diff = int(sender), .goods = std::move(goods), .rewards = PayOf(sender, coins, exp, Me(), dice_)};
}

// One such order at a time: only while the event runs, the player has passed its gate, and no open
// order is of that kind.
bool OrderMaker::IsPowerWanted() const {
  constexpr int kExpedition = 6;  // see ActivityType
  const bool isOn = std::ranges::any_of(Rows<LiveEvent>(), [this](const LiveEvent& event) {
    return event.type == kExpedition && HasPassed(player_, Gate(event.feature)) && event.IsRunning();
  });
  return isOn && std::ranges::none_of(player_.Get<Orders>().all, [](const auto& entry) {
           return game::IsActivityOrder(entry.second.diff);
         });
}

// Picks a number from 1 to the count of shares: the one with the fewest open orders for its share.
// With shares 2, 1, 1 and one order open for each, that is 0.5 against 1 and 1, so the first.
// Numbers in taken come last, but if all are taken one of them is still returned.
int OrderMaker::Rarest(bool isAtHome, const std::vector<int>& shares, int (*numberOf)(const Order&),
                       const std::set<int>& taken) {
  std::map<int, double> open;
  for (const Order* order : Board(isAtHome)) ++open[numberOf(*order)];
  std::vector<int> numbers;
  for (const int share : shares) {
    numbers.push_back(int(numbers.size()) + 1);
    open[numbers.back()] /= share;
  }
  // Otherwise the lowest number would win every tie.
  std::ranges::shuffle(numbers, dice_);
  return *std::ranges::min_element(
      numbers, {}, [&](int number) { return std::pair(taken.contains(number), open[number]); });
}

int OrderMaker::RarestSize(bool isAtHome, int most) {
  return Rarest(isAtHome, std::vector(size_t(most), 1),
                [](const Order& order) { return int(order.goods.size()); });
}

std::vector<OrderGoods> OrderMaker::PlaneGoods() {
  const int kinds = RarestSize(false, rules.kinds);
  const auto isForNow = [this](const Order* order) { return IsForNow(order->goods); };
  // When too few orders on the board can be filled right away, a dear one from what is there is
  // tried first.
  if (std::ranges::count_if(Board(false), isForNow) < rules.now) {
    // What is there is little of each.
    std::vector<OrderGoods> goods =
        Goods(std::max(kinds, game::kKindsOfADearOrder), rules.WorthOfAll(), {}, true);
    // The try may fall short, since Goods asks for at least 1 even of what can't be had. Then the
    // usual choice below is made.
    if (IsForNow(goods) && WorthOf(goods) > rules.WorthOfAll()) return goods;
  }
  return Goods(kinds, rules.WorthOfAll(), WorthARival());
}

Order OrderMaker::Plane() {
  if (IsPowerWanted()) return PlaneForPower();
  std::vector<OrderGoods> goods = PlaneGoods();
  // Senders who already want some of these goods. Rarest avoids them, because a choice needs two
  // different senders.
  std::set<int> rivals;
  for (const Order* order : Board(false)) {
    if (std::ranges::find_first_of(order->goods, goods, {}, &OrderGoods::item, &OrderGoods::item) ==
        order->goods.end())
      continue;
    rivals.insert(order->diff);
    // Then the pay is all that there is to compare.
    if (order->goods.size() == 1 && goods.size() == 1)
      goods.front() = GoodsOf(goods.front().item, order->goods.front().count);
  }
  const auto senderOf = [](const Order& order) { return order.diff; };
  return PlaneOf(std::move(goods), Sender(Rarest(false, SharesOfSenders(Me().level), senderOf, rivals)));
}

Order OrderMaker::PlaneForPower() {
  constexpr int kPowerAMinute = 6;  // of work: the expedition's island is as large at every level
  Order plane = PlaneOf(PlaneGoods(), Sender::Market);
  const bool isLarge = plane.goods.size() >= game::kKindsOfADearOrder;
  plane.diff = int(isLarge ? game::OrderDifficultyType::Activity2 : game::OrderDifficultyType::Activity1);
  const int coins = plane.rewards.front().num;
  // 200 coins at 20 a minute are 10 minutes, so 6 * 200 / 20 + 1 = 61. The 1 keeps a small order
  // from giving none.
  const int power = kPowerAMinute * coins / game::EarnedAMinute(Me().level) + 1;
  // Replaces the whole pay, so the gift and the stars of a usual plane fall away.
  plane.rewards = {{game::kIsLandPowerKey, power}, {game::kCoinKey, coins}};
  return plane;
}

std::optional<Order> OrderMaker::PlaneForNews(int unit) {
  const std::vector<int>& products = Data().buildings.GetOrDefault(unit)->productIdList;
  const auto isProduct = [&](int id) { return std::ranges::count(products, id) > 0; };
  // Nobody asks for feed, but for what the animals give for it.
  const auto isOpened = [&](Item item) {
    return isProduct(item->id) || std::ranges::any_of(item->costList, isProduct, &ItemConf::id);
  };
  // Goods from the building itself come before those that are only made with its products. As
  // max_element returns something even if nothing fits, the check below is needed.
  const auto first = std::ranges::max_element(
      orderable_, {}, [&](Item item) { return std::pair(isOpened(item), isProduct(item->id)); });
  if (!isOpened(*first)) return {};
  const int item = (*first)->id;
  return PlaneOf({AboutWorth(item, rules.WorthOfAll(), 1, Making::Of(item).MostInAnOrder())}, Sender::Market);
}

Order OrderMaker::PlaneForTomorrow(int crop) {
  constexpr int kFields = 3;  // the others are for this evening
  // Three fields that yield 2 each make an order for 6.
  return PlaneOf({GoodsOf(crop, kFields * Data().items.GetOrDefault(crop)->collectRewards.front().num)},
                 Sender::Market);
}

Order OrderMaker::HomeOrder() {
  constexpr int kKindsOnACard = 2;
  const int kinds = RarestSize(true, std::min(rules.kinds, kKindsOnACard));
  Order order = PlaneOf(Goods(kinds, rules.WorthOfAll()), Sender::Market);
  // The number of kinds is part of the difficulty: one kind gives HomeOrder1, two the value after
  // it.
  order.diff = int(game::OrderDifficultyType::HomeOrder1) + int(order.goods.size()) - 1;
  return order;
}

// Doesn't look at the offer: it is bread in any case, 1 to 4 pieces by worth.
Order OrderMaker::FirstPlane() {
  return PlaneOf({AboutWorth(kBread, rules.worth, 1, kMostMade)}, Sender::Market);
}

// --- Ships ---

Order OrderMaker::ShipOf(std::vector<OrderGoods> crates, double worth) {
  std::vector<ItemConf> rewards = GiftsOfAShip(crates.size() - 1, Me(), dice_);
  // The coins go to the front, where ChangeCrate looks for them. With one gift fewer than crates,
  // there are at most as many rewards as crates.
  rewards.insert(rewards.begin(), {game::kCoinKey, int(worth * rules.pay / 100)});
  return {.type = OrderType::Train, .goods = std::move(crates), .rewards = std::move(rewards)};
}

Order OrderMaker::Ship() {
  std::vector<OrderGoods> crates = Goods(rules.crates, rules.crates * rules.worth);
  // Goods picks nothing twice, so a small offer leaves crates open. They are filled by going round
  // again: a and b on five crates become a, b, a, b, a.
  for (size_t i = 0; crates.size() < size_t(rules.crates); ++i) crates.push_back(crates[i]);
  return ShipOf(crates, WorthOf(crates));
}

OrderGoods OrderMaker::Crate() { return Goods(1, rules.worth).front(); }

// The crate must be one of the ship's own, as the pay changes by how much the whole load gains or
// loses: from 500 to 560 at a pay of 90 adds 54 coins. The gifts stay as they are.
void OrderMaker::ChangeCrate(Order& ship, OrderGoods& crate) {
  const double before = WorthOf(ship.goods);
  crate = Crate();
  int& coins = ship.rewards.front().num;
  coins = std::max(1, coins + int((WorthOf(ship.goods) - before) * rules.pay / 100));
}

Order OrderMaker::FirstShip() {
  constexpr int kCrates = 3, kMost = 3;
  ItemCounts left = AllItems(player_);
  std::vector<OrderGoods> crates;
  for (int open = kCrates; open > 0; --open) {
    // Takes what there is most of for each crate and spreads it over the open ones: of 9 pieces
    // the first crate gets 9 / 3 = 3, and the other 6 still count for the next. A crate asks for
    // at least 1, even of what has run out.
    const int item = std::ranges::max(orderable_, {}, [&](Item one) { return left[one->id]; })->id;
    crates.push_back(GoodsOf(item, std::clamp(left[item] / open, 1, kMost)));
    left[item] -= crates.back().count;
  }
  // Paid by the rules and not by the load, which may be as little as one piece a crate.
  return ShipOf(crates, kCrates * rules.worth);
}

}  // namespace server
