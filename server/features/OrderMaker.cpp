#include "server/features/OrderMaker.h"

#include <cmath>
#include <ranges>

#include "engine/core/Lookup.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "game/rules/Worth.h"
#include "server/content/Content.h"
#include "server/features/Buffs.h"
#include "server/features/Island.h"
#include "server/features/LiveEvents.h"
#include "server/features/Unlocks.h"
#include "server/neighbours/Neighbour.h"

namespace server {
namespace {

constexpr int kBread = 206;
constexpr int kMostOfAKind = 9;

struct OrderReward {
  static constexpr auto kSheet = "order_rewards";
  int kinds = 0;  // 0: on a ship's crates
  ItemConf reward;
  int weight = 0;
  FIELDS(kinds, reward, weight)
};

struct OrdersMade {
  int rounds = 0;
  FIELDS(rounds)
};

int PriceOf(int item) { return Data().items.GetOrDefault(item)->sellList.front().num; }

OrderGoods GoodsOf(int item, int count) {
  return {.item = item, .count = count, .exp = int(std::ceil(StarsOfWork(item) * count))};
}

bool IsFish(int item) {
  return game::FindRow(Data().gamePlay.fishShowConfig.fishInfo, &game::FishInfo::fishId, item);
}

// The kind of which the player's store has most, once it is worth an order. Null before.
const game::ItemConfData* CaughtFish(Player& player, int worth) {
  const game::ItemConfData* best = nullptr;
  int most = worth - 1;
  for (const game::FishInfo& kind : Data().gamePlay.fishShowConfig.fishInfo)
    if (const int value = PriceOf(kind.fishId) * CountItem(player, kind.fishId); value > most) {
      best = Data().items.GetOrDefault(kind.fishId);
      most = value;
    }
  return best;
}

double WorthOf(const std::vector<OrderGoods>& goods) {
  double worth = 0;
  for (const OrderGoods& one : goods) worth += WorthInOrders(one.item) * one.count;
  return worth;
}

// From the field on: what grows is the first.
int StepsTo(int item) {
  const game::ItemConfData* goods = Data().items.GetOrDefault(item);
  int steps = 0;
  if (goods)
    for (const ItemConf& part : goods->costList)
      if (part.id != item) steps = std::max(steps, StepsTo(part.id));  // a fish is cut up itself
  return steps + (goods && !goods->collectRewards.empty());
}

// What the finished buildings make and the player knows, also where what it needs can't be made.
std::vector<const game::ItemConfData*> KnownGoods(Player& player) {
  std::set<int> units, offered{game::kWheat};
  for (const auto& [id, building] : player.Get<Island>().buildings)
    if (building.state == game::BuildState::BuildComplete) units.insert(building.unit);
  for (const auto& building : Data().buildings.buildingDetailV2.detailList)
    if (!building.productIdList.empty() && units.contains(building.id))
      offered.insert(building.productIdList.begin(), building.productIdList.end());

  std::vector<const game::ItemConfData*> items;
  for (const game::LevelConfData& row : Data().levels.growConfig.levelConfig)
    for (const int id : row.unlockItems)
      if (const auto* item = Data().items.GetOrDefault(id); item && offered.contains(id) && Knows(player, id))
        items.push_back(item);
  return items;
}

}  // namespace

double StarsOfWork(int item) {
  const game::ItemConfData* goods = Data().items.GetOrDefault(item);
  if (!goods || goods->collectRewards.empty()) return 0;
  double stars = 0;
  for (const ItemConf& part : goods->costList)
    if (part.id != item) stars += StarsOfWork(part.id) * part.num;  // a fish is cut up itself
  for (const ItemConf& reward : goods->collectRewards)
    if (reward.id == game::kExpKey) stars += reward.num;
  return stars / goods->collectRewards.front().num;
}

double WorthInOrders(int item) {
  constexpr double kForAStep = 0.1;
  return PriceOf(item) * (1 + kForAStep * std::max(0, StepsTo(item) - 1));
}

std::vector<const game::ItemConfData*> MakeableGoods(Player& player) {
  std::vector<const game::ItemConfData*> items;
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
  if (items.empty()) items.push_back(Data().items.GetOrDefault(game::kWheat));
  return items;
}

std::vector<const game::ItemConfData*> OrderableGoods(Player& player) {
  const std::vector<int>& feed = Data().buildings.GetOrDefault(game::kFeedMill)->productIdList;
  const auto isFeed = [&](int id) { return std::ranges::count(feed, id) > 0; };
  auto items = MakeableGoods(player);
  for (const game::ItemConfData* item : KnownGoods(player)) {
    const bool isOfAnimals = std::ranges::any_of(item->costList, isFeed, &ItemConf::id);
    if (isOfAnimals && CountItem(player, item->id) > 0 && std::ranges::count(items, item) == 0)
      items.push_back(item);
  }
  std::erase_if(items, [&](const auto* item) { return isFeed(item->id); });
  return items;
}

const OrderRules& OrderRulesOf(Player& player) {
  const OrderRules* found = &Rows<OrderRules>().front();
  for (const OrderRules& row : Rows<OrderRules>())
    if (row.level <= CountItem(player, game::kLevelKey)) found = &row;
  return *found;
}

OrderMaker::OrderMaker(Player& player)
    : rules(OrderRulesOf(player)),
      player_(player),
      orderable_(OrderableGoods(player)),
      dice_(Dice("order", player.id, ++player.Edit<OrdersMade>().rounds)) {
  if (const Item fish = CaughtFish(player, rules.worth)) orderable_.push_back(fish);
}

void OrderMaker::LetHelp(Player& helper) {
  std::vector<Item> shared = orderable_;
  const std::vector<Item> theirs = OrderableGoods(helper);
  std::erase_if(shared, [&](Item item) { return std::ranges::count(theirs, item) == 0; });
  if (!shared.empty()) orderable_ = std::move(shared);
}

void OrderMaker::Replace(const std::vector<OrderGoods>& before) {
  for (const OrderGoods& goods : before) before_.insert(goods.item);
}

std::vector<OrderMaker::Item> OrderMaker::Pick(int kinds) {
  std::map<int, int> asked;
  for (const auto& [id, order] : player_.Get<Orders>().all)
    for (const OrderGoods& goods : order.goods) ++asked[goods.item];
  std::ranges::shuffle(orderable_, dice_);
  std::ranges::stable_sort(orderable_, {}, [&](Item item) {
    const bool isSmallChange = PriceOf(item->id) * kMostOfAKind < rules.worth / 2;
    return std::tuple(before_.contains(item->id), isSmallChange, asked[item->id]);
  });
  return {orderable_.begin(), orderable_.begin() + std::min<ptrdiff_t>(kinds, std::ssize(orderable_))};
}

OrderGoods OrderMaker::AboutWorth(Item item, int worth) {
  const int share = dice_.Range(70, 141);
  const int count = worth * share / 100 / PriceOf(item->id);
  // Of what is cheap not every order asks for the same; and fish come by luck, so none asks for more than
  // there are.
  const int most =
      std::min(kMostOfAKind - share % 4, IsFish(item->id) ? CountItem(player_, item->id) : kMostOfAKind);
  return GoodsOf(item->id, std::clamp(count, 1, most));
}

std::vector<ItemConf> OrderMaker::Extras(int kinds, size_t count) {
  // Materials of which the player has plenty would only fill the warehouse.
  constexpr int kPlenty = 12, kRarer = 4;
  std::vector<ItemConf> offered, extras;
  std::vector<int> weights;
  for (const OrderReward& row : Rows<OrderReward>()) {
    if (row.kinds != kinds) continue;
    const ItemConf& reward =
        offered.emplace_back(game::WorthAt(CountItem(player_, game::kLevelKey), row.reward));
    const bool hasPlenty =
        game::TypeOfItem(reward.id) == game::ItemType::Product && CountItem(player_, reward.id) >= kPlenty;
    weights.push_back(hasPlenty ? row.weight : row.weight * kRarer);
  }
  while (extras.size() < std::min(count, offered.size())) {
    const auto row = size_t(dice_.Weighted(weights));
    extras.push_back(offered[row]);
    weights[row] = 0;
  }
  return extras;
}

// --- Planes ---

Order OrderMaker::PlaneOf(std::vector<OrderGoods> goods, int diff) {
  int exp = 0;
  for (const OrderGoods& one : goods) exp += one.exp;
  const int fromPass = PassBuff(player_, int(game::BuffType::TradingpostRewardUp));
  const int coins = int(WorthOf(goods) * (rules.pay + dice_.Range(-15, 16)) / 100 * (100 + fromPass) / 100);
  std::vector<ItemConf> rewards = Extras(int(goods.size()), 1);
  rewards.insert(rewards.begin(), {{game::kCoinKey, coins}, {game::kExpKey, exp}});
  return {.diff = diff, .goods = std::move(goods), .rewards = std::move(rewards)};
}

bool OrderMaker::IsPowerWanted() const {
  constexpr int kExpedition = 6;  // see ActivityType
  const int level = CountItem(player_, game::kLevelKey);
  const bool isOn = std::ranges::any_of(Rows<LiveEvent>(), [level](const LiveEvent& event) {
    return event.type == kExpedition && event.level <= level && event.IsRunning();
  });
  return isOn && std::ranges::none_of(player_.Get<Orders>().all, [](const auto& entry) {
           return game::IsActivityOrder(entry.second.diff);
         });
}

Order OrderMaker::PayingPower(Order plane) {
  constexpr int kCoinsPerPower = 25, kKindsOfASmallOne = 2;
  const bool isLarge = plane.goods.size() > kKindsOfASmallOne;
  plane.diff = int(isLarge ? game::OrderDifficultyType::Activity2 : game::OrderDifficultyType::Activity1);
  const auto exp = std::ranges::find(plane.rewards, game::kExpKey, &ItemConf::id);
  *exp = {game::kIsLandPowerKey, plane.rewards.front().num / kCoinsPerPower + 1};
  return plane;
}

int OrderMaker::RarestSize(bool isAtHome, int most) const {
  std::map<int, int> open;
  for (const auto& [id, order] : player_.Get<Orders>().all)
    if (order.type == OrderType::Plane && game::IsHomeOrder(order.diff) == isAtHome)
      ++open[int(order.goods.size())];
  return *std::ranges::min_element(std::views::iota(1, most + 1), {}, [&](int size) { return open[size]; });
}

Order OrderMaker::Plane() {
  std::vector<OrderGoods> goods;
  for (Item item : Pick(RarestSize(false, rules.kinds))) goods.push_back(AboutWorth(item, rules.worth));
  Order plane = PlaneOf(goods, int(goods.size()));
  return IsPowerWanted() ? PayingPower(plane) : plane;
}

Order OrderMaker::HomeOrder() {
  constexpr int kKindsOnACard = 2;
  std::vector<OrderGoods> goods;
  for (Item item : Pick(RarestSize(true, std::min(rules.kinds, kKindsOnACard))))
    goods.push_back(AboutWorth(item, rules.worth));
  return PlaneOf(goods, int(game::OrderDifficultyType::HomeOrder1) + int(goods.size()) - 1);
}

Order OrderMaker::FirstPlane() {
  return PlaneOf({AboutWorth(Data().items.GetOrDefault(kBread), rules.worth)}, 1);
}

// --- Ships ---

Order OrderMaker::ShipOf(std::vector<OrderGoods> crates, double worth) {
  std::vector<ItemConf> rewards = Extras(0, crates.size() - 1);
  rewards.insert(rewards.begin(), {game::kCoinKey, int(worth * rules.pay / 100)});
  return {.type = OrderType::Train, .goods = std::move(crates), .rewards = std::move(rewards)};
}

Order OrderMaker::Ship() {
  const std::vector<Item> items = Pick(rules.crates);
  std::vector<OrderGoods> crates;
  for (size_t i = 0; i < size_t(rules.crates); ++i)
    crates.push_back(AboutWorth(items[i % items.size()], rules.worth));
  return ShipOf(crates, WorthOf(crates));
}

OrderGoods OrderMaker::Crate() { return AboutWorth(Pick(1).front(), rules.worth); }

void OrderMaker::ChangeCrate(Order& ship, OrderGoods& crate) {
  const double before = WorthOf({crate});
  crate = Crate();
  int& coins = ship.rewards.front().num;
  coins = std::max(1, coins + int((WorthOf({crate}) - before) * rules.pay / 100));
}

Order OrderMaker::FirstShip() {
  constexpr int kCrates = 3, kMost = 3;
  ItemCounts left = AllItems(player_);
  std::vector<OrderGoods> crates;
  for (int open = kCrates; open > 0; --open) {
    const int item = std::ranges::max(orderable_, {}, [&](Item one) { return left[one->id]; })->id;
    crates.push_back(GoodsOf(item, std::clamp(left[item] / open, 1, kMost)));
    left[item] -= crates.back().count;
  }
  return ShipOf(crates, kCrates * rules.worth);
}

}  // namespace server
