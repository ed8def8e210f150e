// The items that the sheets ask of players and give to them. By the time that an item is asked for, it can be
// had without gems; what is given exists and is of use. Prizes come at scores that players can reach.
#include <filesystem>
#include <ranges>
#include <set>

#include "engine/core/CsvFile.h"
#include "engine/core/Files.h"
#include "engine/core/Numbers.h"
#include "game/art/icons/IconNames.h"
#include "game/config/language/LanguageHelper.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTables.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MushroomOffers.h"
#include "game/rules/UnlockModuleType.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/OrderMaker.h"
#include "server/features/SeasonPass.h"
#include "tests/game/scene/Farm.h"

namespace server {
namespace {

using namespace game;
using Gate = UnlockModuleType;

// The columns of a sheet that ask for items and those that give them, several with blanks between.
struct SheetOfItems {
  // Titles have to be written as in the sheet; whole words are compared. An empty text stands for
  // no column.
  std::string_view name, asks, gives;
  Gate gate = Gate::None;       // what has to be open
  // With no column, a row counts from the level at which the gate opens. With one, the later of
  // the two levels counts.
  std::string_view level = "";  // the column with the player's level, or the people that it takes
  int price = 0;                // an item that each row costs, too. Money counts as gems
};
// The fixture reads its deals from this table. A sheet may stand here twice if its columns differ
// in price, as with the free and the paid prizes of the pass. A new sheet with items has to be
// entered, or KnowsEverySheetWithItems fails.
constexpr SheetOfItems kSheets[] = {
    {"start_items", "", "item"},
    {"start_units", "", "unit"},
    {"levels", "", "rewards", Gate::None, "level"},
    {"products", "needs building", "product", Gate::None, "level"},
    // Land, warehouses, places
    {"regions", "cost", "", Gate::None, "level"},
    {"expansions", "cost", "reward", Gate::None, "people"},
    {"warehouses", "cost", ""},
    {"slots", "cost", "", Gate::None, "level"},
    {"stall_slots", "costList", "", Gate::GlobalTradingPost},
    {"order_slots", "cost", "", Gate::Harbor, "level"},
    // Workers
    {"npc_levels", "cost", "", Gate::NpcCultivate},
    {"npc_skills", "cost", "", Gate::NpcCultivate},
    {"skins", "price", "", Gate::NpcCultivate},
    {"npc_talks", "", "reward", Gate::NpcCultivate},
    // What the day brings
    {"daily_sign", "", "rewardsList", Gate::SignInModule},
    {"daily_tasks", "", "rewards", Gate::Harbor, "from"},
    {"task_chests", "", "rewardList", Gate::Harbor},
    {"finds", "", "rewards", Gate::Collect},
    {"visitors", "", "pays", Gate::OrderHelp},
    {"gifts", "", "items", Gate::FriendAndChat, "level"},
    {"friendship", "", "rewards", Gate::FriendAndChat},
    {"good_day", "", "items", Gate::FriendAndChat},
    {"raccoon_finds", "", "items", Gate::FriendAndChat},
    {"order_gifts", "", "gift", Gate::None, "level"},
    {"traders", "", "goods", Gate::GlobalTradingPost},
    {"clover_chests", "", "rewards", Gate::FriendAndChat, "", kCloverKey},
    {"factory_events", "costs", "itemId rewards", Gate::DecorationFactory},
    {"wheels", "ticket one several", "", Gate::ResourceWheel},
    {"wheel_prizes", "", "reward", Gate::ResourceWheel},
    {"wheel_chests", "", "rewards", Gate::ResourceWheel},
    // Seasons and events
    {"achievements", "", "taskReward", Gate::CityHall},
    {"progress", "", "rewardList", Gate::DragonGift},
    {"event_rewards", "", "turns", Gate::Activity},
    {"pass_levels", "", "free", Gate::GoldenPassModule},
    {"pass_levels", "", "paid", Gate::GoldenPassModule, "", kGoldenPassKey},
    {"pass_box", "", "rewards", Gate::GoldenPassModule, "", kGoldenPassKey},
    {"league_chests", "", "rewards", Gate::LeagueMatchModule},
    {"league_rewards", "", "rewardList", Gate::LeagueMatchModule},
    {"clan_league_rewards", "", "rewardList", Gate::LeagueMatchModule},
    // Games
    {"game_chests", "", "rewardList", Gate::GameRoom},
    {"fish", "", "fishId"},
    {"life_stages", "", "", Gate::LifeTree, "", kVitalityKey},
    {"island_goods", "costs", "rewards buildingId", Gate::IsLand},
    {"island_tasks", "obtainItem", "", Gate::IsLand},
    {"island_daily_tasks", "", "rewards", Gate::IsLand},
    {"island_chests", "", "rewards", Gate::IsLand},
    {"themes", "", "reward", Gate::IsLand},
    // The shop
    {"exchanges", "costList", "exchangeItemId", Gate::DragonGift, "level"},
    {"pick_chests", "chestId", "rewards", Gate::GoldenPassModule},
    {"packs", "", "itemList", Gate::None, "", kDiamondKey},
    {"shop_daily", "", "item", Gate::None, "level", kDiamondKey},
    {"shop_packs", "cost", "itemList", Gate::None, "level"},
};

// It is also the starting value for items that nobody can get yet, so it has to lie above every
// real level.
constexpr int kNever = 99;  // a level that nobody reaches

// Somewhere players give some things, get some, or change the ones for the others.
struct Deal {
  // The texts of deals from sheets contain ".csv" and begin with the sheet's name, those of
  // buildings are a name and a number. Some tests tell them apart by this.
  std::string where;
  int level = 1;
  std::set<int> asks, gives;
};

// Turns the sheets and the buildings into one list of deals before each test. Some tests use that
// list, where items are already resolved for level 1. Others go back to the rows with EachRow or
// EachReward and see the items as the sheet tells them, such as coins in minutes of work.
class EconomyTest : public testing::Test, protected Farm {
 protected:
  using Cells = std::map<std::string, std::string, std::less<>>;  // by the titles of their columns

  EconomyTest() : Farm(Level{1}) {
    for (const SheetOfItems& sheet : kSheets)
      EachRow(sheet.name, [&](const Cells& cells, const std::string& where) {
        // The reference holds until the next deal is added, so the row has to be filled in before
        // this function returns.
        Deal& deal = deals_.emplace_back(where, LevelOf(sheet, cells));
        if (sheet.price) deal.asks.insert(sheet.price);
        for (const auto& [title, cell] : cells) {
          if (IsAmong(sheet.asks, title)) ReadItems(cell, deal.asks);
          if (IsAmong(sheet.gives, title)) ReadItems(cell, deal.gives);
        }
      });
    for (const BuildingConfData& building : Data().buildings.buildingDetailV2.detailList)
      for (const BuildConfig& copy : building.buildConfig) {
        // Buildings come from the loaded content and not from their sheet. A building is what its
        // deal gives; the people or stars that come with it aren't listed.
        Deal& deal = deals_.emplace_back(fmt::format("{} {}", building.name, copy.cnt), LevelOf(copy));
        deal.gives.insert(building.id);
        for (const auto* costs : {&copy.costBeforeList, &copy.costAfterList})
          for (const ItemConf& cost : *costs) deal.asks.insert(cost.id);
      }
  }

  // Rows of one level each, what is given once, percents, and what gems buy.
  static constexpr std::string_view kNoPrizes =
      "start_items levels expansions npc_talks visitors shop_packs shop_daily";
  static bool IsAmong(std::string_view columns, std::string_view title) {
    // The blanks around both texts make whole words match: "item" is found in "item rewards" but
    // not in "itemList".
    return fmt::format(" {} ", columns).find(fmt::format(" {} ", title)) != std::string::npos;
  }
  // Calls the function with each row below the titles, and with how a message can name it.
  static void EachRow(std::string_view sheet,
                      const std::function<void(const Cells&, const std::string& where)>& visit) {
    // A sheet that can't be read becomes an empty text. Then there are no titles, and the check at
    // the end reports its name.
    const std::string text =
        engine::Files::Read(engine::Files::Project(fmt::format("server/content/{}.csv", sheet))).value_or("");
    std::string_view rest = text;
    CsvRow titles, row;
    while (TakeCsvRow(rest, row)) {
      // Comments are passed over before titles are looked for, so they may also stand above them.
      // The first other row is taken as the titles.
      if (row[0].starts_with('#')) continue;
      if (titles.empty()) {
        titles = row;
        continue;
      }
      Cells cells;
      // at() checks the index, so a row with more cells than there are titles isn't taken
      // silently.
      for (size_t i = 0; i < row.size(); ++i) cells[titles.at(i)] = row[i];
      visit(cells, fmt::format("{}.csv, \"{}\"", sheet, fmt::join(row, ",")));
    }
    // This leaves only the helper; the test that called it goes on.
    ASSERT_FALSE(titles.empty()) << sheet;
  }
  // Each "item*count" that the sheet gives.
  static void EachReward(const SheetOfItems& sheet,
                         const std::function<void(ItemConf reward, const std::string& where)>& visit) {
    EachRow(sheet.name, [&](const Cells& cells, const std::string& where) {
      for (const auto& [title, cell] : cells) {
        // A column that gives nothing is read as an empty text, so the loop below does nothing for
        // it.
        std::istringstream parts(IsAmong(sheet.gives, title) ? cell : "");
        for (std::string part; parts >> part;) {
          const size_t star = part.find('*');
          const int* item = Data().sheets.names.Find(part.substr(0, star));
          // Parts without a star and names that aren't known are left out. "glass*2 bricks*3"
          // leads to two calls. The item is passed on as told, not turned into coins for some
          // level.
          if (star != part.npos && item) visit({*item, std::atoi(part.c_str() + star + 1)}, where);
        }
      }
    });
  }

  static int LevelOf(const BuildConfig& copy) {
    const UnlockCondition* opens = FindRow(copy.unlockCondition, &UnlockCondition::id, kLevelKey);
    // What has no condition on the level is open from level 1.
    return opens ? opens->num : 1;
  }
  // The first level at which so many can live on the island.
  static int LevelForPeople(int people) {
    std::map<int, int> more;  // by level
    for (const BuildingConfData& building : Data().buildings.buildingDetailV2.detailList)
      for (const BuildConfig& copy : building.buildConfig)
        if (const ItemConf* reward = FindRow(copy.rewardList, &ItemConf::id, kPopulationKey))
          more[LevelOf(copy)] += reward->num;
    people -= FindRow(Data().startItems, &ItemConf::id, kPopulationKey)->num;
    // The map is sorted by level, and the search goes through it in order, so the condition may
    // take people off as it goes. For 25 people with 10 at the start, 6 more at level 2 and 10
    // more at level 4, what is missing goes from 15 to 9 to -1, and the answer is 4.
    const auto enough =
        std::ranges::find_if(more, [&](const auto& step) { return (people -= step.second) <= 0; });
    // If the start alone is enough, the answer is the first level that brings anybody. If all the
    // houses are too few, it is kNever.
    return enough == more.end() ? kNever : enough->first;
  }
  // The player's level from which on the row counts.
  static int LevelOf(const SheetOfItems& sheet, const Cells& cells) {
    // A gate without a feature of its own counts as open from level 1.
    const Feature* feature = FindRow(Data().features, &Feature::module, int(sheet.gate));
    const int opens = feature ? feature->level : 1;
    const auto cell = cells.find(sheet.level);
    if (cell == cells.end()) return opens;
    const int number = engine::ParseNumber<int>(cell->second).value_or(1);
    // A cell under "people" holds a number of inhabitants and has to be turned into a level first.
    // A cell that is no number has become 1 by now, so the gate alone decides.
    return std::max(opens, sheet.level == "people" ? LevelForPeople(number) : number);
  }
  // "glass*2 bricks*2"
  void ReadItems(const std::string& cell, std::set<int>& items) {
    std::istringstream parts(cell);
    for (std::string part; parts >> part;) {
      const std::string name = part.substr(0, part.find('*'));
      // Cells may hold ids as well as names. 0 marks a text that is no number and has to be looked
      // up.
      const int item = engine::ParseNumber<int>(name).value_or(0);
      // Several ways of telling a reward can stand for the same thing, so the deal gets the item
      // that comes out at level 1. Otherwise coins told as minutes of work would not count as
      // coins.
      items.insert(WorthAt(1, ItemConf{item ? item : Data().sheets.names.Get(name)}).id);
      // The name is kept under the id as the sheet tells it, and the first one found stays. Tests
      // that read with EachReward find their names by that same id.
      names_.emplace(item ? item : Data().sheets.names.Get(name), name);
    }
  }

  std::vector<Deal> deals_;
  std::map<int, std::string> names_;  // as the sheets call the items
};

// So that nothing is left out when a sheet is added.
TEST_F(EconomyTest, KnowsEverySheetWithItems) {
  for (const auto& file : std::filesystem::directory_iterator(engine::Files::Project("server/content"))) {
    if (file.path().extension() != ".csv") continue;
    const std::string sheet = file.path().stem();
    EachRow(sheet, [&](const Cells& cells, const std::string& where) {
      for (const auto& [title, cell] : cells) {
        const size_t star = cell.find('*');
        const int* item = star == cell.npos ? nullptr : Data().sheets.names.Find(cell.substr(0, star));
        // Items count here from the id 100 on. The two sheets named here are left out, as the
        // constructor takes buildings from the loaded content.
        if (!item || *item < 100 || sheet == "buildings" || sheet == "decorations") continue;
        EXPECT_TRUE(std::ranges::any_of(kSheets,
                                        [&](const SheetOfItems& known) {
                                          return known.name == sheet &&
                                                 (IsAmong(known.asks, title) || IsAmong(known.gives, title));
                                        }))
            << sheet << ".csv, " << title << ": " << cell;
      }
    });
  }
}

TEST_F(EconomyTest, WhatIsAskedForCanBeHadWithoutGems) {
  std::map<int, int> since;  // the level from which on a player can have it
  // An item that no deal has given yet counts as kNever, so whatever asks for it is put off too.
  const auto sinceWhen = [&](int item) { return since.contains(item) ? since[item] : kNever; };
  // Deals depend on each other in any order, so the list is gone through until a pass changes
  // nothing. If glass is made of sand at level 2 and sand comes at level 3 further down the list,
  // the first pass finds the sand and the second puts glass at level 3. Levels only ever fall, so
  // it comes to an end.
  for (bool isNew = true; std::exchange(isNew, false);) {
    for (const Deal& deal : deals_) {
      // A deal that costs gems is put at kNever, so nothing that it gives counts as had.
      int level = deal.asks.contains(kDiamondKey) ? kNever : deal.level;
      for (const int item : deal.asks) level = std::max(level, sinceWhen(item));
      for (const int item : deal.gives) {
        if (level >= sinceWhen(item)) continue;
        since[item] = level;
        isNew = true;
      }
    }
  }
  // This needs the final levels, so it can't be part of the loop above. The demands of levels 1
  // and 2 are treated as if they came at 3.
  for (const Deal& deal : deals_)
    for (const int item : deal.asks)
      EXPECT_LE(sinceWhen(item), std::max(deal.level, 3))  // the first two take some minutes
          << deal.where << " asks for " << names_[item] << " from level " << deal.level << " on";
}

// Nobody has to wonder what it is for, and one thing is learned at a time. What barn and warehouse take
// together counts as one.
TEST_F(EconomyTest, AnEarlyLevelBringsAtMostOneNewCurrencyOrToolAndItsUse) {
  constexpr int kLast = 10;
  // The first upgrade of a store that costs anything names the materials that belong together.
  const std::set<int> store = std::ranges::find_if(deals_, [](const Deal& deal) {
                                return deal.where.starts_with("warehouses") && !deal.asks.empty();
                              })->asks;
  std::set<int> known{kCoinKey, kDiamondKey, kExpKey};
  for (const LevelConfData& level : Data().levels.growConfig.levelConfig) {
    std::set<int> kinds;
    for (const ItemConf& reward : level.rewards) {
      // The insert is reached only for early levels and for what isn't goods, and it fails for
      // what is known already. So each item counts once, at the level that first brings it.
      if (level.level > kLast || TypeOfItem(reward.id) == ItemType::Product ||
          !known.insert(reward.id).second)
        continue;
      // All materials of the stores are entered as the same one, so two of them at one level still
      // make one kind.
      kinds.insert(store.contains(reward.id) ? *store.begin() : reward.id);
      EXPECT_TRUE(std::ranges::any_of(
          deals_,
          [&](const Deal& deal) { return deal.level <= level.level && deal.asks.contains(reward.id); }))
          << names_[reward.id] << " at level " << level.level;
    }
    // Above the last early level nothing is entered, so those levels pass with an empty set.
    EXPECT_LE(kinds.size(), 1u) << "at level " << level.level;
  }
}

// Whoever has only built what the lessons ask for still has to choose.
TEST_F(EconomyTest, WhatWasGivenSoFarDoesNotBuyAllThatALevelOfTheFirstEveningOpens) {
  int given = FindRow(Data().startItems, &ItemConf::id, kCoinKey)->num;
  for (const LevelConfData& level : Data().levels.growConfig.levelConfig | std::views::take(6)) {
    // The coins given add up from level to level, while what is opened starts at 0 for each. What
    // the player earns by work is left out of both.
    if (const ItemConf* coins = FindRow(level.rewards, &ItemConf::id, kCoinKey)) given += coins->num;
    int opened = 0;
    for (const BuildingConfData& building : Data().buildings.buildingDetailV2.detailList) {
      const std::vector<int>& goods = building.productIdList;
      // A building's first copy is also counted at the level that opens the first of its goods, as
      // there is little reason to buy it before.
      const bool hasNewGoods = !goods.empty() && std::ranges::count(level.unlockItems, goods.front()) > 0;
      for (const BuildConfig& copy : building.buildConfig)
        if (const ItemConf* price = FindRow(copy.costBeforeList, &ItemConf::id, kCoinKey);
            price && (LevelOf(copy) == level.level || (copy.cnt == 1 && hasNewGoods)))
          opened += price->num;
    }
    // The first three levels are still added up, but they aren't checked.
    if (level.level >= 4) EXPECT_LT(given, opened) << "at level " << level.level;
  }
}

// People mustn't hold land back while nothing else is left to save for.
TEST_F(EconomyTest, LandForManyEveningsIsOpenAtEachLevel) {
  // At 100 coins a minute this asks for land worth 160000 coins.
  constexpr int kMinutes = 40 * 40;
  for (int level = 10; level <= kLastLevel; ++level) {
    int64_t coins = 0;
    // The sum holds all plots that the people of that level allow, including those that opened at
    // earlier levels.
    for (const UnlockedPlotCostData& plot : Data().layout.mapConfig.unlockConfigs)
      if (LevelForPeople(plot.peopleCost) <= level)
        coins += FindRow(plot.costList, &ItemConf::id, kCoinKey)->num;
    EXPECT_GE(coins, kMinutes * EarnedAMinute(level)) << "at level " << level;
  }
}

TEST_F(EconomyTest, EnoughPeopleCanLiveThereForWhateverALevelOpens) {
  for (const BuildingConfData& building : Data().buildings.buildingDetailV2.detailList)
    for (const BuildConfig& copy : building.buildConfig)
      if (const UnlockCondition* needs = FindRow(copy.unlockCondition, &UnlockCondition::id, kPopulationKey))
        EXPECT_LE(LevelForPeople(needs->num), LevelOf(copy)) << building.name << " for " << needs->num;
}

// Cows stand on the island from the start.
TEST_F(EconomyTest, TheCowFeedThatIsGivenLastsUntilMoreCanBeMade) {
  const ItemConfData& milk = *Data().items.GetOrDefault(kMilk);
  const int feed = milk.costList.front().id,
            opens = LevelOf(Data().buildings.GetOrDefault(kFeedMill)->buildConfig[0]);
  int given = FindRow(Data().startItems, &ItemConf::id, feed)->num, needed = 0;
  for (const LevelConfData& level : Data().levels.growConfig.levelConfig) {
    // exp is a total from the start of the game, so this is everything a player has to collect
    // before the mill opens.
    if (level.level == opens) needed = level.exp;
    const ItemConf* reward = FindRow(level.rewards, &ItemConf::id, feed);
    // Feed that comes with the mill's own level is too late to help on the way there.
    if (level.level < opens && reward) given += reward->num;
  }
  // If no level matched the mill's, the comparison below would be with 0 and would pass for
  // nothing.
  ASSERT_GT(needed, 0);
  // One portion is counted for one yield of milk, and no other work is counted. With 5 stars for
  // milk, 12 portions carry a player to 60.
  EXPECT_GE(given * FindRow(milk.collectRewards, &ItemConf::id, kExpKey)->num, needed);
}

TEST_F(EconomyTest, WhoGetsNewAnimalsHasBeenGivenTheirFirstFeed) {
  // The places that are there at once set how many animals want feed, one portion for each.
  const int animals = Data().slots.slotCost.front().initSlotCount;
  for (const int feed : Data().buildings.GetOrDefault(kFeedMill)->productIdList) {
    const ItemConf* start = FindRow(Data().startItems, &ItemConf::id, feed);
    int given = start ? start->num : 0;
    for (const LevelConfData& level : Data().levels.growConfig.levelConfig) {
      const ItemConf* reward = FindRow(level.rewards, &ItemConf::id, feed);
      if (reward) given += reward->num;
      // The break comes after the reward has been added, because the level that opens the feed
      // hands out its rewards as well.
      if (std::ranges::count(level.unlockItems, feed) > 0) break;
    }
    EXPECT_GE(given, animals) << Data().items.GetOrDefault(feed)->name;
  }
}

// Sheets with prizes at rising scores, each with the columns that name the ladder and the score.
constexpr struct {
  // An empty ladder means that the whole sheet is one ladder. Otherwise rows with the same cell in
  // that column belong together.
  std::string_view sheet, ladder, score;
} kLadders[] = {{"event_rewards", "", "minutes"},
                {"pass_levels", "", "points"},
                {"progress", "track", "prog"},
                {"island_chests", "track", "prog"},
                {"league_chests", "track", "prog"},
                {"task_chests", "", "needPoints"},
                {"game_chests", "gamePlayId", "needPoints"},
                {"wheel_chests", "wheel", "spins"}};

// For who wins half of the stars for few moves.
TEST_F(EconomyTest, AChestOfAnimalParkingTakesFiveOrSixLevels) {
  const PuzzleTables tables = PuzzleTables::Load(engine::Files::Project("server/content/puzzle"));
  // The board and the stars run on from chest to chest, as needPoints is a total. So the levels
  // counted for a chest are those since the one before.
  auto board = tables.ChessboardConfig.DataList().begin();
  double stars = 0;
  for (const auto& chest : Data().gamePlay.playChestConfigList) {
    if (chest.gamePlayId != int(GameModuleId::HuaRongDao)) continue;
    int levels = 0;
    for (; stars < chest.needPoints; ++levels, ++board) {
      // This has to be checked before the board is read: more chests than the levels can fill
      // would run past the end of the list.
      ASSERT_NE(board, tables.ChessboardConfig.DataList().end());
      // The mean of a level's plain and highest points. With 4 and 8, half of the players' wins at
      // their best make 6.
      stars += (board->points + board->MostPoints()) / 2.;
    }
    EXPECT_TRUE(levels == 5 || levels == 6) << chest.chestId << ": " << levels;
  }
  EXPECT_GT(stars, 0);
}

// Whoever opens one compares it with the last.
TEST_F(EconomyTest, EachChestOfASmallGameHoldsMoreCoinsOrGemsThanTheOneBeforeAndFewerOfNeither) {
  const auto& chests = Data().gamePlay.playChestConfigList;
  const auto holds = [](const auto& chest, int item) {
    const ItemConf* reward = FindRow(chest.rewardList, &ItemConf::id, item);
    return reward ? reward->num : 0;
  };
  int compared = 0;
  for (size_t i = 1; i < chests.size(); ++i) {
    const auto &before = chests[i - 1], &now = chests[i];
    // Only neighbours are compared, so the chests of one game have to stand together in the sheet,
    // in rising order.
    if (now.gamePlayId != before.gamePlayId) continue;
    int more = 0;
    // Neither of the two may shrink, and their sum has to grow. From 3 and 5, a chest with 3 and 6
    // passes, but one with 4 and 4 doesn't, though its sum is the same.
    for (const int item : {kWorkKey, kDiamondKey}) {
      EXPECT_GE(holds(now, item), holds(before, item)) << now.chestId;
      more += holds(now, item) - holds(before, item);
    }
    EXPECT_GT(more, 0) << now.chestId;
    ++compared;
  }
  EXPECT_GT(compared, 20);
}

// What somebody saves for must not come by the way, and what they have won must be nothing that others buy.
TEST_F(EconomyTest, NoRewardIsSomethingThatTheStoreSellsForMoreThanAFewMinutesOfWork) {
  constexpr int kMinutes = 10;  // a gem is worth one
  int decorations = 0;
  for (const Deal& deal : deals_) {
    // The deal of a building in the store gives that building, so without this condition
    // everything the store sells would count as a reward.
    const bool isASheets = deal.where.find(".csv") != std::string::npos;
    // What stands at home from the start, and on the expedition, is no reward.
    if (!isASheets || deal.where.starts_with("start_units") || deal.where.starts_with("island_goods"))
      continue;
    for (const int item : deal.gives) {
      const BuildingConfData* building = Data().buildings.GetOrDefault(item);
      if (!building) continue;
      // Counted before those that the store doesn't sell are passed over, so the number at the end
      // tells whether prizes with buildings were found at all.
      ++decorations;
      if (building->endTime) continue;  // the store doesn't sell it
      const BuildConfig& copy = building->buildConfig.front();
      double minutes = 0;
      // Gems are minutes already. Any other cost is taken as coins and divided by what the player
      // earns at the level that opens the building.
      for (const ItemConf& cost : copy.costBeforeList)
        minutes += cost.id == kDiamondKey ? cost.num : double(cost.num) / EarnedAMinute(LevelOf(copy));
      EXPECT_LE(minutes, kMinutes) << deal.where << " gives " << building->name;
    }
  }
  EXPECT_GT(decorations, 20);
}

// Another recipe, or one more of what stands there already, is no news.
TEST_F(EconomyTest, ThreeLevelsBringACropABuildingOrAGreatDecorationThatIsNewUntilTheLast) {
  constexpr int kFirst = 9, kLevels = 3, kMinutes = 40;
  std::set<int> newsAt;
  for (const BuildingConfData& building : Data().buildings.buildingDetailV2.detailList) {
    if (building.buildConfig.empty()) continue;
    const BuildConfig& first = building.buildConfig.front();
    const ItemConf* coins = FindRow(first.costBeforeList, &ItemConf::id, kCoinKey);
    const int level = LevelOf(first);
    // Any first building that is no decoration is news. A decoration is so only if it costs at
    // least 40 minutes of work.
    if (building.buildingType != BuildingType::Garnish ||
        (coins && coins->num >= kMinutes * EarnedAMinute(level)))
      newsAt.insert(level);
  }
  const std::vector<int>& crops = Data().buildings.GetOrDefault(game::kPlowland)->productIdList;
  for (const LevelConfData& level : Data().levels.growConfig.levelConfig)
    for (const int item : level.unlockItems)
      if (std::ranges::count(crops, item) > 0) newsAt.insert(level.level);
  for (int level = kFirst; level < kLastLevel; ++level) {
    // upper_bound looks strictly after the level, so its own news doesn't help. After level 9
    // something new has to come by 12, and if it comes at 12, the next by 15.
    const auto next = newsAt.upper_bound(level);
    EXPECT_TRUE(next != newsAt.end() && *next <= level + kLevels) << "after level " << level;
  }
}

// Else players buy them all at once, and what each of them earns decides nothing.
TEST_F(EconomyTest, HalfAnHoursWorkBuysOneNewWorkshopOrPenButNotTwo) {
  constexpr int kFirst = 10, kMinutes = 30;
  int seen = 0;
  for (const BuildingConfData& building : Data().buildings.buildingDetailV2.detailList) {
    if (building.buildConfig.empty() || building.productIdList.empty()) continue;
    const BuildConfig& first = building.buildConfig.front();
    const ItemConf* coins = FindRow(first.costBeforeList, &ItemConf::id, kCoinKey);
    // Early workshops may be cheap, and those without a price in coins can't be compared.
    if (LevelOf(first) < kFirst || !coins) continue;
    // Twice the price has to be more than half an hour brings, so a single one costs more than 15
    // minutes of work.
    EXPECT_GT(coins->num * 2, kMinutes * EarnedAMinute(LevelOf(first))) << building.name;
    ++seen;
  }
  EXPECT_GT(seen, 10);
}

TEST_F(EconomyTest, EachLateLevelOpensSomethingInTheStoreThatTakesAnEveningOrMoreToSaveFor) {
  constexpr int kFirst = 25, kMinutes = 30;
  std::map<int, double> most;  // minutes of work that something costs, by the level that opens it
  for (const BuildingConfData& building : Data().buildings.buildingDetailV2.detailList)
    for (const BuildConfig& copy : building.buildConfig)
      if (const ItemConf* coins = FindRow(copy.costBeforeList, &ItemConf::id, kCoinKey)) {
        const int level = LevelOf(copy);
        // Decorations count as well, and the dearest offer of the level stays. A level that sells
        // nothing for coins is read as 0 in the loop below and fails.
        most[level] = std::max(most[level], double(coins->num) / EarnedAMinute(std::max(level, 1)));
      }
  for (int level = kFirst; level <= kLastLevel; ++level) EXPECT_GE(most[level], kMinutes) << level;
}

// Else one kind, put up again and again, would bring all of the fairy's gifts.
TEST_F(EconomyTest, BeautyCostsAboutTheSameWhateverThePlayerPutsUp) {
  constexpr double kMost = 3;            // times the cheapest
  // The price is the key, so the map sorts itself from cheapest to dearest. Decorations with equal
  // prices share one entry, and the last name stays.
  std::map<double, std::string> prices;  // coins for one point; a gem is worth a minute of work
  for (const auto& [unit, about] : Data().buildings.buildingDetailV2.decorationExtInfo) {
    const BuildingConfData& building = *Data().buildings.GetOrDefault(unit);
    const BuildConfig& copy = building.buildConfig.front();
    if (building.endTime) continue;  // the store doesn't sell it
    double coins = 0;
    for (const ItemConf& cost : copy.costBeforeList)
      coins += cost.num * (cost.id == kDiamondKey ? EarnedAMinute(LevelOf(copy)) : 1);
    // A decoration of 600 coins that brings 20 points costs 30 a point. Gems have been turned into
    // coins at the level at which it opens.
    prices[coins / about.scores] = building.name;
  }
  // The first and the last entry are read next, so the map mustn't be empty.
  ASSERT_GT(prices.size(), 20u);
  const auto& [least, cheapest] = *prices.begin();
  const auto& [most, dearest] = *prices.rbegin();
  EXPECT_LE(most, kMost * least) << cheapest << " and " << dearest;
}

// The workshop makes them of materials, again in each event.
TEST_F(EconomyTest, NobodyLivesOnSellingDecorations) {
  constexpr int kMinutes = 2 * 60;
  std::map<std::string, int> coins;  // by event
  EachRow("factory_events", [&](const Cells& cells, const std::string&) {
    const BuildingConfData& made =
        *Data().buildings.GetOrDefault(Data().sheets.names.Get(cells.at("itemId")));
    const ItemConf* price = FindRow(made.buildConfig.front().costBeforeList, &ItemConf::id, kCoinKey);
    // The pay is rounded down for one piece before it is multiplied by how many may be made. At 30
    // percent, 250 coins become 75, and a limit of 4 makes 300. What has no price in coins adds
    // nothing.
    if (price)
      coins[cells.at("event")] +=
          price->num * GameSettings().decorationdiscount() / 100 * std::stoi(cells.at("limit"));
  });
  EXPECT_EQ(coins.size(), 4u);
  // Measured against the last level, where two hours bring the most coins.
  for (const auto& [event, sum] : coins) EXPECT_LT(sum, kMinutes * EarnedAMinute(kLastLevel)) << event;
}

TEST_F(EconomyTest, NoPrizeIsMuchFurtherFromTheOneBeforeThanThatWas) {
  constexpr int kMost = 4;  // times
  for (const auto& [sheet, ladder, score] : kLadders) {
    std::map<std::string, std::pair<int, int>> last;  // score and step, by ladder
    EachRow(sheet, [&](const Cells& cells, const std::string& where) {
      // Each ladder keeps its own score and step, so rows of several tracks may be mixed in the
      // sheet. A new one starts with 0 for both.
      auto& [lastScore, lastStep] = last[ladder.empty() ? "" : cells.find(ladder)->second];
      const int now = std::stoi(cells.find(score)->second), step = now - lastScore;
      // A prize at score 0 is no step, so it returns before it can change what the next row is
      // compared with.
      if (now == 0) return;
      EXPECT_GT(step, 0) << where;
      // The first step has nothing to be compared with. Scores of 10, 30 and 110 make steps of 10,
      // 20 and 80, which just passes.
      if (lastStep > 0) EXPECT_LE(step, kMost * lastStep) << where;
      lastScore = now, lastStep = step;
    });
  }
}

TEST_F(EconomyTest, ALaterChestOfALeagueHoldsMoreCoins) {
  std::map<std::string, int> last;  // by track
  EachRow("league_chests", [&](const Cells& cells, const std::string& where) {
    const std::string& prizes = cells.at("rewards");
    // The number is read straight after "work*", so the coins have to stand first in the cell;
    // chests that begin with something else aren't compared.
    if (!prizes.starts_with("work*")) return;
    int& before = last[cells.at("track")];
    const int minutes = std::stoi(prizes.substr(5));
    EXPECT_GT(minutes, std::exchange(before, minutes)) << where;
  });
  // Both tracks must have had chests with coins, or the comparison would have checked nothing for
  // one of them.
  EXPECT_EQ(last.size(), 2u);
}

TEST_F(EconomyTest, EachChestOfTheDayHoldsMoreCoinsThanTheOneBefore) {
  std::map<std::string_view, int> last;
  for (const std::string_view sheet : {"task_chests", "progress"})
    EachRow(sheet, [&, sheet](const Cells& cells, const std::string& where) {
      if (sheet == "progress" && cells.at("track") != "planes") return;  // the others aren't for work
      const std::string& prizes = cells.at("rewardList");
      const size_t coins = prizes.find("work*");
      // A chest without coins counts as 0. That can't be more than the one before, so it fails.
      const int minutes = coins == prizes.npos ? 0 : std::stoi(prizes.substr(coins + 5));
      EXPECT_GT(minutes, std::exchange(last[sheet], minutes)) << where;
    });
  EXPECT_EQ(last.size(), 2u);
}

TEST_F(EconomyTest, AnHourADayReachesTheLastPrizeOfThePass) {
  int daily = 0, last = 0;  // points
  // Only tasks that come back daily are counted, so a player who does others as well gets there
  // sooner.
  for (const PassTask& task : Rows<PassTask>())
    if (task.IsDaily()) daily += task.points;
  // Each row overwrites the one before, so the sheet's last row counts.
  // NoPrizeIsMuchFurtherFromTheOneBeforeThanThatWas makes sure that it has the highest score.
  EachRow("pass_levels",
          [&](const Cells& cells, const std::string&) { last = std::stoi(cells.at("points")); });
  constexpr int kTurns = 3;  // each daily task comes on every third day
  // If all daily tasks together bring 90 points, a day brings 30, and a season of 20 days 600.
  EXPECT_LE(last, daily / kTurns * int(kSeasons.length / kDay));
}

TEST_F(EconomyTest, ABuildingThatIsSavedForIsAGoodPieceOfItsLevelsWay) {
  constexpr int kSavedFor = 30;  // minutes
  const std::vector<LevelConfData>& levels = Data().levels.growConfig.levelConfig;
  int asked = 0;
  for (const BuildingConfData& building : Data().buildings.buildingDetailV2.detailList)
    for (const BuildConfig& copy : building.buildConfig) {
      if (building.buildingType == BuildingType::Garnish) continue;
      const int level = LevelOf(copy);
      const ItemConf* coins = FindRow(copy.costBeforeList, &ItemConf::id, kCoinKey);
      // The last level has no way to a next one to compare with, so it has to be left out before
      // that way is read below.
      if (!coins || level >= kLastLevel || coins->num < kSavedFor * EarnedAMinute(level)) continue;
      const ItemConf* stars = FindRow(copy.rewardList, &ItemConf::id, kExpKey);
      ASSERT_TRUE(stars) << building.name;
      // Levels count from 1 and rows from 0, so the index level is already the next level's row.
      const int way = levels[size_t(level)].exp - levels[size_t(level) - 1].exp;
      // Both bounds are strict. On a way of 1000, a building may bring from 31 to 149 stars.
      EXPECT_GT(stars->num, way * 3 / 100) << building.name << " at level " << level;
      EXPECT_LT(stars->num, way * 15 / 100) << building.name << " at level " << level;
      ++asked;
    }
  EXPECT_GT(asked, 20);
}

// What the farm brings must stay worth the work: chests, letters and presents bring other things.
TEST_F(EconomyTest, NoPrizeHoldsMoreCoinsThanAFewMinutesOfWorkBring) {
  constexpr int kMinutes = 5;
  for (const SheetOfItems& sheet : kSheets) {
    if (IsAmong(kNoPrizes, sheet.name)) continue;
    EachReward(sheet, [&](ItemConf reward, const std::string& where) {
      // Such a reward is told in minutes and not in coins, so its number can be compared without a
      // level.
      if (reward.id == kWorkKey) EXPECT_LE(reward.num, kMinutes) << where;
    });
  }
}

// Players find gems every day. If those bought the coins of as many minutes' work, nobody would have to work.
TEST_F(EconomyTest, GemsBuyCoinsAsTheyAreGivenAndNotAsTheyAreEarned) {
  constexpr double kDiscount = 1.4;  // for many
  int offers = 0;
  for (const int level : {5, 12, 30})
    for (const ExchangeConfData& row : Data().payment.exchangeConfig.exchangeInfo)
      if (const ItemConf goods = row.GoodsAt(level); goods.id == kCoinKey) {
        // For 10 gems, at 20 coins a minute by GivenAMinute, an offer may hold up to 280 coins.
        EXPECT_LE(goods.num, row.CostItem()->num * GivenAMinute(level) * kDiscount) << "at level " << level;
        ++offers;
      }
  EXPECT_GT(offers, 0);
  // EachReward hands over the id that the sheet tells, so this sees kWageKey itself and not the
  // coins.
  for (const std::string_view sheet : {"shop_packs", "shop_daily"})
    EachReward(*std::ranges::find(kSheets, sheet, &SheetOfItems::name),
               [](ItemConf reward, const std::string& where) { EXPECT_NE(reward.id, kWageKey) << where; });
}

// Players who get rich by presents buy all that a level opens, and never have to choose.
TEST_F(EconomyTest, WhatAnEveningGivesBringsNoMoreCoinsThanItsWork) {
  constexpr int kMinutes = 30;
  constexpr struct {
    std::string_view sheet;
    int rows;  // that an evening brings, of the usual kind. 0: all
  } kEvening[] = {
      {"daily_tasks", 7}, {"task_chests", 0}, {"gifts", 10}, {"progress", 0}, {"event_rewards", 5}};
  double given = 0;
  for (const auto& [name, rows] : kEvening) {
    double sum = 0, all = 0;
    EachRow(name, [&](const Cells&, const std::string&) { ++all; });
    EachReward(*std::ranges::find(kSheets, name, &SheetOfItems::name),
               [&](ItemConf reward, const std::string&) { sum += reward.id == kWorkKey ? reward.num : 0; });
    // For part of a sheet, the mean over all its rows is taken, including those without coins. If
    // 30 rows hold 60 minutes together, 7 of them count as 14.
    given += rows ? sum * rows / all : sum;
  }
  // This bound keeps the gifts from becoming too small, the loop below keeps them from becoming
  // too large. A change to the sheets has to stay between the two.
  EXPECT_GT(given, kMinutes) << "else they may be worth more";
  for (const int level : {12, 20, 30, kLastLevel})
    EXPECT_LE(given * GivenAMinute(level), kMinutes * EarnedAMinute(level)) << "at level " << level;
}

// Land, houses and orders ask for more and more of them.
TEST_F(EconomyTest, GoodsThatAreWonGrowWithThePlayer) {
  constexpr std::string_view kNotWon = "products exchanges traders island_goods";  // goods of their own
  int seen = 0;
  for (const SheetOfItems& sheet : kSheets) {
    if (IsAmong(kNoPrizes, sheet.name)) continue;
    EachReward(sheet, [&](ItemConf reward, const std::string& where) {
      EXPECT_TRUE(reward.id != kCoinKey && reward.id != kExpKey) << "not told in minutes: " << where;
      const bool grows = reward.id > kGrowing;
      // A name with a plus stands for the growing form of the same item. Where there is one, a
      // prize has to use it, unless the sheet is one of those named above.
      EXPECT_TRUE(grows || IsAmong(kNotWon, sheet.name) || !Data().sheets.names.Find(names_[reward.id] + "+"))
          << where;
      // A bool adds 1 or 0, so this counts the rewards that grow.
      seen += grows;
    });
  }
  EXPECT_GT(seen, 60);
}

// RECKON=1 prints how many minutes of the player's work the coins and stars of each sheet are worth. Gems,
// goods and cards keep their worth by themselves.
using ReckoningOfRewards = EconomyTest;
// The fixture is the same class under a second name, so this test can be picked by a filter on
// "Reckoning" like those on deeds.
TEST_F(ReckoningOfRewards, NoSheetFallsBehindWhatThePlayerEarns) {
  constexpr int kLevels[] = {5, 12, 20, 30, kLastLevel};
  std::map<std::string_view, std::map<int, double>> minutes;  // by level
  for (const SheetOfItems& sheet : kSheets) {
    if (IsAmong(kNoPrizes, sheet.name)) continue;
    EachReward(sheet, [&](ItemConf told, const std::string&) {
      for (const int level : kLevels) {
        // The sheet's reward is resolved for each level before it is measured, so one that stays
        // the same in coins loses minutes as the player earns more.
        const ItemConf reward = WorthAt(level, told);
        if (reward.id == kCoinKey || reward.id == kExpKey)
          minutes[sheet.name][level] += double(reward.num) / EarnedAMinute(level);
      }
    });
  }
  for (const int level : kLevels) {
    // The last row whose level has been reached counts, so the rows have to be in rising order.
    // The first serves if none fits.
    const OrderRules* rules = &Rows<OrderRules>().front();
    for (const OrderRules& row : Rows<OrderRules>())
      if (row.level <= level) rules = &row;
    // The pay is a percentage; the point in 100. keeps the division from dropping the fraction.
    const double aPiece = rules->worth * rules->pay / 100. / EarnedAMinute(level);
    minutes["an order"][level] = rules->WorthOfAll() * rules->pay / 100. / EarnedAMinute(level);
    minutes["a ship"][level] = rules->crates * aPiece;
    minutes["gold for a day's mushrooms"][level] = CoinsForGold(level, 300) / double(EarnedAMinute(level));
  }
  for (auto& [source, worth] : minutes) {
    if (std::getenv("RECKON"))
      fmt::print("{:27}{:8.1f}{:8.1f}{:8.1f}{:8.1f}{:8.1f}\n", source, worth[5], worth[12], worth[20],
                 worth[30], worth[kLastLevel]);
    // Level 5 is the measure here, and half of its worth is as low as a later level may fall.
    for (const int level : kLevels) EXPECT_GE(worth[level], worth[5] / 2) << source << " at level " << level;
  }
  EXPECT_GT(minutes.size(), 15u);
}

TEST_F(EconomyTest, WhatIsGivenHasANameAPictureAndAUse) {
  // If the game doesn't get as far as the home, the test ends here, before it asks for any picture
  // or name.
  ASSERT_TRUE(test.PlayToHome());
  std::set<int> asked;
  // What is asked for is gathered from all deals first, as the use of a currency may lie in a deal
  // further down the list.
  for (const Deal& deal : deals_) asked.insert(deal.asks.begin(), deal.asks.end());
  const Content& content = Data();
  const auto isOfUse = [&](int item) {
    switch (TypeOfItem(item)) {
      case ItemType::Currency:
      case ItemType::IsLand:
        // Things like these are of use only if some deal takes them.
        return asked.contains(item);
      case ItemType::Product: {  // orders want all that is sold
        const ItemConfData* goods = content.items.GetOrDefault(item);
        return goods && !goods->sellList.empty();
      }
      case ItemType::Build:
        return content.buildings.GetOrDefault(item) != nullptr;
      case ItemType::TreasureChest:
        return FindRow(content.items.chestConfig.chestList, &ChestItem::chestId, item) != nullptr;
      case ItemType::OptionalChestType:
        return FindRow(content.items.chestConfig.optionalChest, &OptionalChest::chestId, item) != nullptr;
      case ItemType::Buff:
        return FindRow(content.items.buffShowConfig, &BuffConfData::id, item) != nullptr;
      case ItemType::BpBuffType:
        return FindRow(content.items.buffConfig.buffList, &BuffList::buffId, item) != nullptr;
      case ItemType::Npc:
        // The id of a worker is one more than that of the item that brings them: item 7 would be
        // worker 8.
        return FindRow(content.npcs.npcInfo.npcDetail, &NpcDetail::id, item + 1) != nullptr;
      default:  // people, levels, scores and power
        return true;
    }
  };
  std::set<int> seen;
  std::map<std::string, int> pictured;
  for (const Deal& deal : deals_)
    for (const int item : deal.gives) {
      // An item is looked at once, with the first deal that gives it, so that is the one a message
      // names.
      if (!seen.insert(item).second || TypeOfItem(item) == ItemType::Level) continue;
      // emplace keeps the entry that is there already. If an earlier item has the same picture,
      // its id comes back instead of this one's, and the check below fails with both names.
      const auto other = pictured.emplace(ModelOfIcon(ItemArt::GetItemSprite(item)), item).first->second;
      EXPECT_EQ(other, item) << names_[item] << " looks like " << names_[other];
      const bool isCounted = TypeOfItem(item) == ItemType::Population;  // beside an icon of its own
      EXPECT_TRUE(isOfUse(item)) << deal.where << " gives " << names_[item];
      EXPECT_TRUE(ItemArt::IsExistSprite(item)) << deal.where << " gives " << names_[item];
      EXPECT_TRUE(isCounted || !ItemInfo::GetNameByUnitId(item).Str().empty())
          << deal.where << " gives " << names_[item];
    }
  EXPECT_GT(seen.size(), 150u);
  // No deal lists the single cards, so their names are checked here apart from the loop.
  for (const CardConfig& card : content.items.cardInfo) {  // what treasure chests hold
    EXPECT_TRUE(LanguageHelper::TextIsExist(ItemInfo::GetItemNameById(card.id))) << card.id;
    EXPECT_FALSE(ItemInfo::GetNameByUnitId(card.id).Str().empty()) << card.id;
  }
}

}  // namespace
}  // namespace server
