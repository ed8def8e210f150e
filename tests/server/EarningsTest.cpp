// What players earn where code decides and no sheet: by the server's own answers, at several levels.
// RECKON=1 build/debug/tests --gtest_filter='Reckoning*' prints it in minutes of the player's work.
#include <gtest/gtest.h>

#include <ranges>

#include "engine/core/Json.h"
#include "game/protocol/Game.h"
#include "game/rules/GameModuleId.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MushroomOffers.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/OrderMaker.h"
#include "server/features/Raccoons.h"
#include "server/features/Rewards.h"
#include "server/features/Visitors.h"
#include "server/features/Workers.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

// Asks a running server for rewards as a client would and turns them into minutes of work, so that
// different deeds and levels can be compared. Where waiting or chance would stand in the way, the
// helpers change the player directly, and they do so inside realm.Do.
class ReckoningOfDeeds : public testing::Test, protected TestServer {
 protected:
  // Minutes of work. Goods count as what the warehouse pays, and what is only sold for gems as those.
  static double Worth(SecondPlayer& who, int item, int count) {
    // The level is read at each call, so the same coins are worth fewer minutes to a player who
    // earns more.
    const double aMinute = game::EarnedAMinute(CountItem(who.player, game::kLevelKey));
    if (item == game::kCoinKey || item == game::kExpKey) return count / aMinute;
    if (item == game::kDiamondKey) return count;
    if (const game::ItemConfData* goods = Data().items.GetOrDefault(item); goods && !goods->sellList.empty())
      return goods->sellList.front().num * count / aMinute;
    // What has no selling price is valued by the shop's offer for it. If 10 pieces cost 5 gems, 4
    // pieces are worth 2 minutes. What isn't offered either counts as 0.
    const auto* offer = game::FindRow(Data().payment.exchangeConfig.exchangeInfo,
                                      &game::ExchangeConfData::exchangeItemId, item);
    return offer ? double(offer->costList.front().num * count) / offer->exchangeItemNum : 0;
  }
  template <class List>
  static double Worth(SecondPlayer& who, const List& items) {
    double minutes = 0;
    for (const auto& item : items) minutes += Worth(who, item.itemid(), item.itemcnt());
    return minutes;
  }

  double AFish(SecondPlayer& who) {
    // A catch depends on luck, so the mean of many casts is taken. The bait for all of them is
    // given beforehand.
    constexpr int kFishing = int(game::GameModuleId::FishingGameId), kBait = 100018, kCasts = 400;
    server.realm.Do([&] { GiveReward(who.player, kBait, kCasts); });
    ws::StartGamePlay cast({.gameplayid = kFishing});
    cast.add_values(kBait);
    double minutes = 0;
    for (int i = 0; i < kCasts; ++i) {
      // A cast takes two requests: the start, which names the bait, and the event, whose answer
      // holds the catch.
      EXPECT_EQ(who.game.Ask("gameplay.start", cast).code, 0);
      const Heard caught =
          who.game.Ask("gameplay.event", ws::GamePlayEvent({.gameplayid = kFishing, .eventid = 1}));
      minutes += Worth(who, caught.As<ws::GamePlayEventResp>().rewards());
    }
    return minutes / kCasts;
  }

  // All of the most usual kind, a log at a time.
  double TheDaysMushrooms(SecondPlayer& who) {
    // The reward isn't read from the answers. The coins are compared before and after, so whatever
    // else the sweeps bring is left out.
    const int coins = CountItem(who.player, game::kCoinKey);
    for (int sweep = 1; sweep <= 10; ++sweep) {
      ws::PlayDataActionReq request({.gameplayid = int(game::GameModuleId::Mushroom)});
      *request.add_dataactionlist() =
          ws::DataAction({.action = ws::SET,
                          .key = "Sweep",
                          .value = engine::ToJson(game::MushroomSweep{
                              sweep, {0, 1, 2, 3, 4, 5, 6, 7, 8}, std::vector<int>(9, 1)})});
      EXPECT_EQ(who.game.Ask("gameplay.data.action", request).code, 0);
    }
    return Worth(who, game::kCoinKey, CountItem(who.player, game::kCoinKey) - coins);
  }

  // What it brings more than the goods are worth, over a round of all who come.
  double AVisitor(SecondPlayer& who) {
    constexpr int kRound = 8;
    double minutes = 0;
    // The loop counts visitors and not hours: it goes on for as many hours as it takes until
    // enough have been served.
    for (int served = 0; served < kRound;) {
      clock.Sleep(kHour);
      Play(1.1);
      // This walks over a copy, because the requests in the loop may change who is waiting.
      for (const auto& [id, order] : std::map(who.player.Get<Visitors>().waiting)) {
        server.realm.Do([&] { GiveItems(who.player, {{order.need.id, order.need.num}}); });
        EXPECT_EQ(who.game.Ask("npc.task.finish", ws::FinishNpcTaskReq({.taskid = id})).code, 0);
        // The goods were given for nothing, but a real player has to make them, so their worth is
        // taken off the reward.
        minutes += Worth(who, order.reward.id, order.reward.num) - Worth(who, order.need.id, order.need.num);
        ++served;
      }
    }
    return minutes / kRound;
  }

  double ARaccoon(SecondPlayer& who) {
    constexpr int kThefts = 200;
    double minutes = 0;
    for (int i = 0; i < kThefts; ++i) {
      // A raccoon that has come home with its loot is written straight into the player's record,
      // so no theft has to be waited for. Each round sets the same entry anew before the reward is
      // asked for.
      server.realm.Do([&] {
        who.player.Edit<Raccoons>().out[1] = {
            .raccoon = 1, .crop = game::kWheat, .state = game::CropStealingState::Success};
      });
      const Heard home = who.game.Ask("npc.get.steal.reward", ws::NpcStealRewardReq({.npcid = 1}));
      minutes += Worth(who, home.As<ws::NpcStealRewardResp>().rewards());
    }
    return minutes / kThefts;
  }

  // Coins alone, of all whom that level can hire, each trained so often. What they find besides is for their
  // own training.
  double ANightsFinds(SecondPlayer& who, int training) {
    // A second call for the same player promotes on top of the first, so the order of the calls
    // matters to the test that compares them.
    server.realm.Do([&] {
      for (const game::NpcDetail& worker : Data().npcs.npcInfo.npcDetail)
        if (RulesOfWorkers().GetNpcLevelConfig(worker.id, 1)->unlockLevel <=
            CountItem(who.player, game::kLevelKey))
          for (int i = 0; i < training; ++i) Promote(who.player, worker.id);
    });
    Play(1.1);
    // The finds are those for players who are away: leave, let eight hours pass, come back, and
    // then read what the server has pushed.
    who.Leave();
    clock.Sleep(8 * kHour);
    who.Enter();
    double minutes = 0;
    for (const auto& found : who.game.Pushes<ws::PushNpcProductInfo>("game.noc.product.info"))
      for (const ws::CommonItemInfo& item : found.offlinerewards())
        if (item.itemid() == game::kCoinKey) minutes += Worth(who, item.itemid(), item.itemcnt());
    return minutes;
  }
};

TEST_F(ReckoningOfDeeds, NoneIsWorthLessAndLessToWhoRises) {
  constexpr int kFirst = 5, kVisitorsCome = 6;
  std::map<std::string, std::map<int, double>> minutes;  // by level
  for (const int level : {kFirst, 12, 20, 30}) {
    SecondPlayer anna(server, level);
    minutes["a fish"][level] = AFish(anna);
    minutes["the day's mushrooms"][level] = TheDaysMushrooms(anna);
    // Below that level there is no entry at all, so the row of the visitors begins with level 12.
    if (level >= kVisitorsCome) minutes["a visitor"][level] = AVisitor(anna);
    minutes["a raccoon's way"][level] = ARaccoon(anna);
    minutes["workers' coins of a night"][level] = ANightsFinds(anna, 1);
    minutes["the same, well trained"][level] = ANightsFinds(anna, 4);
    EXPECT_GT(minutes["the same, well trained"][level], 2 * minutes["workers' coins of a night"][level])
        << "training is dear";
  }
  for (auto& [source, worth] : minutes) {
    // The map is sorted by level, so this is the lowest level with an entry. Later ones may fall
    // to half of it, but no further.
    const double first = worth.begin()->second;
    EXPECT_GT(first, 0) << source;
    for (const auto& [level, now] : worth) EXPECT_GE(now, first / 2) << source << " at level " << level;
    // Reading a level that has no entry adds one with 0. So the printing has to stay behind the
    // checks, or visitors would fail at the first level.
    if (std::getenv("RECKON"))
      fmt::print("{:30}{:8.2f}{:8.2f}{:8.2f}{:8.2f}\n", source, worth[kFirst], worth[12], worth[20],
                 worth[30]);
  }
}

// What the chests of two weeks hold, a quarter of an hour each evening, and what grows again each day.
TEST_F(ReckoningOfDeeds, AnEveningInEachSmallGameBringsAboutAsMuch) {
  using enum game::GameModuleId;
  constexpr int kLevel = 12, kEvenings = 14;
  constexpr std::pair<game::GameModuleId, int> kStars[] = {{Match, 26}, {HuaRongDao, 32}, {Merge, 600}};
  SecondPlayer anna(server, kLevel);
  // The mushrooms are already those of one day. The chests below are summed over all evenings and
  // divided by their number, so that both are minutes for one evening.
  std::map<std::string, double> minutes{{"mushroom house", TheDaysMushrooms(anna)}};
  for (const auto& [id, stars] : kStars)
    for (const auto& chest : Data().gamePlay.playChestConfigList)
      if (chest.gamePlayId == int(id) && chest.needPoints <= stars * kEvenings)
        for (const game::ItemConf& reward : game::WorthAt(kLevel, chest.rewardList))
          minutes[fmt::format("game {}", int(id))] += Worth(anna, reward.id, reward.num) / kEvenings;
  if (std::getenv("RECKON"))
    for (const auto& [source, worth] : minutes) fmt::print("{:30}{:8.2f}\n", source, worth);
  const auto [least, most] = std::ranges::minmax(minutes | std::views::values);
  EXPECT_LT(most, 2 * least);
}

// Its island is as large for everybody. Only the orders grow.
TEST_F(ReckoningOfDeeds, AnOrderBringsAboutAsMuchPowerForTheExpeditionAtEachLevel) {
  constexpr int kOrders = 50;
  std::map<int, double> power;  // of one order, by level
  for (const int level : {12, 20, 30}) {
    SecondPlayer anna(server, level);
    server.realm.Do([&] {
      for (int i = 0; i < kOrders; ++i)
        power[level] += double(OrderMaker(anna.player).PlaneForPower().rewards.front().num) / kOrders;
    });
    // The tolerance is as large as the value itself. If an order at level 12 brings 40, the others
    // may bring from 0 to 80.
    EXPECT_NEAR(power[level], power[12], power[12]) << "at level " << level;
  }
}

// By that measure friends know what a deed for the other is worth.
TEST_F(ReckoningOfDeeds, GoodsAreAsMuchWorkAsOrdersPayFor) {
  constexpr int kOrders = 200;
  for (const int level : {8, 12, 20, 30, 45}) {
    SecondPlayer anna(server, level);
    double work = 0, paid = 0;  // seconds
    server.realm.Do([&] {
      for (int i = 0; i < kOrders; ++i) {
        std::vector<game::ItemConf> goods;
        int coins = 0;
        // The same goods are valued in two ways: by the warehouse's price for WorkInGoods, and as
        // a list for what an order pays.
        for (const OrderGoods& one : OrderMaker(anna.player).Plane().goods) {
          goods.push_back({one.item, one.count});
          coins += Data().items.GetOrDefault(one.item)->sellList.front().num * one.count;
        }
        work += game::WorkInGoods(level, coins);
        // The pay is a percentage, and 60 turns minutes into seconds. Goods worth 500 in orders at
        // a pay of 120 bring 600 coins; at 100 coins a minute that is 360 seconds.
        paid += 60 * WorthInOrders(goods) * OrderRulesOf(anna.player).pay / 100 / game::EarnedAMinute(level);
      }
    });
    if (std::getenv("RECKON")) fmt::print("level {}: {:.2f}\n", level, work / paid);
    // The sums over all orders are compared, not single orders, so large orders weigh more and a
    // few odd ones do no harm.
    EXPECT_NEAR(work / paid, 1, 0.2) << "at level " << level;
  }
}

}  // namespace
}  // namespace server
