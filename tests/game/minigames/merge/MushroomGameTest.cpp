// The mushrooms' rules and content, played by a bot against the server, which keeps the bed and pays.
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
        Subscribe<MushroomHarvested>([this](const MushroomHarvested& event) { paid += event.isPaid; });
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
        for (const EquipmentType type : {EquipmentType::Light, EquipmentType::Humidifier}) {
          const int cost = equipment.GetEquipmentUpgradeCostByEquipmentType(type);
          if (equipment.UpgradeEquipment(type)) spent += cost;
        }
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
  EXPECT_GE(mostOfADay, 140);
  EXPECT_LE(mostOfADay, 149) << "the day's limit, and the first of a kind after it";
  EXPECT_EQ(Coins() - before, shown + spent);
  EXPECT_EQ(equipment.GetEquipmentLevelByEquipmentType(EquipmentType::Light), 4);
  for (int kind = 1; kind <= 10; ++kind)
    if (kind != kWitheredMushroom)
      EXPECT_GT(Run::Get<HandbookModel>().GetCollectNumByMushroomId(kind), 0) << kind;
}

// Whoever picks only the longest row, lets the bed grow again, and buys early, has more of a day with it.
// What grows is random: a single level is worth less than two days of the same player differ.
TEST_F(MushroomGameTest, EquipmentPaysForItselfWithinADay) {
  struct Day {
    double gold = 0, minutes = 0;
  };
  auto& equipment = Run::Get<EquipmentManager>();
  struct : MushroomValues {
    void Send(const std::vector<DataAction>&) override {}
  } bed;
  rules.Init(bed);
  const auto playDays = [&](bool isNew, std::optional<EquipmentType> bought) {
    constexpr int kDays = 100;
    Run::Get<Random>().seed(1);
    Day mean;
    for (int day = 0; day < kDays; ++day) {
      equipment = {};
      rules.RecoverEnergy();
      bed.rewardCount = 0;
      bed.row = {};
      bed.handbookDic.clear();
      for (int kind = 1; kind <= 10 && !isNew; ++kind) bed.handbookDic[kind] = {kind, 100};
      gold.ClearItem();
      while (rules.IsCanReward()) {
        std::map<int, std::vector<int>> rows;
        for (const MushroomModel& mushroom : rules.GetMushroomModelDic())
          if (mushroom.CanHarvest()) rows[mushroom.Id].push_back(mushroom.SlotId);
        const auto isShorter = [](const auto& one, const auto& other) {
          return std::pair(one.first >= 9, one.second.size()) <
                 std::pair(other.first >= 9, other.second.size());
        };
        for (const int slot : std::ranges::max_element(rows, isShorter)->second) {
          rules.HarvestMushroom(slot);
          while (bought && equipment.UpgradeEquipment(*bought)) {
          }
        }
        for (; rules.IsGrowing(); Wait(5)) mean.minutes += 5. / 60 / kDays;
      }
      mean.gold += double(gold.GetItemNum()) / kDays;
    }
    return mean;
  };
  for (const bool isNew : {true, false}) {
    const Day without = playDays(isNew, {});
    for (const EquipmentType type : {EquipmentType::Humidifier, EquipmentType::Light}) {
      const Day with = playDays(isNew, type);
      EXPECT_GT(with.gold - without.gold + (without.minutes - with.minutes) * kGoldAMinute, 0)
          << "new: " << isNew << ", equipment " << int(type);
    }
  }
}

TEST_F(MushroomGameTest, WhatGrowsWhileNobodyLooksIsWhatWouldHaveGrown) {
  EXPECT_EQ(Count(MushroomState::Maturity), 27);
  EXPECT_EQ(Harvest(), 27);
  EXPECT_TRUE(rules.IsGrowing());
  hub.SyncMushroomData();

  clock.Sleep(5);
  hub.Load();
  EXPECT_EQ(Count(MushroomState::Maturity), 0);
  clock.Sleep(60);
  hub.Load();
  EXPECT_EQ(Count(MushroomState::Maturity), 27) << "both steps, one after the other";
  EXPECT_FALSE(rules.IsGrowing());
  hub.SyncMushroomData();

  // The first withers 600 seconds after the last was grown, and then one every 600 seconds.
  clock.Sleep(5 * 600);
  hub.Load();
  const int withered = Count(MushroomState::Withered);
  EXPECT_GE(withered, 4);
  EXPECT_LE(withered, 5);
  hub.SyncMushroomData();
  hub.Load();
  EXPECT_EQ(Count(MushroomState::Withered), withered) << "looking again changes nothing";
  clock.Sleep(30 * 86400);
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
  Wait(599);
  EXPECT_EQ(Count(MushroomState::Withered), 0);
  Wait(2);
  EXPECT_EQ(Count(MushroomState::Withered), 1);
}

TEST_F(MushroomGameTest, WithoutEnergyNothingGrowsUntilItIsRecovered) {
  clock.Sleep(GameLogicController::kEnergySeconds - 10);
  EXPECT_EQ(rules.GetEnergyRemainedTime(), 10);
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

TEST_F(MushroomGameTest, TheHandbookKeepsWhatIsPickedAfterTheDaysLimit) {
  const auto& handbook = Run::Get<HandbookModel>();
  const auto picked = [&] {
    int all = 0;
    for (int kind = 1; kind <= 10; ++kind) all += handbook.GetCollectNumByMushroomId(kind);
    return all;
  };
  int count = 0;
  for (int visit = 0; visit < 8; ++visit) {
    count += Harvest();
    hub.SyncMushroomData();
    Wait(60);
    hub.Load();
    EXPECT_EQ(picked(), count);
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
        hub.mushroomSavedDataDic[slot] = {slot, slot % 9 ? 1 : 10, int(MushroomState::Maturity),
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

TEST_F(MushroomGameTest, APreciousOneMayFollowAnother) {
  for (int kind = 1; kind <= 10; ++kind) hub.handbookDic[kind] = {kind, 1000};
  for (int slot = 0; slot < 27; ++slot)
    hub.mushroomSavedDataDic[slot] = {slot, slot ? 1 : 10, int(MushroomState::Maturity), DateUtil::NewDate()};
  Run::Get<Random>().seed(1);
  const auto follows = [&] {
    rules.Init(hub);
    hub.rewardCount = 1;
    hub.row.precious = MushroomRow::kPreciousADay - 2;
    const MushroomSavedData bed = hub.mushroomSavedDataDic[0];
    rules.HarvestMushroom(0);
    hub.mushroomSavedDataDic[0] = bed;
    return rules.GetMushroomModelDic()[0].Id >= 9;
  };
  int tries = 0;
  while (!follows() && tries < 1000) ++tries;
  EXPECT_LT(tries, 1000);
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
           {"slot27", R"({"SlotId":27,"MushroomId":1,"MushroomState":2,"LastStateChangeTimeStamp":5})"},
           {"slot1", R"({"SlotId":2,"MushroomId":1,"MushroomState":2,"LastStateChangeTimeStamp":5})"},
           {"coins", "1000"}})
    EXPECT_NE(set(key, value), 0) << key << " " << value;
  EXPECT_EQ(set("RewardCount", "-5000"), 0);
  for (int i = 1; i <= 200; ++i)
    EXPECT_EQ(set("Handbook1", fmt::format(R"({{"MushroomId":1,"Num":{},"isNew":false}})", i)), 0);
  EXPECT_EQ(Coins() - before, 140 * 2 + 2 * (1 + 2 + 3 + 4 + 5 + 6) + 127 * 7) << "those of a day, all alike";
  EXPECT_EQ(set("Handbook1", R"({"MushroomId":1,"Num":3,"isNew":false})"), 0);
}

TEST_F(MushroomGameTest, NobodyGetsMorePreciousOnesThanADayPays) {
  const auto isPrecious = [](const MushroomModel& mushroom) { return mushroom.Id >= 9; };
  const auto precious = [&] { return std::ranges::count_if(rules.GetMushroomModelDic(), isPrecious); };
  Run::Get<Random>().seed(1);
  while (rules.IsCanReward()) Harvest(), Wait(60);
  const auto before = precious();
  for (int sweep = 0; sweep < 100; ++sweep) Harvest(), Wait(60);
  EXPECT_LE(precious(), before) << "none are to be hoarded for the next day";

  SecondPlayer ben(server);
  const int coins = server::CountItem(ben.player, kCoinKey);
  for (int i = 1; i <= 60; ++i) {
    ws::PlayDataActionReq claim({.gameplayid = kMushroomGame});
    *claim.add_dataactionlist() = ws::DataAction(
        {.key = "Handbook10", .value = fmt::format(R"({{"MushroomId":10,"Num":{},"isNew":false}})", i)});
    ASSERT_EQ(ben.game.Ask("gameplay.data.action", claim).code, 0);
  }
  EXPECT_EQ(server::CountItem(ben.player, kCoinKey) - coins, 4 * 200 + 1 + 1 + 2);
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
  EXPECT_EQ(shown, 2 + 3 + 3);
  EXPECT_EQ(Coins() - before, shown);
}

TEST_F(MushroomGameTest, ADaysMushroomsAreWorthTheSameWorkAtEachLevel) {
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
    EXPECT_NEAR(coins / double(EarnedAMinute(level)), 18.92, 0.05) << "at level " << level;
  }
}

TEST_F(MushroomGameTest, TheServerLendsNoMoreThanAVisitCosts) {
  const ws::PlayDataExchangeReq light({.gameplayid = kMushroomGame, .exchangeid = EquipmentOffer{2, 4}.Id()});
  int bought = 0;
  while (bought < 100 && anna.game.Ask("gameplay.exchange", light).code == 0) ++bought;
  EXPECT_GT(bought, 0);
  EXPECT_LT(bought, 10);
}

TEST_F(MushroomGameTest, EquipmentCostsGoldAndHasAnEnd) {
  auto& equipment = Run::Get<EquipmentManager>();
  gold.AddItem(19);
  EXPECT_FALSE(equipment.UpgradeEquipment(EquipmentType::Light));
  gold.AddItem(1000);
  for (int level = 2; level <= 4; ++level) EXPECT_TRUE(equipment.UpgradeEquipment(EquipmentType::Light));
  const int left = gold.GetItemNum();
  EXPECT_FALSE(equipment.UpgradeEquipment(EquipmentType::Light));
  EXPECT_EQ(gold.GetItemNum(), left);
  EXPECT_EQ(equipment.GetLightEffectDic(), std::pair(20, 46));
}

}  // namespace
}  // namespace game
