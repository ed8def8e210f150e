// What midnight, an event's end and a season's end do to what a player has.
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Worth.h"
#include "server/Server.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "server/features/LiveEvents.h"
#include "server/features/Mail.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"
#include "server/features/SeasonPass.h"
#include "server/features/Tasks.h"

namespace server {
namespace {

// Moves one player of a bare server through days and seasons by setting the clock, with no client.
// Sleep() advances the clock by whole days and then renews the player's periods, so what is due at
// midnight or at a season's end happens inside that call. Tests change the player within the
// realm, sleep, and read tasks, items and mail afterwards. A season here lasts 28 days from the
// start, which is why the sleeps of a test add up to that number.
class SeasonsCalendarTest : public testing::Test {
 protected:
  SeasonsCalendarTest() {
    engine::Run::Get<engine::Clock>().SetUtc(kEpoch + kHour);
    server.realm.Do([&] { id = server.accounts.MakeGuest().player; });
    server.realm.Do([&] { GiveReward(Farmer(), game::kExpKey, 20'000); });
    Sleep(0);
  }
  Player& Farmer() { return server.realm.GetPlayer(id); }
  void Sleep(int days) {
    engine::Run::Get<engine::Clock>().Sleep(days * kDay);
    RenewPeriods(Farmer());
  }

  // Declared before the server, so it is built first and destroyed last; the server has it around
  // for its whole life.
  engine::Run run;
  Server server;
  int id = 0;
};

TEST_F(SeasonsCalendarTest, MidnightRenewsTheDailyTasksAndTheSeasonsEndThePass) {
  constexpr int kDailyCorn = 5, kHarvestChallenge = 101, kPointsForAll = 1800;
  server.realm.Do([&] {
    GiveRewards(Farmer(), ItemCounts{{game::kGoldenPassKey, 1}, {game::kGoldenPassScoreKey, kPointsForAll}});
    Did(Farmer(), {Verb::Harvested, engine::Run::Get<Content>().sheets.names.Get("corn"), 9});
  });
  ASSERT_EQ(Farmer().Get<SeasonPass>().progress.at(kDailyCorn), 9);

  // The same 9 ears count for a daily task and for a challenge. Midnight drops the daily entry and
  // leaves the challenge, the premium pass and the points.
  Sleep(1);
  EXPECT_EQ(Farmer().Get<SeasonPass>().progress, (std::map<int, int>{{kHarvestChallenge, 9}}));
  EXPECT_TRUE(Farmer().Get<SeasonPass>().isPremium);
  EXPECT_EQ(CountItem(Farmer(), game::kGoldenPassScoreKey), kPointsForAll);

  const size_t letters = MailOf(Farmer()).size();
  // With the day already slept this makes 28, the end of the season. The letters are counted just
  // before, so exactly one may be added.
  Sleep(27);
  ASSERT_EQ(MailOf(Farmer()).size(), letters + 1) << "what was earned and not claimed comes by letter";
  const auto letter = MailOf(Farmer()).back();
  EXPECT_GT(letter.rewardinfo_size(), 0);
  for (const auto& reward : letter.rewardinfo()) {
    const game::ItemType type = game::TypeOfItem(reward.itemid());
    EXPECT_TRUE(type != game::ItemType::Buff && type != game::ItemType::BpBuffType)
        << reward.itemid() << " has ended with the season";
  }
  EXPECT_TRUE(Farmer().Get<SeasonPass>().progress.empty());
  EXPECT_FALSE(Farmer().Get<SeasonPass>().isPremium);
  EXPECT_EQ(CountItem(Farmer(), game::kGoldenPassScoreKey), 0);
}

TEST_F(SeasonsCalendarTest, APlaceInAWorkshopComesAlsoToWhoeverLeavesItUnclaimed) {
  constexpr int kBakery = 1, kPointsForThePlace = 330;
  const int unit = engine::Run::Get<Content>().sheets.names.Get("bakery");
  // Asks anew at each call, so it gives the number before and after the season's end.
  const auto places = [&] { return EditProducts(Farmer(), Now()).at(kBakery).slotCount; };
  for (const bool hasBoughtAll : {false, true}) {
    server.realm.Do([&] {
      Farmer().Edit<Island>().buildings[kBakery].unit = unit;
      // Runs only in the second round, where the workshop has been widened 20 times before the
      // pass adds its place.
      for (int i = 0; hasBoughtAll && i < 20; ++i) AddPlaces(Farmer(), unit, 0);
      GiveRewards(Farmer(),
                  ItemCounts{{game::kGoldenPassKey, 1}, {game::kGoldenPassScoreKey, kPointsForThePlace}});
    });
    const int before = places();
    // Nobody claims the reward, so the season's end has to hand it over. It also ends the pass,
    // and the second round therefore gives pass and points again.
    Sleep(28);
    EXPECT_EQ(places(), before + 1) << hasBoughtAll;
  }
}

TEST_F(SeasonsCalendarTest, FinishedTasksOfThePassPayAtTheirEndIfNobodyHasClaimedThem) {
  constexpr int kDailyCorn = 5, kDailyPoints = 20;
  const auto points = [&] { return CountItem(Farmer(), game::kGoldenPassScoreKey); };
  const auto harvest = [&] {
    server.realm.Do([&] {
      Did(Farmer(), {Verb::Harvested, engine::Run::Get<Content>().sheets.names.Get("corn"), 400});
    });
  };
  harvest();
  ASSERT_EQ(points(), 0);
  // A finished daily task pays its 20 points when its day ends. Two more days without a harvest
  // add nothing.
  Sleep(1);
  EXPECT_EQ(points(), kDailyPoints) << "the challenge goes on";
  Sleep(2);
  EXPECT_EQ(points(), kDailyPoints);

  harvest();
  // Claimed by hand this time, which brings the points to 40 at once. The midnight after must
  // leave them at 40.
  server.realm.Do(
      [&] { server.game.Perform(Farmer(), "bp.score.get", ws::GetBPScoreReq({.bptaskid = kDailyCorn})); });
  EXPECT_EQ(points(), 2 * kDailyPoints);
  Sleep(1);
  EXPECT_EQ(points(), 2 * kDailyPoints) << "once is enough";

  // With its points, the challenge reaches a level whose reward comes by letter.
  Sleep(24);
  const auto hasNails = [](const auto& mail) {
    return std::ranges::any_of(mail.rewardinfo(), [](const auto& reward) {
      return reward.itemid() == engine::Run::Get<Content>().sheets.names.Get("nail");
    });
  };
  EXPECT_TRUE(hasNails(MailOf(Farmer()).back()));
}

TEST_F(SeasonsCalendarTest, ChestsHoldCardsWhateverTheYear) {
  const int chest = Data().items.chestConfig.chestList.front().chestId;
  for (const double year : {1970., 2000., 2050.}) {
    // Average years of 365.25 days are near enough: 2000 becomes 30 * 365.25 = 10957.5 days after
    // 1970, and 1970 itself is zero.
    engine::Run::Get<engine::Clock>().SetUtc((year - 1970) * 365.25 * kDay);
    EXPECT_FALSE(GiveReward(Farmer(), chest, 1).empty()) << year;
  }
}

TEST_F(SeasonsCalendarTest, AnEndedEventStaysUntilItsExactlyReachedRewardIsPaid) {
  // The number of the run that is on now. It is kept because LatestRun() names another one after
  // the long sleep, while the claim must still name this one.
  const int festival = Rows<LiveEvent>().front().LatestRun();
  server.realm.Do([&] { Did(Farmer(), {Verb::Harvested, game::kWheat, 280}); });
  Sleep(400);
  ASSERT_NE(Rows<LiveEvent>().front().LatestRun(), festival);

  const int coins = CountItem(Farmer(), game::kCoinKey);
  ws::ActivityRewardReq request;
  request.add_activitylevels()->set_activityid(festival);
  request.mutable_activitylevels(0)->set_level(1);
  server.realm.Do([&] { server.game.Perform(Farmer(), "activity.get.reward", request); });
  EXPECT_EQ(CountItem(Farmer(), game::kCoinKey),
            coins + 5 * game::GivenAMinute(CountItem(Farmer(), game::kLevelKey)));
  // The paid run was kept through 400 days for its open reward. With that settled, the next
  // renewal removes it.
  Sleep(1);
  EXPECT_FALSE(Farmer().Get<EventStandings>().byRun.contains(festival));
}

}  // namespace
}  // namespace server
