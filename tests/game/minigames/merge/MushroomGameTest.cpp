// The mushrooms' rules and content, played by a bot against the server, which keeps the bed and pays.
#include <numeric>

#include "engine/core/EventBus.h"
#include "engine/core/Files.h"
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
#include "game/shell/time/DateUtil.h"
#include "server/Calendar.h"
#include "server/features/Items.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace game {
namespace {

constexpr int kMushroomGame = int(GameModuleId::Mushroom);

// The hub, on the connection of a test.
class ConnectedHub : public MushroomValues {
 public:
  explicit ConnectedHub(SecondPlayer& player) : player_(player) {}

  void Load() {
    ws::PlayDataFindReq request({.gameplayid = kMushroomGame});
    for (const char* key : {"RewardCount", "WiltCountdown", "Row"}) request.add_keys(key);
    for (const char* key : {"Equipment1", "Equipment2"}) request.add_keys(key);
    for (int slot = 0; slot < 27; ++slot) request.add_keys(fmt::format("slot{}", slot));
    for (int kind = 0; kind <= 10; ++kind) request.add_keys(fmt::format("Handbook{}", kind));
    SaveMushroomData(
        PlayValues::PairsOf(player_.game.Ask("gameplay.data.find", request).As<ws::PlayDataFindResp>()));
  }
  void LoadWhatWasPaid() {
    ws::PlayDataFindReq request({.gameplayid = kMushroomGame});
    for (const char* key : {"RewardCount", "Row"}) request.add_keys(key);
    SaveMushroomData(
        PlayValues::PairsOf(player_.game.Ask("gameplay.data.find", request).As<ws::PlayDataFindResp>()));
  }
  void SendAgain() { EXPECT_EQ(player_.game.Ask("gameplay.data.action", last_).code, 0); }

 protected:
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
  MushroomGameTest() {
    Run::Get<MushRoomConfDataManager>().LoadAllConfig(Files::Project("server/content/mushroom"));
    Run::Get<BuildDataManager>().isGetGameConfigResp = true;
    hub.Load();
    rules.InitFirstData();
    harvests_ =
        Subscribe<MushroomHarvested>([this](const MushroomHarvested& event) { paid += event.gold > 0; });
  }

  int Count(MushroomState state) const {
    return int(std::ranges::count(rules.GetMushroomModelDic(), state, &MushroomModel::mushroomState));
  }
  void Wait(double seconds) {
    clock.Sleep(seconds);
    rules.Advance();
  }
  // Picks every mushroom that is ripe. Returns how many those were.
  int Harvest() {
    int count = 0;
    for (int slot = 0; slot < 27; ++slot) {
      if (rules.GetMushroomModelDic()[size_t(slot)].CanHarvest()) {
        rules.HarvestMushroom(slot);
        ++count;
      }
    }
    return count;
  }
  // The mushroom bed as it is saved, without the times.
  std::string Bed() const {
    std::string text;
    for (const MushroomModel& mushroom : rules.GetMushroomModelDic())
      text += fmt::format("{}/{} ", mushroom.Id, int(mushroom.mushroomState));
    return text;
  }
  int Coins() const { return server::CountItem(anna.player, kCoinKey); }
  static int ValueOf(int kind) { return Run::Get<MushRoomConfDataManager>().FindMushroom(kind)->Value; }

  LogCapture log;
  SecondPlayer anna{server};
  ConnectedHub hub{anna};
  GameLogicController& rules = Run::Get<GameLogicController>();
  ItemManager& gold = Run::Get<ItemManager>();
  int paid = 0;  // harvests

 private:
  Subscription harvests_;
};

TEST_F(MushroomGameTest, WithinTwoWeeksABotFindsEveryKindAndIsPaidForWhatItPicks) {
  Run::Get<Random>().seed(1);
  auto& equipment = Run::Get<EquipmentManager>();
  const int before = Coins();
  int shown = 0, spent = 0, mostOfADay = 0;
  for (int day = 0; day < 14; ++day) {
    clock.Sleep(double(server::kDays.End(server::kDays.Current()) - server::Now()));
    hub.Load();
    const int paidBefore = paid;
    for (int visit = 0; visit < 3; ++visit) {
      for (int round = 0; round < 3; ++round) {
        Harvest();
        const int cost = equipment.GetEquipmentUpgradeCostByEquipmentType(EquipmentType::Light);
        if (equipment.UpgradeEquipment(EquipmentType::Light)) spent += cost;
        Wait(300);
      }
      shown += gold.GetItemNum();
      gold.ClearItem();
      hub.SyncMushroomData();
      for (const MushroomModel& mushroom : rules.GetMushroomModelDic()) ASSERT_GT(mushroom.Id, 0);
      Wait(3600);
      hub.Load();
    }
    mostOfADay = std::max(mostOfADay, paid - paidBefore);
  }
  EXPECT_EQ(mostOfADay, 54);
  EXPECT_EQ(Coins() - before, shown + spent);
  for (int kind = 1; kind <= 10; ++kind)
    if (kind != kWitheredMushroom)
      EXPECT_GT(Run::Get<HandbookModel>().GetCollectNumByMushroomId(kind), 0) << kind;
}

// Two weeks of evenings in which all that is paid is picked. All buy equipment as soon as they can.
TEST_F(MushroomGameTest, WhoeverPlansTheirRowsEarnsMoreThanWhoTakesKindAfterKind) {
  struct : MushroomValues {
    void Send(const std::vector<DataAction>&) override {}
  } bed;
  auto& equipment = Run::Get<EquipmentManager>();
  const auto ripe = [&] {
    std::map<int, std::vector<int>> places;  // by kind
    for (const MushroomModel& mushroom : rules.GetMushroomModelDic())
      if (mushroom.CanHarvest()) places[mushroom.Id].push_back(mushroom.SlotId);
    return places;
  };
  const auto pick = [&](const std::vector<int>& places) {
    for (const int place : places) rules.HarvestMushroom(place);
  };
  const auto sweep = [&] {
    for (int slot = 0; slot < 27; ++slot)
      if (rules.GetMushroomModelDic()[size_t(slot)].CanHarvest()) rules.HarvestMushroom(slot);
  };
  const auto takeKindAfterKind = [&] {
    std::map<int, std::vector<int>> kinds = ripe();
    while (!kinds.empty()) {
      const auto most =
          std::ranges::max_element(kinds, {}, [](const auto& kind) { return kind.second.size(); });
      pick(most->second);
      kinds.erase(most);
    }
  };
  // Goes on with the row while it can, and else lets what shines lead it to the next kind: cheap ones make it
  // long, then come the dear ones, and what shines ends it.
  const auto plan = [&] {
    std::map<int, std::vector<int>> kinds = ripe();
    std::vector<int> shining;
    std::erase_if(kinds, [&](const auto& kind) {
      if (!MushroomRow::IsPrecious(ValueOf(kind.first))) return false;
      shining.insert(shining.begin(), kind.second.begin(), kind.second.end());
      return true;
    });
    const int left = rules.GetRewardLimit() - rules.GetRewardedToday();
    if (left <= std::ssize(shining)) return pick(shining);
    if (const auto same = kinds.find(bed.row.kind); same != kinds.end()) return pick(same->second);
    if (!shining.empty() && bed.row.kind != 0) pick({shining.back()});
    const bool isLong = MushroomRow::Times(bed.row.length + 4) == MushroomRow::Times(100);
    const auto next = std::ranges::max_element(kinds, {}, [&](const auto& kind) {
      return std::min(int(kind.second.size()), left) * (isLong ? ValueOf(kind.first) : 1);
    });
    if (next != kinds.end()) pick(next->second);
  };
  struct Fortnight {
    std::vector<int> gold;  // of each evening
    int complete = 0;       // evenings until there was no more to buy
  };
  const auto play = [&](const std::function<void()>& pickSome) {
    Run::Get<Random>().seed(1);
    Fortnight played;
    bed.handbookDic.clear();
    bed.mushroomSavedDataDic.clear();
    equipment = {};
    rules = {};
    rules.Init(bed);
    rules.InitFirstData();
    for (int day = 0; day < 14; ++day) {
      bed.rewardCount = 0;
      bed.row.BeginDay();
      rules.RecoverEnergy();
      gold.ClearItem();
      while (rules.IsCanReward()) {
        pickSome();
        for (const EquipmentType type : kEquipmentTypes)
          while (equipment.UpgradeEquipment(type)) {
          }
        while (rules.IsGrowing()) Wait(5);
      }
      played.gold.push_back(bed.row.gold);
      played.complete += equipment.GetLowestUpgradeCost() > 0;
      Wait(86400);
    }
    return played;
  };
  const auto evening = [](const Fortnight& played) {
    return std::accumulate(played.gold.begin(), played.gold.end(), 0) / double(played.gold.size()) /
           kGoldAMinute;
  };
  const Fortnight careless = play(sweep), tidy = play(takeKindAfterKind), thoughtful = play(plan);
  if (std::getenv("RECKON"))
    for (const Fortnight* played : {&careless, &tidy, &thoughtful})
      fmt::print("{}: {:.1f} minutes' worth an evening, complete after {}\n", fmt::join(played->gold, " "),
                 evening(*played), played->complete);
  EXPECT_GT(evening(tidy), evening(thoughtful) * 0.6);
  EXPECT_LT(evening(tidy), evening(thoughtful) * 0.8);
  EXPECT_LT(evening(careless), evening(thoughtful) * 0.6);
  EXPECT_GT(evening(careless), 4);
  EXPECT_LT(evening(thoughtful), 22);
  EXPECT_GE(thoughtful.complete, 3) << "there is something to save for";
  EXPECT_LE(thoughtful.complete, 7);
}

TEST_F(MushroomGameTest, AlikeOnesInARowPayMoreAndShiningOnesLeadToAny) {
  constexpr int kShines = 10;
  struct Pick {
    int kind, value, gold;
  };
  MushroomRow row;
  for (const auto& [kind, value, gold] : std::vector<Pick>{{1, 1, 1},
                                                           {1, 1, 2},
                                                           {10, kShines, 30},
                                                           {1, 1, 4},
                                                           {1, 1, 5},
                                                           {10, kShines, 60},
                                                           {3, 2, 12},
                                                           {1, 1, 1},
                                                           {3, 2, 2}})
    EXPECT_EQ(row.Pick(kind, value), gold) << kind << " at " << row.length;
  EXPECT_EQ(row.longest, 7);
  const int earned = row.gold;
  row.BeginDay();
  for (int place = 1; place <= 12; ++place) EXPECT_EQ(row.Pick(1, 1), std::min(place, 6));
  EXPECT_LT(row.gold, earned);
  EXPECT_EQ(row.bestDay, earned);
}

TEST_F(MushroomGameTest, WhatGrowsWhileNobodyLooksIsWhatWouldHaveGrown) {
  EXPECT_EQ(Count(MushroomState::Maturity), 27);
  EXPECT_EQ(Harvest(), 27);
  EXPECT_TRUE(rules.IsGrowing());
  hub.SyncMushroomData();

  clock.Sleep(5);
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
  Wait(rules.GetWitheredTime() - 1);
  EXPECT_EQ(Count(MushroomState::Withered), 0);
  Wait(2);
  EXPECT_EQ(Count(MushroomState::Withered), 1);
}

TEST_F(MushroomGameTest, WithoutEnergyNothingGrowsUntilItIsRecovered) {
  clock.Sleep(GameLogicController::kEnergySeconds - 2);
  EXPECT_EQ(rules.GetEnergyRemainedTime(), 2);
  Harvest();
  Wait(3600);
  EXPECT_EQ(rules.GetEnergyRemainedTime(), 0);
  EXPECT_EQ(Count(MushroomState::Maturity), 0);
  rules.RecoverEnergy();
  Wait(3600);
  EXPECT_EQ(Count(MushroomState::Maturity), 27 - Count(MushroomState::Withered));
  EXPECT_FALSE(rules.IsGrowing());
}

TEST_F(MushroomGameTest, AHarvestThatIsToldTwiceIsPaidOnce) {
  const int before = Coins();
  Harvest();
  const int earned = gold.GetItemNum();
  hub.SyncMushroomData();
  const std::string bed = Bed();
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
  for (const int count : {27, 54, 54}) {
    Harvest();
    hub.SyncMushroomData();
    Wait(120);
    hub.Load();
    EXPECT_EQ(picked(), count);
    EXPECT_EQ(Count(MushroomState::Maturity), 27);
  }
  EXPECT_FALSE(rules.IsCanReward());
}

// The server may tell what it has paid before it has heard of everything, and midnight may come.
TEST_F(MushroomGameTest, EveryHarvestThatIsPromisedIsPaid) {
  const int before = Coins();
  const auto sleepToMidnight = [this] {
    clock.Sleep(double(server::kDays.End(server::kDays.Current()) - server::Now()));
  };
  for (const bool isMidnight : {false, true}) {
    for (int round = 0; round < 3; ++round) {
      for (int slot = 0; slot < 27; ++slot)
        hub.mushroomSavedDataDic[slot] = {slot, slot % 9 ? 1 : 9, int(MushroomState::Maturity),
                                          DateUtil::NewDate()};
      rules.Init(hub);
      Harvest();
      if (isMidnight && round == 0) sleepToMidnight();
      hub.LoadWhatWasPaid();
    }
    hub.SyncMushroomData();
    EXPECT_EQ(Coins() - before, gold.GetItemNum());
    sleepToMidnight();
    hub.LoadWhatWasPaid();
  }
}

TEST_F(MushroomGameTest, TheServerPaysNobodyForWhatCannotGrow) {
  const int before = Coins();
  const auto set = [&](const std::string& key, const std::string& value) {
    ws::PlayDataActionReq request({.gameplayid = kMushroomGame});
    *request.add_dataactionlist() = ws::DataAction({.key = key, .value = value});
    return anna.game.Ask("gameplay.data.action", request).code;
  };
  for (const auto& [key, value] : std::vector<std::pair<std::string, std::string>>{
           {"Handbook7", R"({"MushroomId":10,"Num":1,"isNew":true})"},
           {"Handbook0", R"({"MushroomId":0,"Num":1,"isNew":true})"},
           {"Handbook11", R"({"MushroomId":11,"Num":1,"isNew":true})"},
           {"Handbook7", "many"},
           {"Handbook10", R"({"MushroomId":10,"Num":1,"isNew":true})"},
           {"Handbook1", R"({"MushroomId":1,"Num":2,"isNew":true})"},
           {"slot27", R"({"SlotId":27,"MushroomId":1,"MushroomState":2,"LastStateChangeTimeStamp":5})"},
           {"slot1", R"({"SlotId":2,"MushroomId":1,"MushroomState":2,"LastStateChangeTimeStamp":5})"},
           {"coins", "1000"}})
    EXPECT_NE(set(key, value), 0) << key << " " << value;
  EXPECT_EQ(set("RewardCount", "-5000"), 0);
  for (int i = 1; i <= 200; ++i)
    EXPECT_EQ(set("Handbook1", fmt::format(R"({{"MushroomId":1,"Num":{},"isNew":false}})", i)), 0);
  EXPECT_EQ(Coins() - before, 15 + 49 * 6) << "those of a day, all alike";
  EXPECT_EQ(set("Handbook1", R"({"MushroomId":1,"Num":3,"isNew":false})"), 0);
}

TEST_F(MushroomGameTest, ARowGoesOnAfterASignIn) {
  const int before = Coins();
  int shown = 0;
  for (int visit = 0; visit < 3; ++visit) {
    for (int slot = 0; slot < 27 && gold.GetItemNum() == 0; ++slot)
      if (rules.GetMushroomModelDic()[size_t(slot)].Id == 1) rules.HarvestMushroom(slot);
    shown += gold.GetItemNum();
    gold.ClearItem();
    hub.SyncMushroomData();
    hub.row = {};
    hub.Load();
  }
  EXPECT_EQ(shown, 1 + 2 + 3);
  EXPECT_EQ(Coins() - before, shown);
}

TEST_F(MushroomGameTest, ADaysMushroomsAreWorthAboutTheSameWorkAtEachLevel) {
  for (const int level : {8, 9, 13}) {
    SecondPlayer ben(server, level);
    const int before = server::CountItem(ben.player, kCoinKey);
    for (int i = 1; i <= 140; ++i) {
      ws::PlayDataActionReq harvest({.gameplayid = kMushroomGame});
      *harvest.add_dataactionlist() = ws::DataAction(
          {.key = "Handbook1", .value = fmt::format(R"({{"MushroomId":1,"Num":{},"isNew":false}})", i)});
      ASSERT_EQ(ben.game.Ask("gameplay.data.action", harvest).code, 0);
    }
    const int coins = server::CountItem(ben.player, kCoinKey) - before;
    EXPECT_NEAR(coins / double(EarnedAMinute(level)), 9.5, 1.2) << "at level " << level;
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
  EXPECT_NE(buy(3), 0) << "one after the other";
  server.realm.Do([&] { server::GiveItems(anna.player, {{kCoinKey, 1000}}); });
  const int before = Coins();
  for (const int level : {2, 3}) {
    EXPECT_EQ(buy(level), 0);
    EXPECT_NE(buy(level), 0);
  }
  hub.Load();
  auto& equipment = Run::Get<EquipmentManager>();
  EXPECT_EQ(equipment.GetEquipmentLevelByEquipmentType(EquipmentType::Light), 3);
  EXPECT_EQ(equipment.GetEquipmentLevelByEquipmentType(EquipmentType::Humidifier), 1);
  EXPECT_EQ(Coins(), before - 50 - 150);
}

TEST_F(MushroomGameTest, EquipmentCostsGoldAndHasAnEnd) {
  auto& equipment = Run::Get<EquipmentManager>();
  gold.AddItem(49);
  EXPECT_FALSE(equipment.UpgradeEquipment(EquipmentType::Light));
  gold.AddItem(2000);
  for (int level = 2; level <= 4; ++level) EXPECT_TRUE(equipment.UpgradeEquipment(EquipmentType::Light));
  const int left = gold.GetItemNum();
  EXPECT_FALSE(equipment.UpgradeEquipment(EquipmentType::Light));
  EXPECT_EQ(gold.GetItemNum(), left);
}

TEST_F(MushroomGameTest, AsManyShineAsTheLightPromisesAndNoFindMakesThemRarer) {
  constexpr int kDrawn = 6000;
  Run::Get<Random>().seed(1);
  auto& equipment = Run::Get<EquipmentManager>();
  auto check = [&, promised = INT32_MAX](const char* what) mutable {
    int shining = 0;
    for (int drawn = 0; drawn < kDrawn; ++drawn) {
      hub.rewardCount = 0;
      rules.HarvestMushroom(drawn % 27);  // what grows next is drawn at once
      shining += MushroomRow::IsPrecious(ValueOf(rules.GetMushroomModelDic()[size_t(drawn % 27)].Id));
    }
    const int oneIn = rules.PreciousOneIn(equipment.GetLightEffectDic());
    EXPECT_NEAR(double(kDrawn) / shining, oneIn, 0.2 * oneIn) << what;
    EXPECT_LT(oneIn, std::exchange(promised, oneIn)) << what;
  };
  check("at first");
  gold.AddItem(2000);
  while (equipment.UpgradeEquipment(EquipmentType::Light)) check("a better light");
  for (const int known : {5, 6, 8}) {
    hub.handbookDic[known] = {known, 100};
    check("a new kind");
  }
}

}  // namespace
}  // namespace game
