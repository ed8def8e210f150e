// What a player does and gets: deeds, rewards, and the pace that buffs and workers make.
#include "server/features/Rewards.h"

#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/protocol/game/events.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/StashType.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Achievements.h"
#include "server/features/Buffs.h"
#include "server/features/Features.h"
#include "server/features/Gates.h"
#include "server/features/Island.h"
#include "server/features/LiveEvents.h"
#include "server/features/Pace.h"
#include "server/features/Production.h"
#include "server/features/SeasonPass.h"
#include "server/features/Tasks.h"
#include "server/features/Tracks.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

using namespace game;
using testing::Contains;
using testing::ElementsAre;

constexpr int kRoomBuff = 107, kCropBuff = 407, kGoldenRain = 50307, kNet = 116, kGoldenChest = 20211;

class RewardsTest : public testing::Test, protected TestServer {
 protected:
  // One inner list for each time that the listener is called, so tests can tell what was heard
  // together.
  struct Calls {
    std::vector<std::vector<Deed>> all;
  };
  // anna_ is made before this body runs, so the listener hears nothing of her arrival.
  RewardsTest() {
    hooks_.Deeds([](Player& player, DeedList deeds) {
      if (player.IsOnline()) player.realm.Shared<Calls>().all.emplace_back(deeds.begin(), deeds.end());
    });
    for (const auto& [id, building] : anna_.player.Get<Island>().buildings)
      if (building.unit == kPlowland) plots_.push_back(id);
    // The first harvest is in.
    server.realm.Do([&] {
      // Emptying the first slot makes each plot free to be sown; tests count on plots_ being idle
      // when they start.
      for (const int64_t plot : plots_) EditProduct(anna_.player, plot).output.front().Clear();
    });
  }

  // Earlier pushes are cleared, so what a test reads afterwards comes from this gift or later. The
  // result is what GiveRewards says was got, which can differ from what was asked.
  ItemCounts Give(const ItemCounts& rewards) {
    ItemCounts got;
    anna_.game.Pushes().clear();
    server.realm.Do([&] { got = GiveRewards(anna_.player, rewards); });
    return got;
  }
  // All plots go in one request, which is accepted or refused as a whole. 0 means that it was
  // done.
  int Sow(const std::vector<int64_t>& plots) {
    ws::MultiMakeProductReq request;
    for (const int64_t plot : plots) {
      *request.add_list() = ws::MakeProductReq({.itemid = kWheat, .uniqueunitid = plot});
    }
    return anna_.game.Ask("produce.multi.make", request).code;
  }
  int Harvest(const std::vector<int64_t>& plots) {
    ws::MultiCollectProductReq request;
    for (const int64_t plot : plots) request.add_list()->set_uniqueunitid(plot);
    return anna_.game.Ask("produce.multi.collect", request).code;
  }
  int Count(int item) { return CountItem(anna_.player, item); }

  LogCapture log_;
  Hooks& hooks_ = server.realm.Shared<Hooks>();
  // A reference to the list that the listener fills, so it grows while a test runs.
  std::vector<std::vector<Deed>>& calls_ = server.realm.Shared<Calls>().all;
  SecondPlayer anna_{server};
  std::vector<int64_t> plots_;
  const ItemConfData& wheat_ = *Run::Get<Content>().items.GetOrDefault(kWheat);
};

TEST_F(RewardsTest, OthersSeeAGoldenNameUntilThePassEnds) {
  SecondPlayer ben(server);
  // Asks anew each time as ben, another player, since the name is about what others see.
  const auto extras = [&] {
    const ws::QueryUserInfoReq question = [&] {
      ws::QueryUserInfoReq who;
      who.add_useridlist(std::to_string(anna_.id));
      return who;
    }();
    return ben.game.Ask("user.info.get", question)
        .As<ws::QueryUserInfoResp>()
        .userinfolist(0)
        .userinfo()
        .ex();
  };
  EXPECT_THAT(extras(), testing::Not(testing::HasSubstr("goldenName")));
  Give({{kGoldenPassKey, 1}});
  const int64_t end = kSeasons.End(kSeasons.Current());
  EXPECT_THAT(extras(), testing::HasSubstr(fmt::format(R"("goldenName":{})", end)));
  anna_.Leave();
  // The end itself no longer belongs to the season, so the name is gone at exactly that second.
  // She has left before, so no visit of hers can clear it.
  clock.SetUtc(double(end));
  EXPECT_EQ(extras(), "") << "also of who isn't there to see the season end";
}

TEST_F(RewardsTest, AListenerHearsARequestAtOnceAndNothingOfARefusedOne) {
  // The same plot twice is refused. That calls_ has one entry after the next sowing shows that
  // nothing of this was heard.
  EXPECT_NE(Sow({plots_[0], plots_[0]}), 0);
  ASSERT_EQ(Sow({plots_[0], plots_[1], plots_[2]}), 0);
  ASSERT_EQ(calls_.size(), 1u);
  // Three plots sown in one request are heard as one deed with a count of 3, not as three deeds.
  EXPECT_THAT(calls_[0], ElementsAre(Deed{Verb::Sowed, kWheat, 3, kPlowland}));

  clock.Sleep(wheat_.buildTime);
  const int before = Count(kWheat);
  ASSERT_EQ(Harvest({plots_[0], plots_[1]}), 0);
  ASSERT_EQ(calls_.size(), 2u);
  // A field left out of the question matches whatever the deed has, so this counts the whole
  // harvest. The next two name an item and a building that don't fit, and find 0.
  EXPECT_EQ(CountDeeds(calls_[1], {Verb::Harvested}), Count(kWheat) - before);
  EXPECT_EQ(CountDeeds(calls_[1], {Verb::Harvested, kEgg}), 0);
  EXPECT_EQ(CountDeeds(calls_[1], {Verb::Harvested, kWheat, 1, kBakery}), 0);

  // Sowing wheat has cost no coins: until now, none were spent.
  server.realm.Do([&] { PayItems(anna_.player, {{kCoinKey, 7}}); });
  EXPECT_THAT(calls_.back(), ElementsAre(Deed{Verb::Spent, kCoinKey, 7}));
}

TEST_F(RewardsTest, ListenersThatFeedEachOtherForEverAreStoppedAndUndone) {
  // Each clover earned gives another one, which is heard again, and so on without end.
  hooks_.Deeds([](Player& player, DeedList deeds) {
    if (CountDeeds(deeds, {Verb::Earned, kCloverKey})) GiveReward(player, kCloverKey, 1);
  });
  const int before = Count(kCloverKey);
  // The throw leaves realm.Do, which takes back what was given so far. The sowing at the end shows
  // that the realm can still be used afterwards.
  EXPECT_THROW(Give({{kCloverKey, 1}}), std::logic_error);
  EXPECT_EQ(Count(kCloverKey), before);
  EXPECT_EQ(Sow({plots_[0]}), 0);
}

TEST_F(RewardsTest, EachKindGoesWhereItBelongs) {
  // The hook turns clovers into as many trees: 2 clovers and the 1 tree given directly make 3
  // trees, and no clover is left in the result.
  hooks_.Reward(kCloverKey, [](Player&, ItemConf clover) {
    return std::vector<ItemConf>{{kTree, clover.num}};
  });
  const int coins = Count(kCoinKey), wheat = Count(kWheat);
  EXPECT_EQ(Give({{kCoinKey, 5}, {kWheat, 500}, {kTree, 1}, {kCloverKey, 2}, {kNet, 1}}),
            (ItemCounts{{kCoinKey, 5}, {kWheat, 500}, {kTree, 3}, {kNet, 1}}));
  EXPECT_EQ(Count(kCoinKey), coins + 5);
  EXPECT_EQ(Count(kNet), 1);
  EXPECT_EQ(Count(kTree), 0) << "the game would take that for what is in store";
  const auto stores = anna_.game.Pushes<ws::PushForUserUnitStoreChange>("game.unit.store.change");
  ASSERT_FALSE(stores.empty());
  EXPECT_EQ(stores.back().unitstore().at(kTree), 3);

  anna_.Enter();
  const auto temporary = anna_.game.Pushes<ws::PushTmpStoreInfo>("game.tmp.store.info").at(0);
  ASSERT_EQ(temporary.temporarystore_size(), 1);
  // The 500 wheat are more than the store has room for. The rest lies in the temporary store, so
  // only both together make up the whole gift.
  EXPECT_EQ(Count(kWheat) + temporary.temporarystore(0).itemcnt(), wheat + 500);
}

TEST_F(RewardsTest, ChestsHoldCardsByTheOddsThatTheyShow) {
  // A fixed seed gives the same cards on each run, so the check of the odds can't fail now and
  // then.
  Run::Get<Random>().seed(1);
  const ItemConfig& items = Run::Get<Content>().items;
  const ShowRule& rule = FindRow(items.chestConfig.chestList, &ChestItem::chestId, kGoldenChest)->showRule;
  const ItemCounts cards = Give({{kGoldenChest, 500}});
  int all = 0, epic = 0;
  for (const CardConfig& card : items.cardInfo) {
    all += Count(card.id);
    epic += card.star == 5 ? Count(card.id) : 0;
  }
  EXPECT_EQ(all, 500 * rule.rewardCount);
  // The odds are in ten-thousandths: 50 epic cards of 1,000 would be 500. 200 allows two
  // percentage points either way. The last row shown has to be the one for five stars.
  EXPECT_NEAR(epic * 10'000. / all, rule.showProbability.back().probability, 200);
  EXPECT_EQ(Count(kGoldenChest), 0);
  // 500 chests are told in one push of each kind, not in one for each chest.
  EXPECT_EQ(anna_.game.Pushes<ws::UserResourceChange>("game.resource.change").size(), 1u);
  EXPECT_EQ(anna_.game.Pushes<ws::ThemeCardInfo>("game.theme.card.change").size(), 1u);

  ItemCounts album;
  const auto state = anna_.game.Ask("user.asset.get").As<ws::GetUserAssetResp>();
  for (const ws::ThemeCard& card : state.themecardlist()) album[card.id()] = card.cnt();
  // What the gift reported and what a fresh state shows have to agree, card by card.
  EXPECT_EQ(album, cards);
}

TEST_F(RewardsTest, YesterdaysGiftIsToBeHadJustAfterMidnightUntilTodaysIsTaken) {
  const int day = kDays.Current();
  // The end of a day is the first moment of the next, so ben arrives on day + 1 and can still
  // claim the gift of a day on which he wasn't there.
  clock.SetUtc(double(kDays.End(day)));
  SecondPlayer ben(server, UnlockLevel(Gate::DragonGift));
  const auto take = [&](int of) {
    const ws::ProgClaimReq claim({.claimpg = 1, .sid = of, .progkey = "dragon"});
    return ben.game.Ask("activity.prog.claim", claim).code;
  };
  EXPECT_EQ(take(day), 0);
  EXPECT_EQ(take(day + 1), 0);
  EXPECT_NE(take(day), 0);
}

TEST_F(RewardsTest, NoEventHasATopPrizeThatFourWeeksHaveSeen) {
  constexpr int kFourWeeks = 28;
  for (const int level : {UnlockLevel(Gate::Activity), 20}) {
    SCOPED_TRACE(level);
    SecondPlayer ben(server, level);
    std::map<int, std::pair<int, int>> seen;  // run and last day, by prize
    for (int day = 0; day < 3 * kFourWeeks; ++day) {
      // Cleared each day, so that the last push read below can't be one from the day before.
      ben.game.Pushes().clear();
      clock.Sleep(kDay);
      ben.game.Ask("user.asset.get");
      const auto told = ben.game.Pushes<ws::PushActivityInfo>("game.activity.info").back();
      int scoring = 0;
      for (const auto& event : told.activityconfigs()) {
        const bool isOpen = std::ranges::count(told.openactids(), event.id()) > 0;
        // Events that ben can't score in don't count: closed ones, those without rewards, and
        // those above his level.
        if (!isOpen || event.activityrewards().empty() || event.unlocklevel() > level) continue;
        ++scoring;
        const int prize = event.activityrewards().rbegin()->rewardlist(0).itemid();
        const auto [last, isNew] = seen.try_emplace(prize, event.id(), day);
        // The same run may show its prize day after day, which only moves the last day on. If
        // another run has it, 28 days must lie between: last seen on day 10, it may come back on
        // day 38 at the earliest.
        if (last->second.first != event.id())
          EXPECT_GE(day - last->second.second, kFourWeeks) << event.title() << " gives " << prize;
        last->second = {event.id(), day};
      }
      EXPECT_GE(scoring, 1) << "on day " << day;
    }
    // With few prizes seen, the check of the gaps would say little.
    EXPECT_GT(seen.size(), 10u);
  }
}

TEST_F(RewardsTest, WhoHadFullPagesWhenThoseWereCountedHasAsManyPiecesAsAnybody) {
  constexpr int kCollector = 11;
  int pieces = 0;
  std::set<int> pages;
  server.realm.Do([&] {
    // The store gets one of each decoration. Those with a theme are counted as pieces and their
    // different themes as pages, and the achievement starts with the number of pages.
    for (const auto& [decoration, about] : Data().buildings.buildingDetailV2.decorationExtInfo) {
      anna_.player.Edit<Island>().store[decoration] = 1;
      if (about.themeType != 0) ++pieces, pages.insert(about.themeType);
    }
    anna_.player.Edit<Achievements>().counts[kCollector] = int(pages.size());
  });
  // With 3 pages of 4 pieces each, the first visit turns 3 into 12. The second visit shows that 12
  // stays 12 and isn't converted again.
  for (int visit = 0; visit < 2; ++visit) {
    anna_.Enter();
    EXPECT_EQ(anna_.player.Get<Achievements>().counts.at(kCollector), pieces);
  }
}

TEST_F(RewardsTest, WhatATrackHasShownIsPaidAlsoAfterANewLevel) {
  SecondPlayer ben(server, 12);
  // Reads the latest push, so it gives what the game would show at that moment.
  const auto shown = [&] {
    const auto told = ben.game.Pushes<ws::GameUserProg>("game.user.prog").back();
    return told.progs().at("planeTask").stageinfo(0).rewards(0);
  };
  server.realm.Do([&] { AdvanceTrack(ben.player, "planeTask", 3); });
  const ws::CommonItemInfo reward = shown();
  ASSERT_EQ(reward.itemid(), kCoinKey);
  const LevelConfData& next = *Run::Get<Content>().levels.GetOrDefault(13);
  // Stars add up over all levels, so only those still needed for level 13 are given.
  server.realm.Do([&] { GiveItems(ben.player, {{kExpKey, next.exp - CountItem(ben.player, kExpKey)}}); });
  EXPECT_EQ(CountItem(ben.player, kLevelKey), 13);
  EXPECT_EQ(shown().itemcnt(), reward.itemcnt());
  // Counted after the new level, so that coins from the level itself aren't taken for the track's.
  const int coins = CountItem(ben.player, kCoinKey);
  const ws::ProgClaimReq claim({.claimpg = 3, .sid = kDays.Current(), .progkey = "planeTask"});
  EXPECT_EQ(ben.game.Ask("activity.prog.claim", claim).code, 0);
  EXPECT_EQ(CountItem(ben.player, kCoinKey), coins + reward.itemcnt());
}

TEST_F(RewardsTest, AtTheLastLevelThereAreCoinsForStars) {
  SecondPlayer ben(server, kLastLevel);
  const int stars = CountItem(ben.player, kExpKey);
  // Four stars make one coin here: 8 stars are paid as 2 coins, and the stars stay as they were.
  server.realm.Do([&] { EXPECT_EQ(GiveReward(ben.player, kExpKey, 8), (ItemCounts{{kCoinKey, 2}})); });
  EXPECT_EQ(CountItem(ben.player, kExpKey), stars);
  const auto state = ben.game.Ask("user.asset.get").As<ws::GetUserAssetResp>();
  // The loop below would pass with no orders at all, so there have to be some.
  EXPECT_GT(state.orderinfolist_size(), 5);
  for (const ws::UserOrderInfo& order : state.orderinfolist())
    for (const auto* rewards : {&order.orderreward(), &order.placerewardslot()})
      for (const ws::OrderSlotInfo& reward : *rewards) EXPECT_NE(reward.itemid(), kExpKey);
}

TEST_F(RewardsTest, ThePassesBuffsLastUntilTheSeasonEnds) {
  // Half of the wheat's time and one second are left in the season: enough for one harvest at the
  // buffs' pace, with the last second to spare.
  clock.SetUtc(double(kSeasons.End(kSeasons.Current()) - 1 - wheat_.buildTime / 2));
  Give({{kWheat, 1000}});
  // 1,000 wheat fill the store, so the count is its room without a buff.
  const int full = Count(kWheat);
  Give({{kRoomBuff, 50}, {kCropBuff, 50}});
  // The 50 given before has to outlast this 10, and the new wheat fills the larger room.
  Give({{kRoomBuff, 10}, {kWheat, 1000}});
  EXPECT_NEAR(Count(kWheat), full * 1.5, 1) << "a lower value replaces no higher one";
  // With the crop buff, half of the usual time is enough.
  ASSERT_EQ(Sow({plots_[0]}), 0);
  clock.Sleep(wheat_.buildTime / 2);
  EXPECT_EQ(Harvest({plots_[0]}), 0);

  anna_.game.Pushes().clear();
  // This second ends the season. The next request brings the news that both buffs are at 0, and
  // half of the time is then too short again.
  clock.Sleep(1);
  ASSERT_EQ(Sow({plots_[0]}), 0);
  const auto ended = anna_.game.Pushes<ws::PushBuffInfo>("game.buff.info").at(0);
  ASSERT_EQ(ended.bufflist_size(), 2);
  EXPECT_EQ(ended.bufflist(0).val() + ended.bufflist(1).val(), 0);
  clock.Sleep(wheat_.buildTime / 2);
  EXPECT_NE(Harvest({plots_[0]}), 0);
}

TEST_F(RewardsTest, WhatABeginnerHasBegunKeepsItsPaceAtANewLevel) {
  constexpr int kBread = 206;
  // Beginners of levels 1 to 3 get a buff of 50, so level 4 is the first without it.
  Run::Get<Content>().activities.produceBuff = {
      .baseConfig = {.endTime = INT32_MAX}, .buffValue = 50, .levelRange = {1, 3}};
  int64_t bakery = 0;
  server.realm.Do([&] {
    auto& island = anna_.player.Edit<Island>();
    island.buildings[bakery = ++island.lastId] = {.unit = kBakery};
    // Each loaf is queued with the pace of this moment, which it has to keep.
    for (int loaf = 0; loaf < 2; ++loaf)
      EditProduct(anna_.player, bakery).Queue(kBread, PaceOf(anna_.player).At(Now()));
  });
  const int seconds = PaceOf(anna_.player).ProductTime(kBread);
  // One and a half loaves' time: the first is done and the second half done when the new level
  // comes.
  clock.Sleep(seconds * 3 / 2);
  Give({{kExpKey, Data().levels.GetOrDefault(4)->exp}});
  ASSERT_GT(PaceOf(anna_.player).ProductTime(kBread), seconds);
  // Together with the first sleep this is exactly two loaves' time, also for odd numbers: 101
  // seconds give 151 and then 51, which is 202. At the slower pace the second loaf wouldn't be
  // ready.
  clock.Sleep(seconds - seconds / 2);
  server.realm.Do([&] {
    EXPECT_EQ(std::ranges::count(EditProduct(anna_.player, bakery).output, SlotStatus::Complete,
                                 &ProductSlot::state),
              2);
  });
}

TEST_F(RewardsTest, ANewSeasonsTasksAreOpenWhileAnOlderRequestArrives) {
  clock.SetUtc(double(kSeasons.End(kSeasons.Current())));
  // The season has just begun, but a request sent an hour ago belongs to the old one. Tasks of the
  // new season have to be open all the same.
  Run::Get<Delay>().seconds = kHour;
  EXPECT_TRUE(std::ranges::any_of(Rows<PassTask>(),
                                  [](const PassTask& task) { return !task.IsDaily() && task.IsOpen(); }));
}

TEST_F(RewardsTest, ABlessingWithADurationAddsUpAndEndsInTheAbsence) {
  // Each blessing is made to last an hour, so two of them last two.
  for (BuffList& row : Run::Get<Content>().items.buffConfig.buffList) row.duration = kHour;
  Give({{kGoldenRain, 1}});
  Give({{kGoldenRain, 1}});
  anna_.Leave();
  // One second before the two hours are over the pace is still faster, and one second later the
  // buff is gone, though she is away all the time.
  clock.Sleep(2 * kHour - 1);
  server.Update();
  EXPECT_LT(PaceOf(anna_.player).ProductTime(kWheat), wheat_.buildTime);
  clock.Sleep(1);
  anna_.Enter();
  EXPECT_EQ(anna_.game.Pushes<ws::PushBuffInfoAll>("game.buff.all").at(0).buffall_size(), 0);
}

TEST_F(RewardsTest, AHarvestThatAWorkerHasHelpedWithIsNotRefused) {
  // The worker is there before the sowing. With a rate of 99 the wheat isn't ready after a quarter
  // of its time, but it is after about half, with two seconds allowed.
  hooks_.Pace([](Player&, Boosts& boosts) { boosts.workers[kWheat] = {.npcId = 1, .rate = 99, .since = 1}; });
  ASSERT_EQ(Sow({plots_[0]}), 0);
  clock.Sleep(wheat_.buildTime / 4);
  EXPECT_NE(Harvest({plots_[0]}), 0);
  clock.Sleep(wheat_.buildTime / 4 + 2);
  EXPECT_EQ(Harvest({plots_[0]}), 0);
}

TEST_F(RewardsTest, WhatWasSoldWithoutALineBeforeItRottedIsSold) {
  Give({{kWheat, 500}});
  // What didn't fit into the store, with the time at which it goes bad.
  const ws::CommonItemInfo left =
      anna_.game.Pushes<ws::PushTmpStoreInfo>("game.tmp.store.info").back().temporarystore(0);
  anna_.Leave();
  // A minute past that time. She enters before the server updates, and the sale of the full number
  // still has to be accepted.
  clock.Sleep(double(left.expiretime() - Now() + kMinute));
  anna_.Enter();
  server.Update();
  const ws::SellStoreItemsReq all(
      {.itemid = kWheat, .number = left.itemcnt(), .storetype = int(StashType::TemporarilyStash)});
  EXPECT_EQ(anna_.game.Ask("building.store.sell", all).code, 0);
}

// Whoever says to have waited for a connection for a month.
TEST_F(RewardsTest, NobodyCollectsTheSignInGiftsOfMissedDays) {
  SecondPlayer bea(server, 15);
  clock.Sleep(30 * kDay);
  int gifts = 0;
  // The oldest day comes first, as waiting requests would, so none is refused merely because a
  // later day was taken before it.
  for (int day = 30; day >= 0; --day) {
    Run::Get<Delay>().seconds = int64_t{day} * kDay;
    try {
      // Perform is called directly and not through the socket, so a refusal arrives as an
      // exception and the delay set above is the one that holds.
      server.game.Perform(bea.player, "activity.daily.sign", ws::GetDailySignRewardReq());
      ++gifts;
    } catch (const Refusal&) {
    }
  }
  EXPECT_EQ(gifts, 2) << "yesterday's and today's";
}

// The first event that counts this verb. It is used unchecked, so the sheets must have one.
const LiveEvent& EventThatCounts(Verb verb) {
  return *std::ranges::find(Rows<LiveEvent>(), verb, [](const LiveEvent& one) { return one.counts.verb; });
}

// What the last prize asks for.
int LastGoal(SecondPlayer& player, const LiveEvent& event) {
  const auto events = player.game.Pushes<ws::PushActivityInfo>("game.activity.info").back();
  for (const auto& told : events.activityconfigs())
    if (told.id() == event.LatestRun()) return told.activityrewards().rbegin()->value();
  return 0;
}

TEST_F(RewardsTest, EventsStayWithWhoHasThemWhenTheyMoveToALaterLevel) {
  constexpr int kLevel = 7;
  auto& features = engine::Run::Get<Content>().features;
  // A reference into the loaded sheets, so each change counts for whoever arrives after it. Ben
  // comes when events open at level 7, cleo when they open at 8, and both are at 7.
  int& opensAt = std::ranges::find(features, int(Gate::Activity), &Feature::module)->level;
  opensAt = kLevel;
  SecondPlayer ben(server, kLevel);
  opensAt = kLevel + 1;
  SecondPlayer cleo(server, kLevel);
  const LiveEvent& event = EventThatCounts(Verb::Harvested);
  // An hour into the next run, which starts for both of them after the move.
  clock.SetUtc(double(event.Runs().End(event.Runs().Current()) + kHour));
  const auto hasCounted = [&](SecondPlayer& player) {
    player.Enter();
    server.realm.Do([&] { Did(player.player, {Verb::Harvested, kWheat, 1}); });
    return player.player.Get<EventStandings>().byRun.contains(event.LatestRun());
  };
  EXPECT_TRUE(hasCounted(ben));
  EXPECT_FALSE(hasCounted(cleo));
}

TEST_F(RewardsTest, WhoJoinsAnEventOnItsLastDayReachesTheLastPrizeThatDayAndItStaysThere) {
  SecondPlayer ben(server, 12), cleo(server, 12);
  const LiveEvent& event = EventThatCounts(Verb::Spent);
  const int64_t start = event.Runs().End(event.Runs().Current());
  // The coins are given just before they are paid, so only the spending counts and no one runs
  // short.
  const auto spend = [&](SecondPlayer& player, int coins) {
    server.realm.Do([&] {
      GiveItems(player.player, {{kCoinKey, coins}});
      PayItems(player.player, {{kCoinKey, coins}});
    });
  };
  clock.SetUtc(double(start + kHour));
  ben.Enter();
  const int ofAWeek = LastGoal(ben, event);
  // A single coin is enough to have begun, and from then on the goal stays.
  spend(ben, 1);
  // An hour before the event ends. Cleo sees it for the first time here, so her goal is cut to the
  // time that is left.
  clock.SetUtc(double(start + event.days * kDay - kHour));
  ben.Enter();
  cleo.Enter();
  EXPECT_EQ(LastGoal(ben, event), ofAWeek) << "who has begun keeps the goal";
  EXPECT_GT(LastGoal(cleo, event), 0);
  EXPECT_LE(LastGoal(cleo, event), ofAWeek / 5) << "a day's part of who gets there on the fifth";
}

TEST_F(RewardsTest, AnEventUnderWayPaysWhatItBeganWithWhateverSheetsAndLevelsBecome) {
  constexpr int kGoal = 3, kGems = 7;
  SecondPlayer ben(server, 12);
  const LiveEvent& event = EventThatCounts(Verb::Harvested);
  clock.SetUtc(double(event.Runs().End(event.Runs().Current()) + kHour));
  ben.Enter();
  // This deed begins the event and stores its rewards, which the next step overwrites.
  server.realm.Do([&] { Did(ben.player, {Verb::Harvested, kWheat, kGoal}); });
  server.realm.Do([&] {
    // An earlier sheet asked for less, and paid something else.
    for (EventReward& reward : ben.player.Edit<EventStandings>().byRun.at(event.LatestRun()).track)
      reward.score = kGoal, reward.rewards = {{kDiamondKey, kGems}};
    // Enough stars for several levels, none of which may change the goals of an event already
    // begun.
    GiveItems(ben.player, {{kExpKey, 100'000}});
  });
  clock.Sleep(2 * kDay);
  ben.Enter();
  server.realm.Do([&] { Did(ben.player, {Verb::Harvested, kWheat, 1}); });
  EXPECT_EQ(LastGoal(ben, event), kGoal);
  // Counted only now, so that diamonds from the new levels don't count as the event's.
  const int gems = CountItem(ben.player, kDiamondKey);
  ws::ActivityRewardReq claim;
  *claim.add_activitylevels() = ws::ActivityLevel({.activityid = event.LatestRun(), .level = 1});
  EXPECT_EQ(ben.game.Ask("activity.get.reward", claim).code, 0);
  EXPECT_EQ(CountItem(ben.player, kDiamondKey), gems + kGems);
}

TEST_F(RewardsTest, AnEndedEventWithoutStoredGoalsPaysOnceWhatItsWholeTimeAsksFor) {
  SecondPlayer ben(server, 12);
  const LiveEvent& event = EventThatCounts(Verb::Harvested);
  clock.SetUtc(double(event.Runs().End(event.Runs().Current()) + kHour));
  ben.Enter();
  const int run = event.LatestRun();
  // The entry is made by hand, with a score but no goals. It is one point short of the last prize,
  // whose goal has to be read while the event is still on.
  server.realm.Do([&] { ben.player.Edit<EventStandings>().byRun[run].score = LastGoal(ben, event) - 1; });
  clock.SetUtc(double(event.End(run) + kHour));
  ben.Enter();
  const auto claim = [&](int level) {
    ws::ActivityRewardReq request;
    *request.add_activitylevels() = ws::ActivityLevel({.activityid = run, .level = level});
    return ben.game.Ask("activity.get.reward", request).code;
  };
  std::vector<int> paid;
  // Level 4 asks for the missing point and is refused, and so is level 1 the second time, since it
  // is paid already.
  for (const int level : {1, 2, 3, 4, 1})
    if (claim(level) == 0) paid.push_back(level);
  EXPECT_EQ(paid, (std::vector{1, 2, 3}));
  clock.Sleep(kDay);
  ben.Enter();
  EXPECT_FALSE(ben.player.Get<EventStandings>().byRun.contains(run)) << "all is paid";
}

TEST_F(RewardsTest, HalfAnHourOrMoreADayReachesTheLastPrizeOfEachEventOnTheFifthOrSixthDay) {
  // What MonthTest's settler has done on an average day, in the first days from that level on.
  constexpr int kLevels[] = {7, 12, 20, 30}, kVisits = 4;
  // One number for each of kLevels, in the same order. The titles are looked up with at(), so an
  // event that scores and isn't here ends the test with an exception.
  const std::map<std::string_view, std::array<int, 4>> kADay = {
      {"event_harvest", {488, 560, 513, 520}},      {"event_workshops", {222, 274, 323, 397}},
      {"event_planes", {23, 14, 12, 10}},           {"event_ships", {9, 17, 28, 15}},
      {"event_coins", {9700, 12200, 18000, 22200}}, {"event_spending", {9700, 12200, 17300, 22300}},
      {"event_expedition", {2, 2, 2, 2}},
  };
  for (const LiveEvent& event : Rows<LiveEvent>()) {
    for (size_t i = 0; event.Scores() && i < std::size(kLevels); ++i) {
      if (UnlockLevel(Gate(event.feature)) > kLevels[i]) continue;
      SCOPED_TRACE(fmt::format("{} at level {}", event.title, kLevels[i]));
      SecondPlayer ben(server, kLevels[i]);
      clock.SetUtc(double(event.Runs().End(event.Runs().Current()) + kHour));
      ben.Enter();
      const int last = LastGoal(ben, event);
      ASSERT_GT(last, 0);
      Deed deed = GoalFor(kLevels[i], event.counts);
      int visits = 0;
      for (int score = 0; score < last && visits < event.days * kVisits; ++visits) {
        const int aDay = kADay.at(event.title)[i];
        // The differences of rounded sums lose nothing: 23 a day makes visits of 5, 6, 6 and 6.
        // Dividing first would give four times 5.
        deed.count = aDay * (visits + 1) / kVisits - aDay * visits / kVisits;
        server.realm.Do([&] { Did(ben.player, deed); });
        const auto& standings = ben.player.Get<EventStandings>().byRun;
        // There is no standing until a deed has counted, and a visit's share can be 0, as with 2 a
        // day. The score then stays as it was.
        if (const auto standing = standings.find(event.LatestRun()); standing != standings.end())
          score = standing->second.score;
      }
      // The clock stands still here and only visits are counted: 17 is the first visit of the
      // fifth day and 24 the last of the sixth.
      EXPECT_GT(visits, 4 * kVisits) << last;
      EXPECT_LE(visits, 6 * kVisits) << last;
    }
  }
}

TEST_F(RewardsTest, FourPurchasesAtLeastFillAnEventThatCountsWhatIsSpent) {
  SecondPlayer ben(server, 12);
  const LiveEvent& event = EventThatCounts(Verb::Spent);
  clock.SetUtc(double(event.Runs().End(event.Runs().Current()) + kHour));
  ben.Enter();
  const int last = LastGoal(ben, event);
  for (int purchase = 1; purchase <= 4; ++purchase) {
    server.realm.Do([&] {
      // Ten times the last goal, which would fill the event at once if it all counted.
      GiveItems(ben.player, {{kCoinKey, 10 * last}});
      PayItems(ben.player, {{kCoinKey, 10 * last}});
    });
    // A purchase counts for a quarter of the last goal at most: with a goal of 1,000, spending
    // 10,000 each time gives 250, 500, 750 and 1,000.
    EXPECT_EQ(ben.player.Get<EventStandings>().byRun.at(event.LatestRun()).score, last * purchase / 4);
  }
}

}  // namespace
}  // namespace server
