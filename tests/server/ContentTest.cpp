// The whole world of the sheets: what one of them names has to exist in the others, and a player has to get
// everywhere with what the levels so far have opened.
#include "server/content/Content.h"

#include <set>

#include "engine/core/Run.h"
#include "game/art/icons/IconNames.h"
#include "game/config/records/ConfigEnums.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Pace.h"
#include "game/rules/Worth.h"

namespace server {
namespace {

using namespace engine;
using namespace game;

// Calls the function with every pile of items in a record, however deep.
void EachPile(const FieldType& type, const void* value,
              const std::function<void(const ItemConf&)>& function) {
  // A pile is itself a record, so it has to be recognised by the address of its type before the
  // branch for records. If that branch came first, the walk would go into the fields of the pile
  // and not report it.
  if (&type == &FieldKind<ItemConf>::type) return function(*static_cast<const ItemConf*>(value));
  if (type.kind == FieldType::Kind::Record) {
    for (const Field& field : static_cast<const RecordType&>(type).record().Fields())
      EachPile(*field.type, field.In(value), function);
  } else if (type.kind == FieldType::Kind::List) {
    // at() wants a pointer to something that may change, hence the const_cast below; the walk
    // itself only reads. A field that is neither record, list nor map ends the recursion without a
    // call.
    const auto& list = static_cast<const ListType&>(type);
    for (size_t i = 0; i < list.count(value); ++i)
      EachPile(*list.element, list.at(const_cast<void*>(value), i), function);
  } else if (type.kind == FieldType::Kind::Map) {
    const auto& map = static_cast<const engine::MapType&>(type);
    std::function<void(const void*)> visit = [&](const void* entry) {
      EachPile(*map.value, entry, function);
    };
    // each() takes a plain function and a pointer as its context, and a lambda with captures can't
    // be turned into a plain function. So the capturing visit travels as the pointer, and this
    // lambda without captures casts it back and calls it.
    map.each(value, &visit, [](void* visit, std::string_view, const void* entry) {
      (*static_cast<std::function<void(const void*)>*>(visit))(entry);
    });
  }
}

// The common ground for the checks on the sheets. Googletest builds a new fixture for each test,
// and members are built in the order of their declaration, so run_ is there before content_ is
// made and outlives it. Keep that order.
class ContentTest : public testing::Test {
 protected:
  // The roots are of different types, so the fold walks them one after the other, each by its own
  // type description.
  template <class... Roots>
  void EachPileOf(const std::function<void(const ItemConf&)>& function, const Roots&... roots) {
    (EachPile(FieldKind<Roots>::type, &roots, function), ...);
  }
  const std::vector<BuildingConfData>& Buildings() { return content_.buildings.buildingDetailV2.detailList; }

  // The level at which the player meets a building or an item; 99 for what comes in other ways.
  int LevelOf(int id) {
    // The first level that lists the id counts. A comparison "not later than" passes when the
    // later side is 99, and fails when the earlier side alone is.
    for (const LevelConfData& level : content_.levels.growConfig.levelConfig)
      for (const auto* list : {&level.unlockBuilds, &level.unlockItems})
        if (std::ranges::count(*list, id)) return level.level;
    return 99;
  }

  engine::Run run_;
  Content content_;
};

TEST_F(ContentTest, PilesAreOfThingsThatThereAre) {
  const auto& c = content_;
  int piles = 0;
  EachPileOf(
      [&](const ItemConf& told) {
        ++piles;
        // A sheet can tell a pile in a form whose worth depends on the level. WorthAt makes it a
        // plain item, here for level 1, and its id can then be looked up.
        const ItemConf pile = WorthAt(1, told);
        EXPECT_GT(pile.num, 0) << pile.id;
        if (TypeOfItem(pile.id) == ItemType::Product) EXPECT_TRUE(c.items.GetOrDefault(pile.id)) << pile.id;
        if (TypeOfItem(pile.id) == ItemType::Build) EXPECT_TRUE(c.buildings.GetOrDefault(pile.id)) << pile.id;
      },
      c.achievements, c.activities, c.islands, c.decorationFactory, c.buildings, c.cloverChests, c.gamePlay,
      c.items, c.layout, c.leagues, c.levels, c.npcs, c.payment, c.slots, c.cards, c.warehouses, c.trade);
  // A walk that finds nothing would pass all of the checks above, so the piles are counted too.
  EXPECT_GT(piles, 1000);
}

TEST_F(ContentTest, TheNumbersInTheCodeMeanWhatTheySay) {
  const std::pair<int, const char*> buildings[] = {
      {kFarmhouse, "farmhouse"}, {kPlowland, "farmland"},      {kBakery, "bakery"},
      {kFeedMill, "feed_mill"},  {kProductStash, "warehouse"}, {kCropStash, "barn"},
      {kTemporaryStash, "silo"}, {kGrocery, "grocery"},        {kHarbor, "harbor"},
      {kTree, "tree"},           {kBridge, "bridge"},          {kBeeFarm, "bee_farm"},
      {kFishFarm, "fish_farm"}};
  for (const auto& [id, name] : buildings) {
    const BuildingConfData* building = content_.buildings.GetOrDefault(id);
    // A building that is missing reads as an empty name. That equals none of the names in the
    // table, so the test fails with the id and goes on to the next.
    EXPECT_EQ(building ? building->name : "", name) << id;
  }
  for (const int id : {kWheat, kMilk, kEgg, kWool, kDuckDown, kPork, kRotItemKey, kFishMeat})
    EXPECT_TRUE(content_.items.GetOrDefault(id)) << id;
}

TEST_F(ContentTest, ThereArePeopleEnoughForWhatALevelOpens) {
  // A copy without such a condition needs 0 of it. For the level this means that it counts as open
  // from the start.
  const auto needed = [](const BuildConfig& copy, int id) {
    const UnlockCondition* condition = FindRow(copy.unlockCondition, &UnlockCondition::id, id);
    return condition ? condition->num : 0;
  };
  // How much of the item all buildings up to that level bring.
  const auto gained = [&](int id, int level) {
    // This takes for granted that the player has put up whatever is open by then, so it is the
    // most that a level can offer and not what a usual player has.
    int sum = 0;
    for (const BuildingConfData& building : Buildings())
      for (const BuildConfig& copy : building.buildConfig)
        if (const ItemConf* reward = FindRow(copy.rewardList, &ItemConf::id, id))
          sum += needed(copy, kLevelKey) <= level ? reward->num : 0;
    return sum;
  };
  const int firstLimit = FindRow(content_.startItems, &ItemConf::id, kPopulationCeilingKey)->num;
  for (const BuildingConfData& building : Buildings())
    for (const BuildConfig& copy : building.buildConfig) {
      const int level = needed(copy, kLevelKey);
      // People have to come, and there has to be room for them, so the smaller sum is the limit.
      // If the buildings bring 30 people, and the ceiling starts at 20 and gains 5, a building may
      // ask for 25. What the player starts with is added to the ceiling alone.
      EXPECT_LE(needed(copy, kPopulationKey),
                std::min(gained(kPopulationKey, level), firstLimit + gained(kPopulationCeilingKey, level)))
          << building.name << " " << copy.cnt;
    }
}

TEST_F(ContentTest, GoodsCanBeMadeWhenTheyAreUnlockedAndArePaidFor) {
  for (const BuildingConfData& building : Buildings()) {
    if (building.buildingType == BuildingType::IsLandFactory) continue;  // it lives on what is found there
    for (const int product : building.productIdList) {
      const ItemConfData& item = *content_.items.GetOrDefault(product);
      SCOPED_TRACE(item.name);
      EXPECT_LE(LevelOf(building.id), LevelOf(product)) << building.name;
      int cost = 0;
      // Coins count as they are, other parts by what the player would get for selling them. Using
      // them up is a loss of that much.
      for (const ItemConf& part : item.costList) {
        if (part.id == ItemId(CurrencyType::Coin)) {
          cost += part.num;
          continue;
        }
        const ItemConfData& need = *content_.items.GetOrDefault(part.id);
        // The first cows live on what the player is given, until the mill comes.
        const bool isGiven = FindRow(content_.startItems, &ItemConf::id, part.id);
        // A part that the player starts with may open up to two levels after the product that
        // needs it. Any other part has to be there by the same level.
        EXPECT_LE(LevelOf(part.id), LevelOf(product) + (isGiven ? 2 : 0)) << need.name;
        EXPECT_LT(need.buildTime, 86400);
        cost += part.num * need.sellList[0].num;
      }
      // The lines below read the first reward, so an empty list has to end the test here.
      ASSERT_FALSE(item.collectRewards.empty());
      const ItemConf yield = item.collectRewards[0];
      // The first reward is the goods themselves. Two pieces that sell at 10 bring 20 coins, so
      // coins and parts together may cost 19 at most.
      EXPECT_GT(content_.items.GetOrDefault(yield.id)->sellList[0].num * yield.num, cost);
      EXPECT_GT(item.buildTime, 30) << "that could be skipped for free, again and again";
    }
  }
}

// Not for all at once: the player has to choose.
TEST_F(ContentTest, ALevelBringsTheCoinsForMostOfWhatItOpens) {
  constexpr double kMost = 0.85;
  const auto coinsOf = [](const std::vector<ItemConf>& items) {
    const ItemConf* coins = FindRow(items, &ItemConf::id, kCoinKey);
    return coins ? coins->num : 0;
  };
  const auto priceOf = [&](int id) { return content_.items.GetOrDefault(id)->sellList[0].num; };
  const auto& levels = content_.levels.growConfig.levelConfig;
  // A player makes everything that they can make equally long. They sell half to the warehouse, and half by
  // orders.
  constexpr double kPay = (1 + 1.5) / 2;
  // These four run on through the levels: goods that opened earlier go on earning, and coins that
  // were left over help to pay for what opens later.
  double coinsASecond = 0, expASecond = 0, earned = coinsOf(content_.startItems), spent = 0;
  // The last level is left out, as the way to the next one is needed for the earnings.
  for (size_t i = 0; i + 1 < levels.size(); ++i) {
    const int level = levels[i].level;
    bool hasStation = false;  // one of those that open together is for the player's first worker
    for (const BuildingConfData& building : Buildings()) {
      for (const int product : building.productIdList) {
        if (!std::ranges::count(levels[i].unlockItems, product)) continue;
        const ItemConfData& item = *content_.items.GetOrDefault(product);
        double gain = item.collectRewards[0].num * priceOf(item.collectRewards[0].id) * kPay;
        for (const ItemConf& part : item.costList)
          gain -= part.num * (part.id == kCoinKey ? 1 : priceOf(part.id));
        coinsASecond += gain / item.buildTime;
        expASecond += double(FindRow(item.collectRewards, &ItemConf::id, kExpKey)->num) / item.buildTime;
      }
      // This has to come after the loop over the products: what a building makes at level 1 still
      // adds to the income, though its price isn't counted.
      if (building.buildingType == BuildingType::Garnish || level == 1) continue;
      for (const BuildConfig& copy : building.buildConfig) {
        const UnlockCondition* opens = FindRow(copy.unlockCondition, &UnlockCondition::id, kLevelKey);
        const bool isStation = FindRow(copy.unlockCondition, &UnlockCondition::condType, 2);
        // Until there is something to make in it, they save for it.
        const bool isFirst = copy.cnt == 1 && !building.productIdList.empty();
        // The exchange comes last in the condition, so a station takes the free place only if it
        // opens at this very level. The first one is counted as spent, and the others of the level
        // are passed over.
        if (!opens || (isFirst ? LevelOf(building.productIdList.front()) : opens->num) != level ||
            (isStation && std::exchange(hasStation, true)))
          continue;
        spent += coinsOf(copy.costBeforeList);
      }
    }
    // The quotient is coins for each point of experience; the time drops out. With 2 coins and 0.5
    // points a second, a level of 100 points takes 200 seconds and brings 400 coins, besides its
    // rewards.
    earned += coinsOf(levels[i].rewards) + (levels[i + 1].exp - levels[i].exp) * coinsASecond / expASecond;
    EXPECT_GE(earned, kMost * spent) << "by the end of level " << level;
  }
  // Conditions above that match no building would leave nothing to pay for, and every level would
  // pass.
  EXPECT_GT(spent, 40000);
}

TEST_F(ContentTest, EachFurtherCropOfTheDayIsWorthMoreAHarvest) {
  int last = 0;
  for (const int crop : content_.buildings.GetOrDefault(kPlowland)->productIdList) {
    const ItemConfData& item = *content_.items.GetOrDefault(crop);
    if (item.buildTime >= kForTheNight) continue;
    int gain = item.collectRewards[0].num * item.sellList[0].num;
    // The cost is taken off as it stands, with no price looked up, which fits seed that is paid
    // for in coins.
    for (const ItemConf& part : item.costList) gain -= part.num;
    // The exchange stores the new gain even if the check fails, so each crop is compared with its
    // neighbour. The first has to beat 0.
    EXPECT_GT(gain, std::exchange(last, gain)) << item.name;
  }
}

TEST_F(ContentTest, TheFirstHarvestOpensTheBakeryAndNobodyIsEverStuck) {
  const ItemConfData& wheat = *content_.items.GetOrDefault(kWheat);
  EXPECT_TRUE(wheat.costList.empty()) << "who has nothing can still sow";
  const int ripe = int(std::ranges::count(content_.startUnits, kWheat, &StartUnit::grows));
  EXPECT_EQ(ripe, 6);
  const auto& levels = content_.levels.growConfig.levelConfig;
  // The level of the bakery is also the index of its row plus one, and exp there counts from the
  // very start of the game.
  EXPECT_GE(ripe * FindRow(wheat.collectRewards, &ItemConf::id, kExpKey)->num,
            levels[size_t(LevelOf(kBakery) - 1)].exp);
}

TEST_F(ContentTest, EveryLevelOpensABuildingAndGoodsAndTakesLonger) {
  const std::vector<LevelConfData>& levels = content_.levels.growConfig.levelConfig;
  ASSERT_EQ(levels.size(), size_t{kLastLevel});
  std::set<int> build;  // levels at which one can be built, the first or a further one
  // Decorations and fields are sorted out before the level is read, so they may do without that
  // condition. Other copies need one.
  for (const BuildingConfData& building : Buildings())
    for (const BuildConfig& copy : building.buildConfig)
      if (building.buildingType != BuildingType::Garnish && building.id != kPlowland)
        build.insert(FindRow(copy.unlockCondition, &UnlockCondition::id, kLevelKey)->num);
  for (size_t i = 1; i < levels.size(); ++i) {
    EXPECT_EQ(levels[i].level, int(i) + 1);
    EXPECT_TRUE(build.contains(levels[i].level)) << levels[i].level;
    EXPECT_FALSE(levels[i].unlockItems.empty()) << levels[i].level;
    // exp is a running total, so the length of a level is a difference of two rows. Totals of 0,
    // 10, 30 and 60 give 10, 20 and 30, which passes. The first comparison needs three rows, hence
    // i > 1.
    if (i > 1)
      EXPECT_GT(levels[i].exp - levels[i - 1].exp, levels[i - 1].exp - levels[i - 2].exp) << levels[i].level;
  }
  for (const StorageLevelData& store : content_.warehouses.storeDetail.storeLevelInfos)
    for (size_t i = 1; i < store.levels.size(); ++i) {
      EXPECT_EQ(store.levels[i].level, int(i) + 1) << store.storeType;
      EXPECT_GT(store.levels[i].capacity, store.levels[i - 1].capacity) << store.storeType;
    }
}

TEST_F(ContentTest, EverySeasonHasCardsForAllThatItsChestsPromise) {
  int seasons = 0;
  for (const ThemeInfo& season : content_.cards.themeInfos) {
    if (season.themeType != ThemeType::Main) continue;
    ++seasons;
    std::set<int> stars;
    int cards = 0;
    for (const int album : season.subThemeId)
      for (const int id : FindRow(content_.cards.themeInfos, &ThemeInfo::themeId, album)->cardIds) {
        stars.insert(FindRow(content_.items.cardInfo, &CardConfig::id, id)->star);
        EXPECT_TRUE(HasIcon(CardConfig{.id = id}.IconPath())) << id;
        ++cards;
      }
    // One card of one or two stars, one of three or four and one of five are enough; not every
    // number has to occur.
    EXPECT_TRUE((stars.contains(1) || stars.contains(2)) && (stars.contains(3) || stars.contains(4)) &&
                stars.contains(5));
    // The first reward of a season is the one for the whole collection, so its goal has to follow
    // when a card is added to an album or taken out.
    EXPECT_EQ(season.rewardList.front().prog, cards);
  }
  EXPECT_GT(seasons, 200);
}

}  // namespace
}  // namespace server
