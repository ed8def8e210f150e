// The mushrooms' rules and content, played by a bot against the server, which keeps the bed and pays.
#include <numeric>

#include "engine/core/EventBus.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/map/BuildDataManager.h"
#include "game/minigames/merge/mushroom/EquipmentManager.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/minigames/merge/mushroom/HandbookModel.h"
#include "game/minigames/merge/mushroom/MushroomValues.h"
#include "game/protocol/game/minigames.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MushroomOffers.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "server/Calendar.h"
#include "server/features/Items.h"
#include "server/features/PlayData.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace game {
namespace {

// Drives the client's mushroom rules with a bot and checks them against the answers, coins and
// saved values of a test server. A hub that sends changes over a player's connection links the
// two: a harvest goes through the rules to the hub and the server, and loading brings back what
// the server has kept. Rules, equipment, handbook and gold are shared through Run, and time passes
// only on the test's clock. Some tests put a bed without a server beneath the rules, or write to
// the server directly, to try one side alone.
constexpr int kMushroomGame = int(GameModuleId::Mushroom);

// The hub, on the connection of a test.
class ConnectedHub : public MushroomValues {
 public:
  explicit ConnectedHub(SecondPlayer& player) : player_(player) {}

  // Fetches everything including the 27 slots, so the bed is rebuilt from what was saved and
  // catches up with the time that has passed since. Changes must be synced before, or the saved
  // bed replaces them.
  void Load() {
    ws::PlayDataFindReq request({.gameplayid = kMushroomGame});
    for (const char* key : {"RewardCount", "WiltCountdown", "Row", "Sweep"}) request.add_keys(key);
    for (const char* key : {"Equipment1", "Equipment2"}) request.add_keys(key);
    for (int slot = 0; slot < 27; ++slot) request.add_keys(fmt::format("slot{}", slot));
    for (int kind = 0; kind <= 10; ++kind) request.add_keys(fmt::format("Handbook{}", kind));
    SaveMushroomData(
        PlayValues::PairsOf(player_.game.Ask("gameplay.data.find", request).As<ws::PlayDataFindResp>()));
  }
  // Leaves out the slots and the handbook, so the bed in memory stays as it is while the server's
  // count of paid mushrooms arrives, even if there are harvests the server hasn't heard of.
  void LoadWhatWasPaid() {
    ws::PlayDataFindReq request({.gameplayid = kMushroomGame});
    for (const char* key : {"RewardCount", "Row"}) request.add_keys(key);
    SaveMushroomData(
        PlayValues::PairsOf(player_.game.Ask("gameplay.data.find", request).As<ws::PlayDataFindResp>()));
  }
  // Repeats the latest message word for word, and expects the server to accept it also the second
  // time. There must have been a Send before, as the request has no game id until then.
  void SendAgain() { EXPECT_EQ(player_.game.Ask("gameplay.data.action", last_).code, 0); }

 protected:
  // Keeps the whole batch as one request in last_, replacing the one before, so that SendAgain can
  // repeat it.
  void Send(const std::vector<DataAction>& changes) override {
    last_.Clear();
    last_.set_gameplayid(kMushroomGame);
    for (const DataAction& change : changes) {
      *last_.add_dataactionlist() = ws::DataAction({.key = change.key, .value = change.value});
    }
    SendAgain();
  }

 private:
  SecondPlayer& player_;
  ws::PlayDataActionReq last_;
};

class MushroomGameTest : public testing::Test, protected TestServer {
 protected:
  // The configuration comes first, as the bed is made from it, then the saved values, and only
  // then InitFirstData. The subscription counts harvests that brought gold; one without gold
  // leaves the counter alone.
  MushroomGameTest() {
    Run::Get<MushRoomConfDataManager>().LoadAllConfig(Files::Project("server/content/mushroom"));
    Run::Get<Situation>().isGetGameConfigResp = true;
    hub.Load();
    rules.InitFirstData();
    harvests_ =
        Subscribe<MushroomHarvested>([this](const MushroomHarvested& event) { paid += event.gold > 0; });
  }

  int Count(MushroomState state) const {
    return int(std::ranges::count(rules.GetMushroomModelDic(), state, &MushroomModel::mushroomState));
  }
  // Sleeping alone moves the clock but not the bed. Advance lets the rules act on the new time, as
  // they would while somebody is looking.
  void Wait(double seconds) {
    clock.Sleep(seconds);
    rules.Advance();
  }
  // A path from there over whatever fits.
  std::vector<int> PathFrom(int slot) const {
    // The first slot is taken unchecked, so callers ask CanGoOn with an empty path before.
    std::vector<int> path;
    while (slot < 27) {
      path.push_back(slot);
      // Takes the lowest slot that fits. If none does, slot ends at 27, which ends the outer loop,
      // too.
      for (slot = 0; slot < 27 && !rules.CanGoOn(path, slot);) ++slot;
    }
    return path;
  }
  // What a player finds who plans: the best of some hundred paths from each place.
  std::vector<int> BestPath() const {
    // For each slot, those that may follow it. Working this out once spares the search from asking
    // the rules about all 27 places at each step.
    std::array<std::vector<int>, 27> next;
    for (int slot = 0; slot < 27; ++slot)
      for (int other = 0; other < 27; ++other)
        if (rules.CanGoOn({slot}, other)) next[size_t(slot)].push_back(other);
    std::vector<int> path, best;
    int left = 0, most = 0;
    // Searches depth first and takes each step back with pop_back. Every call uses up one of the
    // 300 tries of its starting place, even one that is turned away, which bounds the time. A path
    // never gets longer than the picks left today, and of equally good ones the first found stays.
    const std::function<void(int)> goOn = [&](int slot) {
      if (--left < 0 || std::ranges::count(path, slot) > 0 || std::ssize(path) >= rules.GetPicksLeft())
        return;
      path.push_back(slot);
      if (const int brings = rules.GoldOf(path); brings > most) most = brings, best = path;
      for (const int other : next[size_t(slot)]) goOn(other);
      path.pop_back();
    };
    for (int slot = 0; slot < 27; ++slot)
      if (rules.CanGoOn({}, slot)) left = 300, goOn(slot);
    return best;
  }
  // Picks every mushroom that is ripe. Returns how many those were.
  int Harvest() {
    const int before = paid;
    // A sweep takes several slots at once, so each slot is asked again when its turn comes; those
    // already picked no longer start a path.
    for (int slot = 0; slot < 27; ++slot)
      if (rules.CanGoOn({}, slot)) rules.Sweep(PathFrom(slot));
    return paid - before;
  }
  // The mushroom bed as it is saved, without the times.
  std::string Bed() const {
    // The times are left out because two beds are compared for what stands in them, whenever it
    // was saved.
    std::string text;
    for (const MushroomModel& mushroom : rules.GetMushroomModelDic())
      text += fmt::format("{}/{} ", mushroom.Id, int(mushroom.mushroomState));
    return text;
  }
  // What the server has booked, as opposed to gold, which is the client's own reckoning. Many
  // tests compare the two.
  int Coins() const { return server::CountItem(anna.player, kCoinKey); }
  // The kind must have been saved already, as at() throws for a missing key.
  int PickedOnServer(int kind) {
    HandbookSavedData entry;
    EXPECT_EQ(
        FromJson(server::PlayValuesOf(anna.player, kMushroomGame).at(fmt::format("Handbook{}", kind)), entry),
        "");
    return entry.Num;
  }
  static int ValueOf(int kind) { return Run::Get<MushRoomConfDataManager>().FindMushroom(kind)->Value; }

  LogCapture log;
  SecondPlayer anna{server};
  ConnectedHub hub{anna};
  GameLogicController& rules = Run::Get<GameLogicController>();
  ItemManager& gold = Run::Get<ItemManager>();
  int paid = 0;  // harvests

 private:
  // Declared after paid, so it is destroyed before the counter its handler writes to.
  Subscription harvests_;
};

TEST_F(MushroomGameTest, WithinTwoWeeksABotFindsEveryKindAndIsPaidForWhatItPicks) {
  Run::Get<Random>().seed(1);
  auto& equipment = Run::Get<EquipmentManager>();
  const int before = Coins();
  int shown = 0, spent = 0, mostOfADay = 0;
  for (int day = 0; day < 14; ++day) {
    // Each day begins just as the server's day changes, so that the three visits fall into one
    // day's limit.
    clock.Sleep(double(server::kDays.End(server::kDays.Current()) - server::Now()));
    hub.Load();
    const int paidBefore = paid;
    for (int visit = 0; visit < 3; ++visit) {
      for (int round = 0; round < 3; ++round) {
        Harvest();
        // The price is read before buying, since afterwards the manager names that of the next
        // level.
        const int cost = equipment.GetEquipmentUpgradeCostByEquipmentType(EquipmentType::Light);
        if (equipment.UpgradeEquipment(EquipmentType::Light)) spent += cost;
        Wait(300);
      }
      // The gold is noted and cleared at each visit, so that shown adds up what was left over
      // without counting anything twice.
      shown += gold.GetItemNum();
      gold.ClearItem();
      hub.SyncMushroomData();
      for (const MushroomModel& mushroom : rules.GetMushroomModelDic()) ASSERT_GT(mushroom.Id, 0);
      Wait(3600);
      hub.Load();
    }
    mostOfADay = std::max(mostOfADay, paid - paidBefore);
  }
  // Equality shows both that the limit can be reached and that no day goes beyond it.
  EXPECT_EQ(mostOfADay, rules.GetRewardLimit());
  // The client's gold is what was earned less what was spent. These upgrades take no coins on the
  // server, so their cost is added back before comparing.
  EXPECT_EQ(Coins() - before, shown + spent);
  for (int kind = 1; kind <= 10; ++kind)
    if (kind != kWitheredMushroom)
      EXPECT_GT(Run::Get<HandbookModel>().GetCollectNumByMushroomId(kind), 0) << kind;
}

// First weeks of evenings in which all that is paid is picked. All wait for the whole bed, and buy equipment
// as soon as they can. One week alone would tell more of luck than of planning.
TEST_F(MushroomGameTest, WhoeverPlansTheirPathsEarnsMoreThanWhoSweepsOverWhatIsNear) {
  // Sends nothing, so weeks can be played without the server and without touching the hub's saved
  // bed.
  struct : MushroomValues {
    void Send(const std::vector<DataAction>&) override {}
  } bed;
  using Path = std::vector<int>;
  auto& equipment = Run::Get<EquipmentManager>();
  auto& random = Run::Get<Random>();
  // The upper end of Range is excluded, so this is one slot from 0 to 26.
  const auto tap = [&] { return Path{random.Range(0, 27)}; };
  // Goes on to any neighbour that fits.
  const auto sweep = [&] {
    // Looks only one step ahead and chooses blindly among what fits, without regard to the gold.
    // That is the difference from BestPath.
    Path path = tap();
    for (;;) {
      Path next;
      for (int slot = 0; slot < 27; ++slot)
        if (rules.CanGoOn(path, slot)) next.push_back(slot);
      if (next.empty()) return path;
      path.push_back(next[size_t(random.Range(0, int(next.size())))]);
    }
  };
  constexpr int kWeeks = 8;
  struct Weeks {
    std::vector<int> gold;  // of each evening
    int longest = 0, sweeps = 0, wait = 0;
    int complete = 0;  // evenings until there was no more to buy, of all weeks
  };
  // Seeds by the number of the week, so that all three ways of playing start from the same luck.
  // The rules are reset before Init, which ties them to the local bed; resetting them later would
  // undo that.
  const auto begin = [&](int week) {
    random.seed(unsigned(week));
    bed.marks = {};
    bed.handbookDic.clear();
    bed.mushroomSavedDataDic.clear();
    equipment = {};
    rules = {};
    rules.Init(bed);
    rules.InitFirstData();
  };
  const auto play = [&](const std::function<Path()>& choose) {
    Weeks played;
    for (int day = 0; day < 7 * kWeeks; ++day) {
      // Days 0 to 6 play week 1, days 7 to 13 week 2, and so on, each from a fresh bed and with
      // first equipment.
      if (day % 7 == 0) begin(1 + day / 7);
      bed.rewardCount = 0;
      bed.marks.BeginDay();
      rules.RecoverEnergy();
      gold.ClearItem();
      while (rules.IsCanReward()) {
        int waited = 0;
        // Waits second by second until nothing grows, so waited is the time in seconds a player
        // would look at an unfinished bed.
        for (; rules.IsGrowing(); ++waited) Wait(1);
        played.wait = std::max(played.wait, waited);
        rules.Sweep(choose());
        ++played.sweeps;
        for (const EquipmentType type : kEquipmentTypes)
          while (equipment.UpgradeEquipment(type)) {
          }
      }
      played.gold.push_back(bed.marks.gold);
      // Adds one for each evening that ends with something left to buy. Divided by kWeeks, this
      // gives the average number of evenings until all is bought.
      played.complete += equipment.GetLowestUpgradeCost() > 0;
      played.longest = std::max(played.longest, bed.marks.longestEver);
      Wait(86400);
    }
    return played;
  };
  // The average gold of an evening, put into minutes of other work by kGoldAMinute.
  const auto evening = [](const Weeks& played) {
    return std::accumulate(played.gold.begin(), played.gold.end(), 0) / double(played.gold.size()) /
           kGoldAMinute;
  };
  const Weeks taps = play(tap), near = play(sweep), planned = play([this] { return BestPath(); });
  // Set RECKON in the environment to see the figures behind the limits below, for instance when
  // tuning prices or values.
  if (std::getenv("RECKON"))
    for (const Weeks* played : {&taps, &near, &planned})
      fmt::print("{:.1f} minutes' worth an evening, complete after {:.1f}; {} sweeps, longest {}, wait {}\n",
                 evening(*played), played->complete / double(kWeeks), played->sweeps, played->longest,
                 played->wait);
  EXPECT_GT(evening(planned), evening(near) * 1.6);
  EXPECT_GT(evening(near), evening(taps) * 1.6);
  EXPECT_LT(evening(planned), 22);
  // With 8 weeks this asks for more than 12 evenings in all, or one and a half a week.
  EXPECT_GT(planned.complete, 1.5 * kWeeks) << "there is something to save for";
  EXPECT_GE(planned.sweeps, 7 * kWeeks * 4) << "several decisions a day";
  EXPECT_LE(planned.wait, 3) << "seconds: the bed is full again before the next path is found";
}

// As its window promises.
TEST_F(MushroomGameTest, EachLevelOfEquipmentBringsFiveToTenPercentMore) {
  constexpr int kEvenings = 80;  // a long path is luck, too
  auto& equipment = Run::Get<EquipmentManager>();
  for (int kind = 1; kind <= 10; ++kind)
    hub.handbookDic[kind] = {kind, 100};  // no find changes the bed meanwhile
  for (const EquipmentType type : kEquipmentTypes) {
    double first = 0, brought = 0;
    const int levels = equipment.GetMaxLevel(type);
    for (int level = 1; level <= levels; ++level) {
      // The same seed for each level leaves the equipment as the main difference between the runs.
      Run::Get<Random>().seed(1);
      equipment.Init({{int(type), level}});
      gold.ClearItem();
      for (int evening = 0; evening < kEvenings; ++evening) {
        hub.rewardCount = 0;
        rules.RecoverEnergy();
        // An hour lets the whole bed grow before the first path, and ten seconds let the gaps fill
        // again before each further one.
        for (Wait(3600); rules.IsCanReward(); Wait(10)) rules.Sweep(BestPath());
      }
      // At level 1 brought is still 0, so any gold will do. From then on each level must beat the
      // one before by 3 percent, which leaves room for luck; the average is checked more strictly
      // below.
      EXPECT_GT(gold.GetItemNum(), brought * 1.03) << int(type) << " at level " << level;
      brought = gold.GetItemNum();
      if (level == 1) first = brought;
      if (std::getenv("RECKON"))
        fmt::print("equipment {} at level {}: {:.0f} gold an evening\n", int(type), level,
                   brought / kEvenings);
    }
    // The geometric mean of the steps: with 4 levels there are 3 steps, so growth from 1000 to
    // 1331 gold is the cube root of 1.331, or 1.1 a level.
    const double aLevel = std::pow(brought / first, 1. / (levels - 1));
    EXPECT_GE(aLevel, 1.05) << int(type);
    EXPECT_LE(aLevel, 1.1) << int(type);
  }
}

TEST_F(MushroomGameTest, APathLeadsOverNeighboursOfOneKindAndShiningOnesLeadToAny) {
  constexpr int kShining = 3;
  // Builds both mushrooms with a value of 3 for kind 9 and 1 for others, since it is the value
  // that makes one shine, not the kind.
  const auto goesOn = [](int place, int kind, int next, int nextKind) {
    const auto value = [](int of) { return of == 9 ? kShining : 1; };
    return MushroomPath::GoesOn({place, kind, value(kind)}, {next, nextKind, value(nextKind)});
  };
  // A log has 9 places, so 13 lies right below 4, and 12 and 14 lie diagonally below.
  for (const int beside : {3, 5, 12, 13, 14}) EXPECT_TRUE(goesOn(4, 1, beside, 1)) << beside;
  for (const int apart : {4, 2, 6, 11, 15, 22}) EXPECT_FALSE(goesOn(4, 1, apart, 1)) << apart;
  EXPECT_FALSE(goesOn(8, 1, 9, 1)) << "the end of a log and the beginning of the next";
  EXPECT_FALSE(goesOn(4, 1, 5, 3));
  // A shining one joins kinds 1 and 3, which could not follow each other directly, and another
  // shining one may come next.
  EXPECT_TRUE(goesOn(4, 1, 5, 9) && goesOn(5, 9, 6, 3) && goesOn(5, 9, 6, 9));

  // The first two places count once, the third and fourth twice, so the sum is 12.
  EXPECT_EQ(MushroomPath::GoldOf({{0, 1, 1}, {1, 1, 1}, {2, 9, 3}, {3, 3, 2}}), 1 + 1 + 2 * 3 + 2 * 2);
  // Runs back along the second log from 17 to 9, steps down to 18 and goes on. Nine places there
  // and two on the third log make 11; a path that breaks is still paid up to the break.
  rules.Sweep({17, 16, 15, 14, 13, 12, 11, 10, 9, 18, 19, 20, 21});
  EXPECT_EQ(paid, 11) << "the next is of another kind";
  EXPECT_EQ(hub.marks.longestEver, 11);
  const int best = hub.marks.bestDay;
  EXPECT_EQ(gold.GetItemNum(), best);
  // A new day clears the longest path of the day but neither the longest ever nor the best day,
  // which a single pick can't beat.
  hub.marks.BeginDay();
  rules.HarvestMushroom(0);
  EXPECT_EQ(hub.marks.longest, 1);
  EXPECT_EQ(hub.marks.longestEver, 11);
  EXPECT_EQ(hub.marks.bestDay, best);
}

TEST_F(MushroomGameTest, WhatGrowsWhileNobodyLooksIsWhatWouldHaveGrown) {
  EXPECT_EQ(Count(MushroomState::Maturity), 27);
  EXPECT_EQ(Harvest(), 27);
  EXPECT_TRUE(rules.IsGrowing());
  // Saves the moment of the harvest. The loads below reckon the growth from it, with no Advance in
  // between.
  hub.SyncMushroomData();

  clock.Sleep(2);
  hub.Load();
  EXPECT_EQ(Count(MushroomState::Maturity), 0);
  clock.Sleep(100);
  hub.Load();
  EXPECT_EQ(Count(MushroomState::Maturity), 27) << "both steps, one after the other";
  EXPECT_FALSE(rules.IsGrowing());
  hub.SyncMushroomData();

  // The first withers so long after the last was grown, and then one after the other.
  clock.Sleep(5 * rules.GetWitheredTime());
  hub.Load();
  const int withered = Count(MushroomState::Withered);
  EXPECT_GE(withered, 4);
  EXPECT_LE(withered, 5);
  hub.SyncMushroomData();
  hub.Load();
  EXPECT_EQ(Count(MushroomState::Withered), withered) << "looking again changes nothing";
  // That makes 35 times in all, more than there are places, yet three stay ripe: withering stops
  // at 24, and IsAllWither already holds then.
  clock.Sleep(30 * rules.GetWitheredTime());
  hub.Load();
  EXPECT_EQ(Count(MushroomState::Maturity), 3);
  EXPECT_TRUE(rules.IsAllWither());
  EXPECT_EQ(Harvest(), 27) << "withered ones, too";
}

TEST_F(MushroomGameTest, NothingWithersWhileSomethingGrows) {
  rules.HarvestMushroom(5);
  while (rules.IsGrowing()) {
    EXPECT_EQ(Count(MushroomState::Withered), 0);
    Wait(1);
  }
  // The loop above goes in whole seconds and may notice the end of growth up to a second late. So
  // the check stops a second short of the time and then goes a second past it.
  Wait(rules.GetWitheredTime() - 1);
  EXPECT_EQ(Count(MushroomState::Withered), 0);
  Wait(2);
  EXPECT_EQ(Count(MushroomState::Withered), 1);
}

TEST_F(MushroomGameTest, WithoutEnergyNothingGrowsUntilItIsRecovered) {
  // Leaves two seconds of energy, too few for anything picked now to ripen, so the hour that
  // follows must change nothing.
  clock.Sleep(GameLogicController::kEnergySeconds - 2);
  EXPECT_EQ(rules.GetEnergyRemainedTime(), 2);
  Harvest();
  Wait(3600);
  EXPECT_EQ(rules.GetEnergyRemainedTime(), 0);
  EXPECT_EQ(Count(MushroomState::Maturity), 0);
  rules.RecoverEnergy();
  Wait(3600);
  // The bed is full well within the hour, and some may wither in the rest of it; these are taken
  // off the 27.
  EXPECT_EQ(Count(MushroomState::Maturity), 27 - Count(MushroomState::Withered));
  EXPECT_FALSE(rules.IsGrowing());
}

TEST_F(MushroomGameTest, AHarvestThatIsToldTwiceIsPaidOnce) {
  const int before = Coins();
  Harvest();
  const int earned = gold.GetItemNum();
  hub.SyncMushroomData();
  const std::string bed = Bed();
  // Only the repeated message could be paid twice here, as nothing was picked since the sync. The
  // coins must match the one harvest, and the bed must load unchanged.
  hub.SendAgain();
  hub.SyncMushroomData();
  EXPECT_EQ(Coins() - before, earned);
  hub.Load();
  EXPECT_EQ(Bed(), bed);
}

TEST_F(MushroomGameTest, AfterTheDaysLastPickTheBedRests) {
  const auto& handbook = Run::Get<HandbookModel>();
  const auto picked = [&] {
    int all = 0;
    for (int kind = 1; kind <= 10; ++kind) all += handbook.GetCollectNumByMushroomId(kind);
    return all;
  };
  // Three full beds make 81. The fourth harvest may take only 15 more up to 96, leaving 12 ripe
  // ones standing, and the fifth takes none.
  for (const int count : {27, 54, 81, 96, 96}) {
    Harvest();
    hub.SyncMushroomData();
    Wait(120);
    hub.Load();
    EXPECT_EQ(picked(), count);
    EXPECT_EQ(Count(MushroomState::Maturity), count < 96 ? 27 : 12) << "nothing grows that can't be picked";
  }
  EXPECT_FALSE(rules.IsCanReward());
  clock.Sleep(double(server::kDays.End(server::kDays.Current()) - server::Now()));
  hub.LoadWhatWasPaid();
  EXPECT_EQ(Count(MushroomState::Maturity), 27);
}

// The server may tell what it has paid before it has heard of everything, and midnight may come.
TEST_F(MushroomGameTest, EveryHarvestThatIsPromisedIsPaid) {
  const int before = Coins();
  const auto sleepToMidnight = [this] {
    clock.Sleep(double(server::kDays.End(server::kDays.Current()) - server::Now()));
  };
  for (const bool isMidnight : {false, true}) {
    // Three rounds of up to 27 stay within the day's 96, so no harvest may go unpaid because of
    // the limit.
    for (int round = 0; round < 3; ++round) {
      Wait(60);
      Harvest();
      if (isMidnight && round == 0) sleepToMidnight();
      // The harvest has not been synced yet, so the server answers with an older count, or with
      // that of a new day. The client must not lose its unsent picks over it.
      hub.LoadWhatWasPaid();
    }
    hub.SyncMushroomData();
    EXPECT_EQ(Coins() - before, gold.GetItemNum());
    sleepToMidnight();
    hub.LoadWhatWasPaid();
  }
}

TEST_F(MushroomGameTest, TheServerPaysNobodyForWhatCannotStandThere) {
  const int before = Coins();
  // Writes a key directly, past the client's rules, and returns the server's code, where 0 means
  // accepted.
  const auto set = [&](const std::string& key, const std::string& value) {
    ws::PlayDataActionReq request({.gameplayid = kMushroomGame});
    *request.add_dataactionlist() = ws::DataAction({.key = key, .value = value});
    return anna.game.Ask("gameplay.data.action", request).code;
  };
  // Each sweep gets a new number, refused ones too, so that none looks like an earlier one told
  // again.
  auto sweep = [&, number = 0](std::vector<int> places, std::vector<int> kinds) mutable {
    return set("Sweep", ToJson(MushroomSweep{++number, std::move(places), std::move(kinds)}));
  };
  const auto kindAt = [&](int slot) { return rules.GetMushroomModelDic()[size_t(slot)].Id; };
  const int kind = kindAt(0), other = kindAt(8);
  for (const auto& [key, value] : std::vector<std::pair<std::string, std::string>>{
           {"Handbook7", R"({"MushroomId":10,"Num":1,"isNew":true})"},
           {"Handbook11", R"({"MushroomId":11,"Num":1,"isNew":true})"},
           {"Handbook7", "many"},
           {"slot27", R"({"SlotId":27,"MushroomId":1,"MushroomState":2,"LastStateChangeTimeStamp":5})"},
           {"slot1", R"({"SlotId":2,"MushroomId":1,"MushroomState":2,"LastStateChangeTimeStamp":5})"},
           {"slot8", ToJson(MushroomSavedData{8, kind, 2, 5})},  // of another kind than before
           {"Sweep", "all"},
           {"coins", "1000"}})
    EXPECT_NE(set(key, value), 0) << key << " " << value;
  EXPECT_NE(sweep({}, {}), 0);
  EXPECT_NE(sweep({0, 1}, {kind}), 0);
  EXPECT_NE(sweep({0, 0}, {kind, kind}), 0) << "twice";
  EXPECT_NE(sweep({0, 2}, {kind, kind}), 0) << "no neighbours";
  EXPECT_NE(sweep({7, 8}, {other, kind}), 0) << "something else stands there";
  EXPECT_NE(sweep({27}, {kind}), 0);
  EXPECT_NE(sweep({0}, {10}), 0) << "nobody has found it yet";
  // Accepted but without effect: the sweeps below are still paid for no more than 96 mushrooms.
  EXPECT_EQ(set("RewardCount", "-5000"), 0);
  EXPECT_EQ(set("Handbook1", R"({"MushroomId":1,"Num":500,"isNew":false})"), 0) << "it keeps its own number";
  EXPECT_EQ(Coins(), before);
  // All hundred are accepted, but at 4 mushrooms each the 96 of a day are used up after 24. Each
  // pays 6 coins, so 144 in all.
  for (int round = 0; round < 100; ++round) EXPECT_EQ(sweep({0, 1, 2, 3}, {kind, kind, kind, kind}), 0);
  EXPECT_EQ(Coins() - before, 24 * (1 + 1 + 2 + 2)) << "those of a day";
  EXPECT_EQ(PickedOnServer(kind), 96);
}

TEST_F(MushroomGameTest, ADaysMushroomsAreWorthAboutTheSameWorkAtEachLevel) {
  for (const int level : {8, 9, 13}) {
    SecondPlayer ben(server, level);
    const int before = server::CountItem(ben.player, kCoinKey);
    // Ten sweeps of 9 make 90 and the eleventh goes past 96, so the whole day's pay is reached.
    for (int sweep = 1; sweep <= 11; ++sweep) {
      ws::PlayDataActionReq harvest({.gameplayid = kMushroomGame});
      *harvest.add_dataactionlist() = ws::DataAction(
          {.key = "Sweep",
           .value = ToJson(MushroomSweep{sweep, {0, 1, 2, 3, 4, 5, 6, 7, 8}, std::vector<int>(9, 1)})});
      ASSERT_EQ(ben.game.Ask("gameplay.data.action", harvest).code, 0);
    }
    const int coins = server::CountItem(ben.player, kCoinKey) - before;
    // The coins of a day must be worth between 7 and 9.4 minutes of what a player of that level
    // earns.
    EXPECT_NEAR(coins / double(EarnedAMinute(level)), 8.2, 1.2) << "at level " << level;
  }
}

TEST_F(MushroomGameTest, AKindComesAsSoonAsEnoughWerePickedForIt) {
  for (const auto& [id, kind] : Run::Get<MushRoomConfDataManager>().UnlockConfs) {
    // Grants just the number needed and forgets the kind itself, so the next harvest is the moment
    // it may first appear.
    hub.handbookDic[kind.NeedMushroomId] = {kind.NeedMushroomId, kind.NeedNumber};
    hub.handbookDic.erase(id);
    // Picks the neighbouring slot if this one already bears the kind, so as not to remove what is
    // counted next.
    rules.HarvestMushroom(rules.GetMushroomModelDic()[13].Id == id ? 12 : 13);
    EXPECT_GT(std::ranges::count(rules.GetMushroomModelDic(), id, &MushroomModel::Id), 0) << id;
    hub.handbookDic[id] = {id, 1};
    Wait(10);
  }
}

TEST_F(MushroomGameTest, EachLevelIsSoldOnceAndStays) {
  const auto buy = [&](int level) {
    return anna.game
        .Ask("gameplay.exchange",
             ws::PlayDataExchangeReq({.gameplayid = kMushroomGame,
                                      .exchangeid = EquipmentOffer{int(EquipmentType::Light), level}.Id()}))
        .code;
  };
  // Level 2 has not been bought yet, so level 3 is refused whatever the player owns.
  EXPECT_NE(buy(3), 0) << "one after the other";
  server.realm.Do([&] { server::GiveItems(anna.player, {{kCoinKey, 1000}}); });
  const int before = Coins();
  for (const int level : {2, 3}) {
    EXPECT_EQ(buy(level), 0);
    EXPECT_NE(buy(level), 0);
  }
  hub.Load();
  auto& equipment = Run::Get<EquipmentManager>();
  // The levels come from the server through Load, as the client itself bought nothing. Equipment
  // without a purchase stands at 1.
  EXPECT_EQ(equipment.GetEquipmentLevelByEquipmentType(EquipmentType::Light), 3);
  EXPECT_EQ(equipment.GetEquipmentLevelByEquipmentType(EquipmentType::Humidifier), 1);
  EXPECT_EQ(Coins(), before - 50 - 150);
}

TEST_F(MushroomGameTest, EquipmentCostsGoldAndHasAnEnd) {
  auto& equipment = Run::Get<EquipmentManager>();
  // One short of the 50 that level 2 costs.
  gold.AddItem(49);
  EXPECT_FALSE(equipment.UpgradeEquipment(EquipmentType::Light));
  gold.AddItem(2000);
  for (int level = 2; level <= 4; ++level) EXPECT_TRUE(equipment.UpgradeEquipment(EquipmentType::Light));
  const int left = gold.GetItemNum();
  // Level 4 is the last. The gold would have to stay untouched by the refusal, which is checked
  // next.
  EXPECT_FALSE(equipment.UpgradeEquipment(EquipmentType::Light));
  EXPECT_EQ(gold.GetItemNum(), left);
}

TEST_F(MushroomGameTest, AsManyShineAsTheLightPromisesAndNoFindMakesThemRarer) {
  constexpr int kDrawn = 6000;
  Run::Get<Random>().seed(1);
  auto& equipment = Run::Get<EquipmentManager>();
  // Keeps the last promise between calls, and each call must find a smaller one. So the order of
  // the checks below matters: every step has to make shining ones more frequent.
  auto check = [&, promised = INT32_MAX](const char* what) mutable {
    int shining = 0;
    const auto known = hub.handbookDic;  // what is picked here finds no new kinds
    for (int drawn = 0; drawn < kDrawn; ++drawn) {
      // After each 27 drawn the bed is picked and grown anew. The day's count is reset, or the
      // limit would stop the growth after a few beds.
      if (drawn % 27 == 0) {
        hub.rewardCount = 0;
        Harvest();
        hub.handbookDic = known;
        Wait(120);
      }
      shining += MushroomPath::IsPrecious(ValueOf(rules.GetMushroomModelDic()[size_t(drawn % 27)].Id));
    }
    const int oneIn = rules.PreciousOneIn(equipment.GetLightEffectDic());
    // A fifth either way is allowed: a promise of one in 10 passes if between 8 and 12 were drawn
    // for each shining one.
    EXPECT_NEAR(double(kDrawn) / shining, oneIn, 0.2 * oneIn) << what;
    EXPECT_LT(oneIn, std::exchange(promised, oneIn)) << what;
  };
  for (const int known : {1, 3, 4, 5, 6, 9}) hub.handbookDic[known] = {known, 1};
  check("at first");
  gold.AddItem(2000);
  while (equipment.UpgradeEquipment(EquipmentType::Light)) check("a better light");
  // Each pair raises the picks of one kind to 100 and marks the kind that follows from it as
  // found, so the new one joins the draw.
  for (const auto& [known, found] : {std::pair(5, 7), std::pair(6, 8), std::pair(8, 10)}) {
    hub.handbookDic[known] = {known, 100};
    hub.handbookDic[found] = {found, 1};
    check("a new kind");
  }
}

}  // namespace
}  // namespace game
