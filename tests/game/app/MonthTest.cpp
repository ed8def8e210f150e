// Days on the island, four visits each, by somebody who does what the game points at and farms in between.
// The first two are played with every run; MONTH=30 build/debug/tests --gtest_filter='MonthTest*' plays a
// month and tells how far the settler has come each day, and for each week what was new, what took the coins,
// and what they could still buy. DIARY=FILE keeps what they did. With FROM=30, too, they have played up to
// that level, and each day tells as much as a week.
#include <gtest/gtest.h>
#include <malloc.h>

#include <fstream>

#include "engine/animation/Tweens.h"
#include "engine/core/Random.h"
#include "engine/core/Scheduler.h"
#include "engine/scene/World.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/events/ActivityModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/store/BuildOffer.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/player/warehouse/StashModule.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "server/features/Achievements.h"
#include "server/features/Feed.h"
#include "server/features/Island.h"
#include "server/features/Leagues.h"
#include "server/features/Mastery.h"
#include "server/features/Orders.h"
#include "server/features/PlayData.h"
#include "server/features/Workers.h"
#include "tests/Veteran.h"
#include "tests/game/app/Settler.h"

namespace game {
namespace {

constexpr int kSettled = 5;                        // days, after which most windows were open once
constexpr double kUntilTheNext[] = {4, 4, 4, 12};  // hours from one visit's beginning to the next visit's

// A feature, the level that opens it, and what shows that the player has used it: see Settler::Done.
struct Feature {
  std::string_view name;
  UnlockModuleType opens;
  std::string_view proof;
};
constexpr auto kFeatures = [] {
  using enum UnlockModuleType;
  return std::to_array<Feature>({
      {"fields", None, "harvested"},
      {"workshops and pens", None, "collected"},
      {"buildings", BuildStore, "built"},
      {"decorations", BuildStore, "built decoration"},
      {"areas", None, "building.confirm.unlock.region"},
      {"land", None, "building.map.unlock.finish"},
      {"larger warehouses", None, "enlarged"},
      {"orders at home", TradingPost, "delivered@0"},
      {"orders at the trading post", TradingPost, "delivered@6305"},
      {"ships", Harbor, "delivered@6405"},
      {"visitors", None, "npc.task.finish"},
      {"stall", GlobalTradingPost, "offered"},
      {"adverts", GlobalTradingPost, "advertised"},
      {"others' stalls", GlobalTradingPost, "bought"},
      {"hiring", NpcCultivate, "hired"},
      {"training", NpcCultivate, "trained"},
      {"workers' tasks", NpcCultivate, "npc.change.target"},
      {"talks", NpcMsgController, "talked"},
      {"presents to friends", FriendAndChat, "gave"},
      {"friends' presents", FriendAndChat, "friend.gift.get"},
      {"visits", FriendAndChat, "visited"},
      {"likes", FriendAndChat, "liked"},
      {"help for friends", OrderHelp, "helped"},
      {"chat", FriendAndChat, "chatted"},
      {"raccoons", FriendAndChat, "stole"},
      {"clan", LaborUnion, "joined_clan"},
      {"mail", None, "mail.quick.operation"},
      {"calendar", SignInModule, "activity.daily.sign"},
      {"the shop's free chest", FriendAndChat, "npc.chest.open"},
      {"achievements", CityHall, "achv.medal.get"},
      {"tasks of the day", Harbor, "task.daily.reward"},
      {"season pass", GoldenPassModule, "bp.reward.get"},
      {"events", Activity, "activity.get.reward"},
      {"leagues", LeagueMatchModule, "activity.league.info"},
      {"fortune wheel", ResourceWheel, "spun"},
      {"gift of the day", DragonGift, "activity.prog.claim"},
      {"life tree", LifeTree, "LineChartDialog"},
      {"mastery", None, "CareerMasterDialog"},
      {"things to find", Collect, "building.resource.collect"},
      {"handbook of decorations", DecorativeIllustrations, "DecorativeIllustrationsDialog"},
      {"decoration workshop", DecorationFactory, "DecorationFactoryDialog"},
      {"fishing", GameRoom, "caught"},
      {"animal tiles", GameRoom, "won"},
      {"merge garden", GameRoom, "MergeMainGameDialog"},
      {"mushrooms", None, "MushRoomMainGameDialog"},
      {"expedition", IsLand, "activity.island.collect"},
  });
}();

// How much the game holds in memory. It is measured after each return, when nothing of the visits is left but
// new buildings.
struct Held {
  int objects = Run::Get<World>().ObjectCount();
  size_t waits = Run::Get<Scheduler>().Waiting(), tweens = Run::Get<Tweens>().Count();
  size_t bytes = mallinfo2().uordblks;
  size_t buildings = Run::Get<BuildDataManager>().builtConstructions.size();
};

class MonthTest : public testing::Test, protected Settler {
 protected:
  MonthTest() { engine::Run::Get<Random>().seed(1); }
  ~MonthTest() override { KeepDiary(); }
  void Settle() {
    test.game.Start();
    Arrive();
  }
  void ComeBack(int level) {
    test.SignUp(level);
    server::Player& player = test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
    test.server.realm.Do([&] { server::GiveAPast(player, level); });
    test.game.Start();
    ASSERT_TRUE(test.PlayToHome());
  }
  void KeepDiary() const {
    if (const char* file = std::getenv("DIARY")) std::ofstream(file) << Diary();
  }
  static void ExpectNoGrowth(const Held& before, const Held& now) {
    // Objects of one building, at most. Each window that was open also keeps its pattern.
    constexpr int kObjectsOfOne = 30;
    const int buildings = int(now.buildings) - int(before.buildings);
    EXPECT_LT(now.objects, before.objects * 3 / 2 + std::max(0, buildings) * kObjectsOfOne);
    EXPECT_LT(now.waits, before.waits + 30);
    EXPECT_LT(now.tweens, before.tweens + 100);
    EXPECT_LT(now.bytes >> 20, (before.bytes >> 20) + 60);
  }

  // The features that are open to the player, and that they haven't used yet.
  std::string Unused() const {
    const std::set<std::string> done = Done();
    std::string unused;
    for (const Feature& feature : kFeatures)
      if ((feature.opens == UnlockModuleType::None || IsOpen(feature.opens)) &&
          !done.contains(std::string(feature.proof)))
        unused += (unused.empty() ? "" : ", ") + std::string(feature.name);
    return unused;
  }

  // What the island still lacks and the player may buy for coins: the next plot of land, and one of each
  // thing in the store.
  static std::map<std::string, int> Wishes() {
    std::map<std::string, int> wishes;
    const auto wish = [&](const std::string& name, const std::vector<ItemConf>& cost) {
      if (const ItemConf* coins = FindRow(cost, &ItemConf::id, kCoinKey)) wishes[name] = coins->num;
    };
    const MapLockModule& land = GameManager::MapLockModule();
    if (land.mapInfos.size() < land.GetUnlockedPlotData().size())
      wish("land", MapLockModule::GetCostList(land.NextPlot()));
    for (const BuildingConfData& unit : BuildingInfo::GetAllBuildConf()) {
      const BuildOffer offer(unit.id);
      const bool isADecorationTheyHave = unit.buildingType == BuildingType::Garnish &&
                                         GameManager::UserResourceManager().GetOwnBuildNum(unit.id) > 0;
      if (unit.isShow != BuildOpenType::Close && offer.state == BuildOffer::State::Open &&
          offer.stored == 0 && !isADecorationTheyHave)
        wish(BuildingInfo::GetBuildNameById(unit.id), BuildingInfo::GetBuildCostById(unit.id, offer.copy));
    }
    return wishes;
  }

  // What came for the first time since then, where coins came from and went, and what is left to reach.
  void TellWeek(const std::map<std::string, int64_t>& before) {
    constexpr std::string_view kEarned = "earned coins by ", kSpent = "spent coins by ", kMade = "made ",
                               kStars = "earned stars by ";
    std::string news, goods, did, earned, stars, spent, wishes;
    for (const auto& [deed, count] : Tally()) {
      const int64_t more = count - ValueOr(before, deed);
      if (more == 0 || deed.find('@') != deed.npos) continue;
      if (deed.starts_with(kEarned))
        earned += fmt::format(", {} {}", deed.substr(kEarned.size()), more);
      else if (deed.starts_with(kStars))
        stars += fmt::format(", {} {}", deed.substr(kStars.size()), more);
      else if (deed.starts_with(kSpent))
        spent += fmt::format(", {} {}", deed.substr(kSpent.size()), more);
      else if (deed.starts_with(kMade))
        goods += before.contains(deed) ? "" : ", " + deed.substr(kMade.size());
      else if (!before.contains(deed))
        news += ", " + deed;
      else if (deed.find(' ') == deed.npos)
        did += fmt::format(", {} {}", deed, more);
    }
    for (const auto& [name, price] : Wishes()) wishes += fmt::format(", {} {}", name, price);
    for (const auto& [title, list] : {std::pair("new", &news),
                                      {"first made", &goods},
                                      {"did", &did},
                                      {"coins from", &earned},
                                      {"stars from", &stars},
                                      {"coins for", &spent},
                                      {"to buy", &wishes}})
      fmt::print("  {}{}\n", title, list->empty() ? ": nothing" : ": " + list->substr(2));
    TellTracks(test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())));
  }

  void TellBoard() {
    server::Player& player = test.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId()));
    test.server.realm.Do([&] {
      fmt::print("  orders that lack nothing, one thing, more: {}\n",
                 fmt::join(server::BoardAtFirstSight(player), ", "));
    });
  }

  // How far they have come with what takes months.
  static void TellTracks(server::Player& player) {
    const NewPlayerData& counts = GameManager::PlayerData();
    const auto land = player.Get<server::Island>().plots.size();
    std::vector<int> trained, mastered(6), rooms;
    for (const auto& [id, worker] : player.Get<server::Workers>().hired) trained.push_back(worker.level);
    for (const auto& [id, skill] : player.Get<server::Mastery>().byItem) ++mastered.at(size_t(skill.level));
    for (const auto& [id, league] : player.Get<server::Leagues>().byLeague) rooms.push_back(league.room);
    std::string scores;
    int closest = 0;
    for (const int other : player.realm.PlayerIds())
      closest = std::max(closest, server::IntimacyOf(player.realm, player.id, other));
    std::string price;  // of the next plot
    const int next = GameManager::MapLockModule().NextPlot();
    for (const ItemConf& part : MapLockModule::GetCostList(next))
      price +=
          fmt::format(", {} {}/{}", ItemInfo::GetItemNameById(part.id), counts.GetItemNum(part.id), part.num);
    fmt::print("  land {}, the next waits for people {}/{}{}\n", land, counts.Population(),
               MapLockModule::GetPeopleCost(next), price);
    fmt::print("  workers {}; goods by mastery {}; rooms of leagues {}; closest friend {}\n",
               fmt::join(trained, " "), fmt::join(mastered, " "), fmt::join(rooms, " "), closest);
    fmt::print("  achievements {}; warehouses {} {}; tiles {}, parking {}\n",
               player.Get<server::Achievements>().claimedAt.size(),
               counts.GetItemNum(GetStashKeyByStashType(StashType::Crop)),
               counts.GetItemNum(GetStashKeyByStashType(StashType::Product)),
               server::PlayNumber(player, int(GameModuleId::Match), "1"),
               server::PlayNumber(player, int(GameModuleId::HuaRongDao), "CurrentLevel"));
    for (const auto& [id, league] : player.Get<server::Leagues>().byLeague)
      scores += fmt::format(" {}: {:.0f}", id, double(league.score) / EarnedAMinute(counts.Level()));
    fmt::print("  minutes of work in leagues{}; points of the pass {}; events", scores,
               counts.GetItemNum(kGoldenPassScoreKey));
    for (const int event : GameManager::ActivityModule().GetActivityList())
      if (const int last = GameManager::ActivityModule().GetTopReward(event).value)
        fmt::print(" {}: {}/{}", event % 100, GameManager::ActivityModule().GetActivityScore(event), last);
    fmt::print("\n  the harbor waits for {}\n", WaitsFor(player, server::OrderType::Train));
    fmt::print("  the board waits for {}\n", WaitsFor(player, server::OrderType::Plane));
  }

  // What can't be delivered yet, and how much of it there is.
  static std::string WaitsFor(server::Player& player, server::OrderType type) {
    std::string all;
    for (const auto& [id, order] : player.Get<server::Orders>().all) {
      if (order.type != type) continue;
      std::string lacks;
      for (const auto& [item, count] : order.Needs())
        if (const int has = server::CountItem(player, item); has < count)
          lacks += fmt::format(" {} {}/{}", ItemInfo::GetItemNameById(item), has, count);
      if (!lacks.empty()) all += (all.empty() ? "" : ";") + lacks;
    }
    return all.empty() ? "nothing" : all;
  }
};

TEST_F(MonthTest, BothSidesAgreeAfterEveryVisit) {
  const char* asked = std::getenv("MONTH");
  const int days = asked ? std::atoi(asked) : 2;
  const char* from = std::getenv("FROM");
  ASSERT_NO_FATAL_FAILURE(from ? ComeBack(std::atoi(from)) : Settle());
  double told = 0;  // coins that the rules expect of the work
  std::optional<Held> before;
  std::map<std::string, int64_t> lastWeek;
  for (int day = 1; day <= days; ++day) {
    std::string purse;  // after each visit
    for (const double hours : kUntilTheNext) {
      if (asked) TellBoard();
      Visit(kVisit);
      told += kVisit / 60 * EarnedAMinute(GameManager::PlayerData().Level());
      purse += fmt::format("{} ", GameManager::PlayerData().GetItemNum(kCoinKey));
      // Each side counts its own seconds: one may see the end of a raccoon's or a worker's doings before the
      // other.
      test.PlayUntil([this] { return Differences().empty(); }, 60);
      ASSERT_EQ(Differences(), "") << "on day " << day;
      ASSERT_NO_FATAL_FAILURE(Return(hours * 3600 - kVisit));
    }
    const Held held;
    ExpectNoGrowth(before.value_or(held), held);
    if (day == 1 || day == kSettled) before = held;
    KeepDiary();
    if (asked)
      fmt::print(
          "day {}: level {}, {}coins, {} gems, {} buildings; {} objects, {} waits, {} tweens, {} MB; "
          "unused: {}\n",
          day, GameManager::PlayerData().Level(), purse, GameManager::PlayerData().GetItemNum(kDiamondKey),
          held.buildings, held.objects, held.waits, held.tweens, held.bytes >> 20, Unused());
    if (asked && (from || day % 7 == 0)) TellWeek(std::exchange(lastWeek, Tally()));
  }
  std::map<std::string, int64_t> tally = Tally();
  const auto earned =
      double(tally["earned coins by order.plane.submit"] + tally["earned coins by order.slot.place"]);
  if (asked) fmt::print("orders and ships brought {} coins, {} told\n", earned, told);
  EXPECT_GT(told, earned / 2);
  EXPECT_LT(told, earned * 2);
  EXPECT_GE(GameManager::PlayerData().Level(), days < 30 ? 5 : 30);
  if (days >= 30) EXPECT_EQ(Unused(), "");
}

}  // namespace
}  // namespace game
