// The first weeks on paper: somebody visits their island four times a day for ten minutes, keeps everything
// busy, delivers what is ordered, builds what they can and opens new land. Those who play look around besides
// and take longer: MonthTest plays it out. RECKON=1 build/debug/tests --gtest_filter='Reckoning*' prints the
// day of each level, the purse after each visit and the best-paid work, so that a changed number can be
// judged at once.
#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "game/rules/ItemIds.h"
#include "game/rules/UnlockModuleType.h"
#include "game/rules/Worth.h"
#include "server/Deeds.h"
#include "server/content/Content.h"
#include "server/features/OrderMaker.h"

namespace server {
namespace {

using game::BuildingConfData;
using game::ItemConfData;

constexpr int kStep = 30, kVisit = 600;                             // seconds
constexpr int kAway[] = {4 * 3600, 4 * 3600, 4 * 3600, 12 * 3600};  // after each visit of a day
constexpr int kDaysReckoned = 100;                                  // later on all is bought
constexpr int kPatience = 2 * 86'400;                               // with an order
constexpr int kQueue = 3;   // things that a workshop makes while nobody is there
constexpr int kSpare = 12;  // pieces of each kind that aren't sold to the warehouse

class Reckoning {
 public:
  // Who plans builds first what soon earns its price, as the store tells, and keeps goods for the order that
  // pays more. Others build what is cheapest, and send what they can.
  explicit Reckoning(const Content& content, bool plans = false, unsigned seed = 1)
      : content_(content), plans_(plans), rules_(content.sheets.Read<OrderRules>("order_rules")) {
    dice_.seed(seed);
    for (const ItemConf& item : content.startItems) has_[item.id] += item.num;
    for (const StartUnit& unit : content.startUnits) AddPlace(unit.unit);
    for (const game::LevelConfData& row : Levels())
      for (const int item : row.unlockItems) levelOf_.try_emplace(item, row.level);
  }

  int Level() { return has_[game::kLevelKey]; }
  int Coins() { return has_[game::kCoinKey]; }
  int Plots() const { return plots_; }
  // For how many plots like the next one the tool lasts of which there is most.
  int MostToolsInPlots() {
    int most = 0;
    if (const game::UnlockedPlotCostData* next = NextPlot())
      for (const ItemConf& part : next->costList)
        if (part.id != game::kCoinKey) most = std::max(most, has_[part.id] / part.num);
    return most;
  }

  // What play has brought until that level was left.
  struct Work {
    double minutes = 0, coins = 0, stars = 0;
    std::map<Verb, double> deeds;  // as events count them
  };
  const std::map<int, Work>& WorkByLevel() const { return workByLevel_; }
  const Work& AllWork() const { return work_; }

  // Followed by so many seconds elsewhere.
  void Visit(int away, bool sendsShip = true) {
    work_.minutes += kVisit / 60.;
    workByLevel_[Level()] = work_;
    for (int left = kVisit; left > 0; left -= kStep) {
      Collect();
      Deliver();
      Build();
      Begin(left);
      now_ += kStep;
    }
    Collect();
    Deliver();
    if (sendsShip) SendShip();
    SellTheRest();
    Build();
    Begin(away, true);
    now_ += away;
  }
  // With the day's tasks done.
  void OpenTheDaysChests() {
    if (!IsHarborOpen()) return;
    for (const auto& chest : content_.activities.dailyTaskConfig.detailList.front().detail.chestConfig)
      Get(chest.rewardList);
  }

  // A half minute of a visit that lasts longer.
  void PlayOn() {
    Collect();
    Deliver();
    Build();
    Begin(kVisit);
    now_ += kStep;
  }
  // What the store and the land offer for coins now, and for how many.
  std::map<std::string, int> Offers() {
    std::map<std::string, int> offers;
    for (const BuildingConfData& building : content_.buildings.buildingDetailV2.detailList)
      if (const game::BuildConfig* copy = NextCopy(building);
          copy && building.buildingType != game::BuildingType::Garnish)
        offers[building.name] = CoinsFor(copy->costBeforeList);
    const game::UnlockedPlotCostData* next = NextPlot();
    if (next && has_[game::kPopulationKey] >= next->peopleCost) offers["land"] = CoinsFor(next->costList);
    return offers;
  }

  // What one piece brings more than all that goes into it.
  double GainOf(const ItemConfData& item) const {
    double gain = item.collectRewards.front().num * PriceOf(item.collectRewards.front().id);
    for (const ItemConf& part : item.costList) gain -= part.num * PriceOf(part.id);
    return gain;
  }

 private:
  struct Place {
    int unit = 0, makes = 0, runs = 0;
    int64_t ready = 0;
  };
  struct Order {
    std::vector<ItemConf> goods;
    double worth = 0, coins = 0, stars = 0;  // worth: at the warehouse; coins: for which it pays
    int64_t came = 0;
  };

  const std::vector<game::LevelConfData>& Levels() const { return content_.levels.growConfig.levelConfig; }
  const ItemConfData* Goods(int id) const {
    const ItemConfData* item = content_.items.GetOrDefault(id);
    return item && !item->collectRewards.empty() && !item->sellList.empty() ? item : nullptr;
  }
  int PriceOf(int id) const {
    return id == game::kCoinKey ? 1 : content_.items.GetOrDefault(id)->sellList.front().num;
  }
  const std::vector<int>& ProductsOf(int unit) const {
    static const std::vector<int> none;
    const BuildingConfData* building = content_.buildings.GetOrDefault(unit);
    return building ? building->productIdList : none;
  }
  bool Knows(int item) {
    const auto opened = levelOf_.find(item);
    return opened != levelOf_.end() && opened->second <= Level();
  }

  // In what is built, with all that goes into it.
  bool CanMake(int item) {
    const auto isMadeIn = [&](const auto& unit) {
      return unit.second > 0 && std::ranges::count(ProductsOf(unit.first), item) > 0;
    };
    return Goods(item) && Knows(item) && std::ranges::any_of(built_, isMadeIn) &&
           std::ranges::all_of(Goods(item)->costList, [this](const ItemConf& part) {
             return part.id == game::kCoinKey || CanMake(part.id);
           });
  }

  void AddPlace(int unit) {
    ++built_[unit];
    if (!ProductsOf(unit).empty()) places_.push_back({.unit = unit});
  }
  void Sell(int coins) {
    has_[game::kCoinKey] += coins;
    work_.coins += coins;
  }
  void Earn(int exp) {
    has_[game::kExpKey] += exp;
    work_.stars += exp;
    while (Level() < std::ssize(Levels()) && Levels()[size_t(Level())].exp <= has_[game::kExpKey])
      for (const ItemConf& reward : Levels()[size_t(has_[game::kLevelKey]++)].rewards)
        has_[reward.id] += reward.num;
  }
  void SellTheRest() {
    const std::map<int, int> wanted = Wanted(), all = has_;
    for (const auto& [id, count] : all) {
      if (!Goods(id) || count <= kSpare || wanted.contains(id)) continue;
      has_[id] = kSpare;
      Sell(PriceOf(id) * (count - kSpare));
    }
  }
  bool HasAll(const std::vector<ItemConf>& items) {
    return std::ranges::all_of(items, [this](const ItemConf& need) { return has_[need.id] >= need.num; });
  }
  // Nothing is made of what an order asks for: the loom would eat its wool for weeks.
  bool CanSpareAll(const std::vector<ItemConf>& items) {
    const auto asked = [this](int item) {
      int count = 0;
      for (const Order& order : orders_)
        if (const ItemConf* need = game::FindRow(order.goods, &ItemConf::id, item)) count += need->num;
      return count;
    };
    return std::ranges::all_of(
        items, [&](const ItemConf& need) { return has_[need.id] >= need.num + asked(need.id); });
  }
  void Take(const std::vector<ItemConf>& items) {
    for (const ItemConf& item : items) has_[item.id] -= item.num;
  }
  void Get(const std::vector<ItemConf>& items, int times = 1) {
    for (const ItemConf& item : items)
      item.id == game::kExpKey ? Earn(item.num * times) : void(has_[item.id] += item.num * times);
  }
  // For work.
  void Receive(const std::vector<ItemConf>& pay) {
    for (const ItemConf& item : pay) item.id == game::kCoinKey ? Sell(item.num) : Get({item});
  }

  // --- Orders ---

  Order NewOrder(int kinds, int worth) {
    std::vector<int> known;
    for (const auto& [unit, count] : built_)
      for (const int item : ProductsOf(unit))
        if (unit != game::kFeedMill && unit != game::kFishFarm && CanMake(item) && !TakesANight(item))
          known.push_back(item);
    std::ranges::shuffle(known, dice_);
    Order order{.came = now_};
    known.resize(std::min(known.size(), size_t(kinds)));
    for (const int item : known) {
      const int count = std::clamp(worth / kinds / PriceOf(item), 1, 9);
      order.goods.push_back({item, count});
      order.worth += PriceOf(item) * count;
      order.stars += StarsOfWork(item) * count;
    }
    order.coins = WorthInOrders(order.goods) * Rules().pay / 100;
    return order;
  }
  Order NewPlane() { return NewOrder(dice_.Range(1, Rules().kinds + 1), Rules().WorthOfAll()); }
  const OrderRules& Rules() {
    return *std::ranges::find_if(rules_.rbegin(), rules_.rend(),
                                 [this](const OrderRules& row) { return row.level <= Level(); });
  }
  static bool IsDear(const Order& order) { return std::ssize(order.goods) >= game::kKindsOfADearOrder; }
  ptrdiff_t LacksKinds(const Order& order) {
    return std::ranges::count_if(order.goods, [&](const ItemConf& need) { return has_[need.id] < need.num; });
  }
  // A dear order, of which little is missing, asks for some of these goods, too, and there isn't enough for
  // both.
  bool IsKeptFor(const Order& small) {
    return plans_ && !IsDear(small) && std::ranges::any_of(orders_, [&](const Order& other) {
             return IsDear(other) && LacksKinds(other) <= 1 &&
                    std::ranges::any_of(other.goods, [&](const ItemConf& need) {
                      const ItemConf* both = game::FindRow(small.goods, &ItemConf::id, need.id);
                      return both && has_[need.id] < need.num + both->num;
                    });
           });
  }
  void Deliver() {
    orders_.resize(std::max(orders_.size(), size_t(Rules().planes)));
    for (Order& order : orders_) {
      // Nobody keeps one for days that they can't fill: in the end the board would be full of these.
      if (now_ - order.came > kPatience) order = NewPlane();
      if (!HasAll(order.goods) || IsKeptFor(order)) continue;
      Take(order.goods);
      const auto sender = Sender(dice_.Weighted(SharesOfSenders(Level())) + 1);
      if (!order.goods.empty()) Receive(PayOf(sender, order.coins, int(order.stars), Me(), dice_));
      ++work_.deeds[Verb::FinishedOrder];
      order = NewPlane();
    }
  }
  bool IsHarborOpen() {
    const int harbor = int(game::UnlockModuleType::Harbor);
    return Level() >= game::FindRow(content_.features, &Feature::module, harbor)->level;
  }
  // It pays for its goods like an order: that much more than the warehouse, which is all that counts here.
  // All crates but one bring something else besides.
  void SendShip() {
    if (!IsHarborOpen()) return;
    const Order ship = NewOrder(Rules().crates, Rules().crates * Rules().worth);
    Sell(int(ship.coins - ship.worth));
    Earn(int(ship.stars));
    work_.deeds[Verb::FilledCrate] += Rules().crates;
    Get(GiftsOfAShip(size_t(Rules().crates - 1), Me(), dice_));
  }
  Payee Me() {
    return {Level(), [this](int item) { return has_[item]; }};
  }
  // How much of each item the orders still lack, and how much of what these are made of.
  std::map<int, int> Wanted() {
    std::map<int, int> wanted;
    const std::function<void(int, int)> want = [&](int item, int count) {
      const int lacked = std::max(0, wanted[item] - has_[item]);
      const int lacks = (wanted[item] += count) - has_[item];
      for (const ItemConf& part : Goods(item)->costList)
        if (Goods(part.id) && lacks > lacked) want(part.id, part.num * (lacks - lacked));
    };
    for (const Order& order : orders_)
      for (const ItemConf& need : order.goods) want(need.id, need.num);
    return wanted;
  }

  // --- Work ---

  void Collect() {
    for (Place& place : places_) {
      if (!place.makes || place.ready > now_) continue;
      const std::vector<ItemConf>& made = Goods(std::exchange(place.makes, 0))->collectRewards;
      Get(made, place.runs);
      const bool isField = place.unit == game::kPlowland;
      work_.deeds[isField ? Verb::Harvested : Verb::Collected] += made.front().num * place.runs;
    }
  }

  // The best product that will be ready in time: one that is wanted, else the one that pays best, by the hour
  // or, for who leaves, until they are back.
  int ChoiceFor(const Place& place, int left, bool leaves, std::map<int, int>& wanted) {
    int choice = 0;
    double best = 0;
    for (const int id : ProductsOf(place.unit)) {
      const ItemConfData& item = *Goods(id);
      const int makes = item.collectRewards.front().id;
      if (!Knows(id) || !CanSpareAll(item.costList) || item.buildTime > left) continue;
      constexpr double kWanted = 100;
      const double pay =
          (GainOf(item) + 1) / (leaves ? 1 : item.buildTime) * (wanted[makes] > has_[makes] ? kWanted : 1);
      if (pay > best) best = pay, choice = id;
    }
    return choice;
  }
  void Begin(int left, bool leaves = false) {
    std::optional<std::map<int, int>> wanted;  // until goods are taken to make others
    for (Place& place : places_) {
      if (place.makes) continue;
      if (!wanted) wanted = Wanted();
      if (!(place.makes = ChoiceFor(place, left, leaves, *wanted))) continue;
      const ItemConfData& item = *Goods(place.makes);
      const bool isQueued =
          leaves && content_.buildings.GetOrDefault(place.unit)->buildingType == game::BuildingType::Factory;
      for (place.runs = 0; place.runs < (isQueued ? kQueue : 1) && CanSpareAll(item.costList); ++place.runs)
        Take(item.costList);
      place.ready = now_ + int64_t{item.buildTime} * place.runs;
      const auto isGoods = [this](const ItemConf& part) { return Goods(part.id) != nullptr; };
      if (std::ranges::any_of(item.costList, isGoods)) wanted.reset();
    }
  }

  // --- Building ---

  static int CoinsFor(const std::vector<ItemConf>& cost) {
    const ItemConf* coins = game::FindRow(cost, &ItemConf::id, game::kCoinKey);
    return coins ? coins->num : 0;
  }
  // Null when all are built, or the next one takes a higher level or more people.
  const game::BuildConfig* NextCopy(const BuildingConfData& building) {
    if (built_[building.id] >= std::ssize(building.buildConfig)) return nullptr;
    const game::BuildConfig& copy = building.buildConfig[size_t(built_[building.id])];
    // They have trained somebody in time.
    const auto isMet = [this](const game::UnlockCondition& need) {
      return need.condType == 2 || has_[need.id] >= need.num;
    };
    return std::ranges::all_of(copy.unlockCondition, isMet) ? &copy : nullptr;
  }

  // What its best product of a short visit brings. A home lets others be built.
  double EarnsAnHour(const BuildingConfData& building) {
    constexpr double kForAHome = 180;
    double most = building.buildingType == game::BuildingType::Tenement ? kForAHome : 0;
    for (const int id : building.productIdList)
      if (const ItemConfData* item = Goods(id); item && Knows(id) && item->buildTime < 3600)
        most = std::max(most, GainOf(*item) * 3600 / item->buildTime);
    return most;
  }

  // Builds what makes something, and homes for the people whom that takes. With all of it built, the rest is
  // for land, and in the end for decorations.
  void Build() {
    for (;;) {
      const BuildingConfData* best = nullptr;
      int price = 0;
      double merit = 0;
      for (const BuildingConfData& building : content_.buildings.buildingDetailV2.detailList) {
        const bool isHome = building.buildingType == game::BuildingType::Tenement;
        const bool isWanted = !building.productIdList.empty() || isHome || (!NextPlot() && !building.endTime);
        const game::BuildConfig* copy = isWanted ? NextCopy(building) : nullptr;
        if (!copy) continue;
        const int asked = CoinsFor(copy->costBeforeList);
        const double perCoin = (plans_ ? EarnsAnHour(building) : 1) / std::max(1, asked);
        if (perCoin <= merit) continue;
        best = &building;
        price = asked;
        merit = perCoin;
      }
      if (!best) return OpenLand();
      if (price > Coins()) return;
      Get(best->buildConfig[size_t(built_[best->id])].rewardList);
      has_[game::kCoinKey] -= price;
      AddPlace(best->id);
    }
  }

  const game::UnlockedPlotCostData* NextPlot() const {
    return game::FindRow(content_.layout.mapConfig.unlockConfigs, &game::UnlockedPlotCostData::index,
                         plots_ + 1);
  }
  void OpenLand() {
    for (const auto* next = NextPlot(); next; next = NextPlot()) {
      if (has_[game::kPopulationKey] < next->peopleCost || !HasAll(next->costList)) return;
      Take(next->costList);
      ++plots_;
    }
  }

  const Content& content_;
  const bool plans_;
  const std::vector<OrderRules> rules_;
  engine::Random dice_;
  std::unordered_map<int, int> levelOf_;  // by the goods that it opens
  std::map<int, int> has_, built_;
  Work work_;
  std::map<int, Work> workByLevel_;
  std::vector<Place> places_;
  std::vector<Order> orders_;
  int plots_ = 0;  // of land that were opened
  int64_t now_ = 0;
};

class ReckoningTest : public testing::Test {
 protected:
  // The best-paid work of that level: coins a minute in one building.
  std::string BestPaid(int level) {
    std::vector<std::pair<double, std::string>> all;
    for (const game::LevelConfData& row : content_.levels.growConfig.levelConfig)
      for (const int id : row.unlockItems)
        if (const ItemConfData* item = content_.items.GetOrDefault(id); item && row.level <= level)
          all.emplace_back(reckoning_.GainOf(*item) * 60 / item->buildTime, item->name);
    std::ranges::sort(all, std::greater());
    std::string best;
    for (size_t i = 0; i < std::min<size_t>(all.size(), 6); ++i)
      best += fmt::format(" {} {:.1f}", all[i].second, all[i].first);
    return best;
  }

  // What the store asks most coins for.
  int DearestThing() const {
    int most = 0;
    for (const BuildingConfData& building : content_.buildings.buildingDetailV2.detailList)
      for (const game::BuildConfig& copy : building.buildConfig)
        if (const ItemConf* coins = game::FindRow(copy.costBeforeList, &ItemConf::id, game::kCoinKey))
          most = std::max(most, coins->num);
    return most;
  }

  engine::Run run_;
  Content content_;
  Reckoning reckoning_{content_};
};

TEST_F(ReckoningTest, EachWeekBringsSomethingNewUntilTheLastLevel) {
  const bool isAsked = std::getenv("RECKON");
  std::map<int, int> dayOf;  // by level
  for (int day = 1; day <= kDaysReckoned; ++day) {
    std::string purse;
    for (const int away : kAway) {
      reckoning_.Visit(away);
      purse += fmt::format(" {}", reckoning_.Coins());
    }
    reckoning_.OpenTheDaysChests();
    for (int level = reckoning_.Level(); level > 0 && !dayOf.contains(level); --level) dayOf[level] = day;
    if (isAsked)
      fmt::print("day {}: level {}, {} plots, tools for {} more, purse{}\n", day, reckoning_.Level(),
                 reckoning_.Plots(), reckoning_.MostToolsInPlots(), purse);
    // Nobody is ever so rich that nothing is left to save for.
    EXPECT_LT(reckoning_.Coins(), DearestThing()) << "on day " << day;
    // The luck of orders decides which tools come.
    EXPECT_LT(reckoning_.MostToolsInPlots(), 40) << "they pile up, on day " << day;
  }
  if (isAsked)
    for (const int level : {5, 10, 15, 20, 30, 40, 50})
      fmt::print("level {} pays{}\n", level, BestPaid(level));

  // What sheets tell in minutes of work is worth about what the work brings.
  double told = 0;
  Reckoning::Work before;
  for (const auto& [level, work] : reckoning_.WorkByLevel()) {
    const double minutes = work.minutes - before.minutes;
    told += minutes * game::EarnedAMinute(level);
    std::string anHour;  // of what events count
    for (const auto& [verb, count] : work.deeds)
      anHour +=
          fmt::format(", {} {:.0f}", kVerbNames[size_t(verb)], (count - before.deeds[verb]) * 60 / minutes);
    before = work;
    if (isAsked)
      fmt::print("level {}: {} minutes, {} coins, {} stars, {} told; an hour{}\n", level, work.minutes,
                 work.coins, work.stars, told, anHour);
    // The first visits are few. Whoever has reached the last level goes on building, and earns more and more.
    if (level < 20 || level == game::kLastLevel) continue;
    EXPECT_NEAR(told, work.coins, work.coins / 4) << "at level " << level;
    EXPECT_NEAR(told, work.stars, work.stars / 2) << "at level " << level;
  }

  const auto weekOf = [&](int level) { return (dayOf.at(level) - 1) / 7 + 1; };
  ASSERT_TRUE(dayOf.contains(game::kLastLevel));
  // Features come one by one, and later on goods do.
  EXPECT_GT(weekOf(std::ranges::max(content_.features, {}, &Feature::level).level), 1);
  std::set<int> weeks;  // that bring something which nobody had before
  for (const Feature& feature : content_.features) weeks.insert(weekOf(feature.level));
  for (const game::LevelConfData& row : content_.levels.growConfig.levelConfig)
    if (!row.unlockItems.empty()) weeks.insert(weekOf(row.level));
  EXPECT_EQ(std::ssize(weeks), weekOf(game::kLastLevel));
}

TEST_F(ReckoningTest, InTheFirstEveningThereIsAlwaysMoreToBuyThanCoins) {
  constexpr int kMinutes = 45, kSoon = 5;
  for (int step = 1; step <= kMinutes * 60 / kStep; ++step) {
    reckoning_.PlayOn();
    const std::map<std::string, int> offers = reckoning_.Offers();
    int all = 0, least = std::numeric_limits<int>::max();
    std::string prices;
    for (const auto& [name, price] : offers) {
      all += price;
      least = std::min(least, price);
      prices += fmt::format(", {} {}", name, price);
    }
    const std::string now = fmt::format("minute {:.1f}: level {}, {} coins{}", step * kStep / 60.,
                                        reckoning_.Level(), reckoning_.Coins(), prices);
    if (std::getenv("RECKON")) fmt::print("{}\n", now);
    if (reckoning_.Level() == 1) continue;  // of a minute
    EXPECT_GE(offers.size(), 3u) << now;
    EXPECT_GT(all, reckoning_.Coins()) << now;
    EXPECT_LE(least, kSoon * game::EarnedAMinute(reckoning_.Level())) << now;
  }
}

TEST_F(ReckoningTest, WhoPlansIsAheadInTheFirstEveningAndNobodyGetsStuck) {
  constexpr int kEvenings = 20, kMinutes = 60, kPart = 10;  // luck decides a single evening
  std::map<int, double> careless, planned;                  // coins earned, by the minute
  for (unsigned evening = 1; evening <= kEvenings; ++evening) {
    Reckoning carefree(content_, false, evening), planner(content_, true, evening);
    for (int minute = 1; minute <= kMinutes; ++minute) {
      for (int step = 0; step < 60 / kStep; ++step) carefree.PlayOn(), planner.PlayOn();
      if (minute % kPart) continue;
      careless[minute] += carefree.AllWork().coins / kEvenings;
      planned[minute] += planner.AllWork().coins / kEvenings;
    }
  }
  for (int minute = kPart; minute <= kMinutes; minute += kPart) {
    if (std::getenv("RECKON"))
      fmt::print("minute {}: {:.0f} coins earned, {:.0f} by who plans\n", minute, careless[minute],
                 planned[minute]);
    EXPECT_GT(careless[minute], careless[minute - kPart]) << minute;
  }
  EXPECT_GT(planned[30], careless[30] * 1.05);
}

TEST_F(ReckoningTest, OneShipADayBringsToolsForAllTheLandThatCoinsCanBuy) {
  for (int day = 1; day <= kDaysReckoned; ++day) {
    for (const int away : kAway) {
      const bool isEvening = away == std::ranges::max(kAway);
      reckoning_.Visit(away, isEvening);
    }
    EXPECT_LT(reckoning_.Coins(), DearestThing()) << "on day " << day;
  }
}

}  // namespace
}  // namespace server
