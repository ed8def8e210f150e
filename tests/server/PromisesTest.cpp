// What the sheets promise, checked against the rules that play them: a hint points at what its rule looks
// for, a task leads to what counts for it, and every goal can be reached.
#include <set>

#include "engine/core/EnumNames.h"
#include "game/config/records/ConfigEnums.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/ItemIds.h"
#include "game/rules/TaskType.h"
#include "game/rules/UnlockModuleType.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/Gates.h"
#include "server/features/Leagues.h"
#include "server/features/OrderMaker.h"
#include "server/features/SeasonPass.h"
#include "server/features/Tasks.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

using game::TaskType;

// The copies of a building that the player can still build.
int LeftToBuild(int unit) {
  // A unit without a row gives 0, so a sheet that names an unknown building fails the tests that
  // ask for more.
  const game::BuildingConfData* building = Data().buildings.GetOrDefault(unit);
  const auto standing = std::ranges::count(Data().startUnits, unit, &StartUnit::unit);
  // The sheet has one entry per copy allowed. With 5 entries and 2 copies standing at the start, 3
  // are left.
  return building ? int(std::ssize(building->buildConfig) - standing) : 0;
}

// A row of the sheet medal_goals: ties a medal to the deed that counts for it. FIELDS lists the
// members that are read.
struct MedalRow {
  int medal = 0;
  Deed counts;
  FIELDS(medal, counts)
};

// The fixture is made anew for each test, so what one test does to its server isn't there for the
// next.
class PromisesTest : public testing::Test, protected TestServer {};

TEST_F(PromisesTest, AHintPointsAtWhatItsRuleLooksFor) {
  // What opens at a level stays open, so the rows of lower levels count too. Buildings and items
  // are searched alike, since a hint's id may be either.
  const auto isOpenAt = [](int level, int id) {
    return std::ranges::any_of(Data().levels.growConfig.levelConfig, [&](const game::LevelConfData& row) {
      return row.level <= level &&
             std::ranges::count(row.unlockBuilds, id) + std::ranges::count(row.unlockItems, id) > 0;
    });
  };
  // Whatever a field can produce is a crop; there is no separate list to keep in step.
  const std::vector<int>& crops = Data().buildings.GetOrDefault(game::kPlowland)->productIdList;
  for (const game::SoftGuideData& hint : Data().levels.softGuideConfig) {
    SCOPED_TRACE(testing::Message() << "level " << hint.level << ", " << hint.key << ", " << hint.itemId);
    EXPECT_TRUE(isOpenAt(hint.level, hint.itemId));
    const bool isCrop = std::ranges::count(crops, hint.itemId) > 0;
    const game::BuildingConfData* building = Data().buildings.GetOrDefault(hint.itemId);
    switch (hint.confType) {
      case game::SoftGuideType::Build:
        EXPECT_GT(LeftToBuild(hint.itemId), 0);
        break;
      case game::SoftGuideType::Plant:
        EXPECT_TRUE(isCrop);
        break;
      case game::SoftGuideType::Collect:
        EXPECT_TRUE(isCrop || hint.itemId == game::kPlowland) << "it looks at the fields alone";
        break;
      case game::SoftGuideType::Product:
        EXPECT_TRUE(building && !building->productIdList.empty());
        break;
      default:
        // A hint of a new type fails here until it is given a case of its own.
        ADD_FAILURE() << "no rule looks for it";
    }
  }
}

TEST_F(PromisesTest, ATaskLeadsToWhatCountsForIt) {
  // The deeds to which "Go" leads, for the types of tasks that a sheet could mix up.
  const std::map<TaskType, std::set<Verb>> leadTo{
      {TaskType::Plant, {Verb::Sowed}},
      {TaskType::Produce, {Verb::Made}},
      {TaskType::ProduceCount, {Verb::Collected}},
      {TaskType::FeedCount, {Verb::Collected}},
      {TaskType::HarvestCrops, {Verb::Harvested}},
      {TaskType::ProduceAndHarvestCrop, {Verb::Harvested}},
      {TaskType::ProduceAndHarvestProduct, {Verb::Collected}},
      {TaskType::ProduceAndCollectCount, {}},  // to a ripe field, and else to a workshop
  };
  // A type that isn't in the map passes unchecked. One with an empty set accepts no verb, so any
  // task of that type fails, whatever its goal.
  const auto check = [&](int type, const Deed& goal) {
    const auto verbs = leadTo.find(TaskType(type));
    if (verbs != leadTo.end())
      EXPECT_TRUE(verbs->second.contains(goal.verb))
          << engine::EnumName(TaskType(type)) << ", " << kVerbNames[size_t(goal.verb)];
  };
  // Both sheets have the same pair of type and goal and can mix them up in the same way.
  for (const DailyTask& task : Rows<DailyTask>()) check(task.type, task.goal);
  for (const PassTask& task : Rows<PassTask>()) check(task.type, task.goal);
}

TEST_F(PromisesTest, ThereIsSoMuchToBuildAsAchievementsAndMedalsAskFor) {
  int checked = 0;
  for (const MedalRow& goal : Data().sheets.Read<MedalRow>("medal_goals")) {
    // Goals that count other deeds have no limit in the number of copies.
    if (goal.counts.verb != Verb::Built) continue;
    ++checked;
    for (const auto& stage : Data().achievements.achvTaskShowConfig)
      if (stage.medalId == goal.medal) EXPECT_LE(stage.configNum, LeftToBuild(goal.counts.what));
    // Only the last stage is compared, which covers the earlier ones as long as the stages rise.
    for (const auto& medal : Data().achievements.medalShowConfig)
      if (medal.medalId == goal.medal) EXPECT_LE(medal.pointStage.back(), LeftToBuild(goal.counts.what));
  }
  // Guards against a sheet without any goals for building, with which the loop would pass
  // unnoticed.
  EXPECT_GT(checked, 0);
}

TEST_F(PromisesTest, ACropOpensWhenSomethingCanSoonBeMadeOfIt) {
  constexpr int kLevels = 2;
  // Gives the level of the first row that lists the item. An item that no row lists counts as open
  // from level 1.
  const auto levelOf = [](int item) {
    for (const game::LevelConfData& row : Data().levels.growConfig.levelConfig)
      if (std::ranges::count(row.unlockItems, item) > 0) return row.level;
    return 1;
  };
  const std::vector<game::ItemConfData>& all = Data().items.productConfig.detailList;
  for (const int crop : Data().buildings.GetOrDefault(game::kPlowland)->productIdList) {
    // Stays at the maximum when no recipe uses the crop, so such a crop fails the comparison
    // below.
    int first = std::numeric_limits<int>::max();
    // A crop that is its own ingredient isn't something made of it, so it is passed over.
    for (const game::ItemConfData& item : all)
      if (item.id != crop && game::FindRow(item.costList, &ItemConf::id, crop))
        first = std::min(first, levelOf(item.id));
    // A crop that opens at level 5 needs a recipe by level 7; if the first one came at 8, this
    // would fail.
    EXPECT_LE(first, levelOf(crop) + kLevels) << Data().items.GetOrDefault(crop)->name;
  }
}

TEST_F(PromisesTest, EachOfTheFirstLevelsBringsOneNewThingOrTwo) {
  using enum game::UnlockModuleType;
  constexpr int kLast = 13;
  // These open along with something else and would make one new thing look like several.
  const std::set<Gate> parts{NpcMsgController, BobTradingPost, WorldChat, WorldChatSend};  // of another thing
  std::map<int, std::vector<std::string>> news;
  for (const Feature& feature : Data().features)
    if (!parts.contains(Gate(feature.module))) news[feature.level].push_back(feature.name);
  // Three things that the player notices but that have no name of their own in the list of
  // features; they are filed under the level of the gate they depend on.
  news[UnlockLevel(FriendAndChat)].push_back("shop");
  news[UnlockLevel(NpcCultivate)].push_back("raccoons");
  news[UnlockLevel(Harbor)].push_back("tasks of the day");
  for (int level = 2; level <= kLast; ++level) {
    // The brackets add an empty list for a level that brings nothing, which then fails for its
    // size of 0.
    const std::vector<std::string>& brought = news[level];
    EXPECT_TRUE(brought.size() == 1 || brought.size() == 2)
        << level << ": " << fmt::format("{}", fmt::join(brought, ", "));
  }
}

TEST_F(PromisesTest, OrdersPayMoreThanAnyStall) {
  const game::UnlockModuleType stall = game::UnlockModuleType::GlobalTradingPost;
  const int since = game::FindRow(Data().features, &Feature::module, int(stall))->level;
  // Orders from before the stall opens are left alone, as there is no other price to compare with
  // yet. From then on even the top of the stall's price range must stay below the pay.
  for (const OrderRules& row : Rows<OrderRules>())
    if (row.level >= since) EXPECT_GT(row.pay, std::ranges::max(GameSettings().tradeslotpricerange()));
}

TEST_F(PromisesTest, EveryHarvestAnimalAndDishCountsInItsLeague) {
  // Numbered on from 2, so farmers are 3, bakers 4 and cooks 5. They are compared with typeId in
  // the leagues' sheet, so the order of the names matters.
  enum { kHerders = 2, kFarmers, kBakers, kCooks };
  // Returns how often the league lists the item, not just whether it does: asking for exactly 1
  // catches a missing item as well as one listed twice.
  const auto counts = [](int league, int item) {
    const auto& leagues = Data().leagues.leagueTypeTargetItems;
    return std::ranges::count(
        game::FindRow(leagues, &game::RotationLeagueMatchConfData::typeId, league)->targetItems, item);
  };
  for (const game::ItemConfData& item : Data().items.productConfig.detailList) {
    if (item.type == game::ItemUseingType::AgriculturalPdt)
      EXPECT_EQ(counts(kFarmers, item.id), 1) << item.name;
    if (item.type == game::ItemUseingType::AnimalPdt) EXPECT_EQ(counts(kHerders, item.id), 1) << item.name;
  }
  constexpr int kBakery = 1505, kSnackBar = 1905, kCakeShop = 3705, kKitchen = 3805;
  for (const int workshop : {kBakery, kSnackBar, kCakeShop, kKitchen})
    for (const int dish : Data().buildings.GetOrDefault(workshop)->productIdList)
      EXPECT_EQ(counts(kBakers, dish) + counts(kCooks, dish), 1) << Data().items.GetOrDefault(dish)->name;
}

TEST_F(PromisesTest, EveryMaterialLiesUnderATreeNowAndThen) {
  using enum game::ItemUseingType;
  // One appearance in any group of any find is enough; how likely it is isn't looked at.
  std::set<int> found;
  for (const game::ResourceBuilding& find : Data().buildings.buildingDetailV2.resourceBuildings)
    for (const game::CollectReward& group : find.collectRewards)
      for (const ItemConf& reward : group.rewards) found.insert(game::WorthAt(1, reward).id);
  int checked = 0;
  for (const game::ItemConfData& item : Data().items.productConfig.detailList) {
    if (item.type != BuildingPdt && item.type != WarehouseUpgradesPdt && item.type != GraphicLockMaterial)
      continue;
    ++checked;
    EXPECT_TRUE(found.contains(item.id)) << item.name;
  }
  // If no item had one of these types any more, the loop would check nothing.
  EXPECT_GT(checked, 0);
}

TEST_F(PromisesTest, AWonLevelOfAGameScoresInItsLeague) {
  constexpr int kTiles = 6, kPuzzle = 7;
  SecondPlayer anna(server, 20);
  // Writes one value as the client of a game does, and insists that the server accepts it, so a
  // missing score below can't come from a refused request.
  const auto change = [&](game::GameModuleId game, const std::string& key, const std::string& value) {
    ws::PlayDataActionReq request({.gameplayid = int(game)});
    *request.add_dataactionlist() = ws::DataAction({.action = ws::SET, .key = key, .value = value});
    EXPECT_EQ(anna.game.Ask("gameplay.data.action", request).code, 0) << key;
  };
  change(game::GameModuleId::Match, "2", "1");
  // The two games report a win under different keys, so each needs its own change.
  change(game::GameModuleId::HuaRongDao, "IntegralCount", "1");
  for (const int league : {kTiles, kPuzzle})
    EXPECT_TRUE(anna.player.Get<Leagues>().byLeague.contains(league)) << league;
}

// --- What a level opens stays closed before it, also for a client that asks all the same ---

class GatesTest : public testing::Test, protected TestServer {
 protected:
  // The requests that a player of that level is refused for it.
  std::set<std::string> ClosedAt(int level) {
    // A new player for each call, so nothing that an earlier level did or opened carries over.
    SecondPlayer player(server, level);
    std::set<std::string> closed;
    for (const std::string& event : server.game.Events())
      if (player.game.Ask(event).code == game::NetWorkErrorCode::ErrUnlock) closed.insert(event);
    return closed;
  }
};

TEST_F(GatesTest, EveryFeatureRefusesItsRequestsBelowItsLevel) {
  using enum game::UnlockModuleType;
  // These ask for nothing, or only for what the server brings from their level on: orders, ships, finds,
  // growth.
  const std::set<Gate> brought{NpcMsgController, Harbor,  TradingPost, Weather,
                               WorldChat,        Collect, LifeTree,    DecorativeIllustrations,
                               ThirdPerson};
  // These have the same requests as others; a test of their own tells them apart.
  const std::set<Gate> shared{WorldChatSend, DragonGift, DecorationFactory, LeagueMatchModule};
  int walked = 0;
  for (const Feature& feature : Data().features) {
    const auto gate = Gate(feature.module);
    // Below level 2 there is no earlier level at which the feature could still be closed.
    if (feature.level < 2 || brought.contains(gate) || shared.contains(gate)) continue;
    // The same events are asked one level before and at the level itself. The second set must be
    // smaller, and the loop below makes sure that it holds nothing new: going up a level closes
    // nothing.
    const std::set<std::string> before = ClosedAt(feature.level - 1), then = ClosedAt(feature.level);
    EXPECT_LT(then.size(), before.size()) << "nothing opens with feature " << feature.module;
    for (const std::string& event : then) EXPECT_TRUE(before.contains(event)) << event;
    ++walked;
  }
  // Keeps the two lists of exceptions from growing until hardly a feature is tested.
  EXPECT_GT(walked, 10);
}

TEST_F(GatesTest, TheDailyGiftWaitsForItsLevel) {
  const int level = UnlockLevel(Gate::DragonGift);
  // Both players send the very same claim, so only their level can explain the different answers;
  // that ben succeeds shows the claim itself to be valid.
  const ws::ProgClaimReq claim({.claimpg = 1, .sid = kDays.Current(), .progkey = "dragon"});
  SecondPlayer anna(server, level - 1), ben(server, level);
  EXPECT_NE(anna.game.Ask("activity.prog.claim", claim).code, 0);
  EXPECT_EQ(ben.game.Ask("activity.prog.claim", claim).code, 0);
}

}  // namespace
}  // namespace server
