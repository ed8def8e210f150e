// The server's side of the tasks, for a client that asks for what it shouldn't.
#include "server/features/Tasks.h"

#include <gtest/gtest.h>

#include "game/protocol/FrameKinds.h"
#include "game/protocol/Game.h"
#include "game/protocol/features/waiting.pb.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Townsfolk.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Gifts.h"
#include "server/features/Island.h"
#include "server/features/Items.h"
#include "server/features/Orders.h"
#include "server/neighbours/Neighbour.h"
#include "server/social/Friendships.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

// Claim and Open speak to the server as a client does and hand back the reply's code, where 0
// means it was granted. Do bypasses the client and reports a deed straight to the realm, so a task
// can be fulfilled without playing it out. Days pass by clock.Sleep, mostly with a server.Update()
// after it.
class ServerTasksTest : public testing::Test, protected TestServer {
 protected:
  // Takes a list so that a test can put one id twice into a single request.
  static int Claim(SecondPlayer& who, std::initializer_list<int> ids) {
    ws::GetDailyTaskRwdReq request;
    for (const int id : ids) request.add_taskids(id);
    return who.game.Ask("task.daily.reward", request).code;
  }
  static int Open(SecondPlayer& who, int chest) {
    return who.game.Ask("task.daily.box", ws::GetDailyTaskChestRwdReq({.chestid = chest})).code;
  }
  void Do(SecondPlayer& who, Deed deed) {
    server.realm.Do([&] { Did(who.player, deed); });
  }
  engine::LogCapture log;
};

TEST_F(ServerTasksTest, EveryDayAtEveryLevelReachesTheLastChestAndEachPaysOnce) {
  for (const int level : {9, 14, 15, 25}) {
    SecondPlayer anna(server, level);
    for (int day = 0; day < 3; ++day) {
      SCOPED_TRACE(testing::Message() << "level " << level << ", day " << day);
      // On day 0 nothing is earned yet, so the chest must stay shut. On days 1 and 2 the same
      // request must succeed, since the round before reached chest 1 and left it unopened.
      EXPECT_EQ(Open(anna, 1) == 0, day > 0) << "yesterday's waits in a letter";
      EXPECT_NE(Open(anna, 1), 0);
      // Walks over a copy, because the deeds and claims below may change the player's own list
      // during the loop.
      for (const DailyTask& task : std::vector(anna.player.Get<TaskDay>().tasks)) {
        // Offers are left out, so the last chest must be within reach without accepting one.
        if (task.isOffered) continue;
        Do(anna, task.goal);
        // A request that names a task twice is refused as a whole and must use nothing up: the
        // single claim after it still pays.
        EXPECT_NE(Claim(anna, {task.id, task.id}), 0);
        EXPECT_EQ(Claim(anna, {task.id}), 0);
        EXPECT_NE(Claim(anna, {task.id}), 0);
      }
      // Chest 1 is not opened here, and the first check of the next day relies on that.
      EXPECT_EQ(Open(anna, 3), 0);
      EXPECT_NE(Open(anna, 3), 0);
      EXPECT_NE(Open(anna, 4), 0);
      for (const int seconds : {kDay, 1}) {  // by then yesterday's chests are in a letter
        clock.Sleep(seconds);
        server.Update();
      }
    }
  }
}

TEST_F(ServerTasksTest, HintsKnowANewOrderThoughAnotherStateIsToldAgainFirst) {
  SecondPlayer anna(server, 12);
  Play(2);
  // The result is used unchecked, so the player must have a plane order by now. Play(2) comes
  // first for that reason.
  const Order& plane =
      std::ranges::find(anna.player.Get<Orders>().all, OrderType::Plane, [](const auto& entry) {
        return entry.second.type;
      })->second;
  ASSERT_EQ(anna.game.Ask("order.plane.refresh", ws::RefreshPlaneOrderReq({.orderid = plane.id})).code, 0);
  // Forgets the pushes so far, so that the next check sees just what the request to be told again
  // brings.
  anna.game.Pushes().clear();
  ws::TellAgainReq orders;
  orders.add_events("game.order.info");
  anna.game.Ask(game::kTellAgain, orders);
  EXPECT_TRUE(anna.game.Pushes<ws::PushNewTaskInfo>("game.new.task.info").empty()) << "nobody asked for it";
  // The refreshed order is still news to the hints. Had telling the orders again marked it as
  // known, no push would follow here.
  Play(2);
  EXPECT_FALSE(anna.game.Pushes<ws::PushNewTaskInfo>("game.new.task.info").empty());
}

TEST_F(ServerTasksTest, AnOfferCountsOnceItIsAcceptedAndPaysOnce) {
  SecondPlayer anna(server, 12);
  // A copy, since the id and the goal are needed after the answer has changed the task.
  const DailyTask offer = *std::ranges::find(anna.player.Get<TaskDay>().tasks, true, &DailyTask::isOffered);
  ws::TaskActionReq answer;
  answer.set_taskid(offer.id);
  // Done too early on purpose: the claim after the acceptance must still fail, so this deed may
  // not count.
  Do(anna, offer.goal);
  EXPECT_NE(anna.game.Ask("task.action", answer).code, 0) << "neither yes nor no";
  answer.set_actiontype(ws::Accept);
  EXPECT_EQ(anna.game.Ask("task.action", answer).code, 0);
  EXPECT_NE(anna.game.Ask("task.action", answer).code, 0);
  EXPECT_NE(Claim(anna, {offer.id}), 0);

  Do(anna, offer.goal);
  // There is no server.Update() before the claim, so the claim must find yesterday's reward
  // without one.
  clock.Sleep(kDay);
  EXPECT_EQ(Claim(anna, {offer.id}), 0) << "it waits in a letter";
  EXPECT_NE(Claim(anna, {offer.id}), 0);
}

TEST_F(ServerTasksTest, TheHallIsFullAndNobodyStandsInItTwice) {
  for (const int level : {9, 12, 20, 30}) {
    SecondPlayer anna(server, level);
    for (int day = 0; day < 5; ++day) {
      // A multiset keeps doubles, so somebody with two offers is counted as 2 and fails the check
      // below. A plain set would hide them.
      std::multiset<int> people;
      for (const DailyTask& task : anna.player.Get<TaskDay>().tasks)
        if (task.isOffered) people.insert(game::TownspersonOf(task.type));
      EXPECT_GE(people.size(), 8u) << "level " << level << ", day " << day;
      for (const int person : people) EXPECT_EQ(people.count(person), 1u) << "level " << level;
      clock.Sleep(kDay);
      server.Update();
    }
  }
}

TEST_F(ServerTasksTest, ADaysTasksAreOthersThanTheDayBefore) {
  SecondPlayer anna(server, 12);
  const auto wishes = [&] {
    // The goal's count is not part of a wish: the same errand with another amount is still the
    // same errand.
    std::set<std::tuple<int, Verb, int, int>> all;
    for (const DailyTask& task : anna.player.Get<TaskDay>().tasks)
      if (task.kind != DailyTask::kOffer)
        all.emplace(task.kind, task.goal.verb, task.goal.what, task.goal.where);
    return all;
  };
  std::set<std::tuple<int, Verb, int, int>> before;
  for (int day = 0; day < 12; ++day) {
    const auto now = wishes();
    // Equal wishes merge in the set, so two alike among seven tasks would give 6.
    EXPECT_EQ(now.size(), 7u);
    // Compares with the previous day alone, so a wish may return after a day's pause. On day 0
    // there is nothing to compare with.
    for (const auto& wish : now) EXPECT_FALSE(before.contains(wish)) << "day " << day;
    before = now;
    clock.Sleep(kDay);
    server.Update();
  }
}

TEST_F(ServerTasksTest, WhatWasPromisedOutlastsMidnightUntilItIsDone) {
  SecondPlayer anna(server, 12);
  // The goal must be above 1 to be split into a part done now and a part done days later.
  const auto isLarge = [](const DailyTask& task) { return task.isOffered && task.goal.count > 1; };
  const DailyTask promise = *std::ranges::find_if(anna.player.Get<TaskDay>().tasks, isLarge);
  ASSERT_EQ(
      anna.game.Ask("task.action", ws::TaskActionReq({.taskid = promise.id, .actiontype = ws::Accept})).code,
      0);
  Deed first = promise.goal, rest = promise.goal;
  // A goal of 3 becomes 1 now and 2 later. With a goal of 1 nothing would be left for the second
  // part.
  first.count = 1, --rest.count;
  Do(anna, first);
  for (int day = 0; day < 3; ++day) {
    clock.Sleep(kDay);
    server.Update();
    const auto& tasks = anna.player.Get<TaskDay>().tasks;
    const auto kept = std::ranges::find(tasks, promise.id, &DailyTask::id);
    ASSERT_NE(kept, tasks.end());
    EXPECT_EQ(kept->progress, 1);
    // Counts by kind and not by isOffered, so that the accepted promise itself is the 1. A fresh
    // offer by the same person would make it 2. Tasks of other kinds become 0, which is meant to
    // match nobody.
    EXPECT_EQ(std::ranges::count(tasks, game::TownspersonOf(promise.type),
                                 [](const DailyTask& task) {
                                   return task.kind == DailyTask::kOffer ? game::TownspersonOf(task.type) : 0;
                                 }),
              1)
        << "who waits asks for nothing else";
  }
  Do(anna, rest);
  EXPECT_EQ(Claim(anna, {promise.id}), 0);
  clock.Sleep(kDay);
  server.Update();
  // Once paid, the promise has no more reason to outlast midnight.
  EXPECT_EQ(std::ranges::count(anna.player.Get<TaskDay>().tasks, promise.id, &DailyTask::id), 0);
}

// "Go" leads to the building that the task names.
TEST_F(ServerTasksTest, EveryTaskOfEveryListNamesTheBuildingThatMakesWhatItAsksFor) {
  SecondPlayer anna(server, 30);
  // Counts the tasks that were really compared. Without it the test would pass even if every task
  // were skipped.
  std::map<std::string, int> named;  // by push
  const auto check = [&](const std::string& list, const ws::TaskCommonInfo& task) {
    const ws::TaskConditionInfo& wish = task.taskcondinfo(0);
    const auto makes = [&](const game::BuildingConfData& kind) {
      return std::ranges::count(kind.productIdList, wish.condneedid()) > 0;
    };
    const auto& kinds = Data().buildings.buildingDetailV2.detailList;
    // What no building makes has no building to name, so such tasks are passed over and not
    // counted.
    if (std::ranges::none_of(kinds, makes)) return;
    ++named[list];
    // Several buildings may make the same thing. Naming one of them is enough, but it must be one
    // that makes it.
    const auto isNamed = [&](const auto& kind) { return kind.id == wish.unitid() && makes(kind); };
    EXPECT_TRUE(std::ranges::any_of(kinds, isNamed)) << list << ", task " << task.taskid();
  };
  for (int day = 0; day < 3; ++day) {
    anna.Enter();
    for (const auto& push : anna.game.Pushes<ws::PushUserDailyTask>("game.daily.task"))
      for (const ws::TaskCommonInfo& task : push.list()) check("day", task);
    for (const auto& push : anna.game.Pushes<ws::PushIslandDailyTask>("game.island.task"))
      for (const ws::TaskCommonInfo& task : push.list()) check("expedition", task);
    for (const auto& push : anna.game.Pushes<ws::BpPushInfo>("game.bp.info"))
      for (const auto* tasks : {&push.dailytaskinfos(), &push.challengetaskinfos()})
        for (const auto& [id, task] : *tasks) check("pass", task);
    clock.Sleep(kDay);
    server.Update();
  }
  // Expeditions are checked if there are any, but none are demanded.
  EXPECT_GT(named["day"], 0);
  EXPECT_GT(named["pass"], 0);
}

TEST_F(ServerTasksTest, WhoHasSentTheDaysPresentsAlreadyNeedsNoOthersForATask) {
  SecondPlayer anna(server, 12);
  const auto& rows = Rows<DailyTask>();
  DailyTask offer = *std::ranges::find(rows, Verb::Gave, [](const DailyTask& row) { return row.goal.verb; });
  offer.isOffered = true;
  // The offer becomes the player's only task, so the day's own choice of tasks can't disturb the
  // test.
  server.realm.Do([&] { anna.player.Edit<TaskDay>().tasks = {offer}; });
  for (const Neighbour& friendOfHers : AllNeighbours()) {
    // Uses up the day's presents, so that no later present could fulfil the task.
    if (GiftsLeft(anna.player) == 0) break;
    server.realm.Do([&] { Befriend(server.realm, anna.id, friendOfHers.id); });
    const ws::FriendSendGiftReq present({.friendid = friendOfHers.id});
    ASSERT_EQ(anna.game.Ask("friend.gift.send", present).code, 0);
  }
  const ws::TaskActionReq yes({.taskid = offer.id, .actiontype = ws::Accept});
  ASSERT_EQ(anna.game.Ask("task.action", yes).code, 0);
  // Nothing is given between the acceptance and this claim, so accepting must itself credit the
  // presents already sent.
  EXPECT_EQ(Claim(anna, {offer.id}), 0);
}

TEST_F(ServerTasksTest, NobodyIsAskedToClearLandWhenAllIsTheirs) {
  SecondPlayer anna(server, 12);
  // Moves the clock on by ten days and counts those with such a task. A day with three of them
  // still adds 1.
  const auto daysWithLand = [&] {
    int days = 0;
    for (int day = 0; day < 10; ++day) {
      clock.Sleep(kDay);
      server.Update();
      days += std::ranges::count(anna.player.Get<TaskDay>().tasks, Verb::Expanded,
                                 [](const DailyTask& task) { return task.goal.verb; }) > 0;
    }
    return days;
  };
  // Shows that such tasks do turn up at this level, without which the 0 at the end would prove
  // nothing.
  EXPECT_GT(daysWithLand(), 0);
  server.realm.Do([&] {
    for (const auto& plot : engine::Run::Get<Content>().layout.mapConfig.unlockedPlotDatas)
      anna.player.Edit<Island>().plots[plot.id].isLand = true;
  });
  EXPECT_EQ(daysWithLand(), 0);
}

TEST_F(ServerTasksTest, BobGivesOnceADayAndOnlyAtLevelThree) {
  // Pairs of level and coins expected. The first is spelled out because the type of the list is
  // deduced from it.
  for (const auto& [level, gift] : {std::pair(2, 0), {3, 60}, {4, 0}}) {
    SecondPlayer anna(server, level);
    const int coins = CountItem(anna.player, game::kCoinKey);
    anna.game.Ask("npc.bob.gift");
    // Asked twice: at level 3 a second gift would make 120 coins instead of 60.
    anna.game.Ask("npc.bob.gift");
    EXPECT_EQ(CountItem(anna.player, game::kCoinKey), coins + gift) << level;
  }
}

// A player who signs out in the middle of a lesson is taught the rest later.
TEST_F(ServerTasksTest, AFieldsLessonIsLearnedWhenItsLastPlotIsDone) {
  constexpr int kHarvest = 201, kSow = 202;
  SecondPlayer anna(server);
  // The server lists the lessons still to be taught, so one that is missing from the list is
  // learned.
  const auto isLearned = [&](int lesson) {
    const auto state = anna.game.Ask("user.asset.get").As<ws::GetUserAssetResp>();
    return std::ranges::none_of(state.guidelist(), [&](const auto& left) { return left.module() == lesson; });
  };
  std::vector<int64_t> plots;
  for (const auto& [id, building] : anna.player.Get<Island>().buildings)
    if (building.unit == game::kPlowland) plots.push_back(id);
  // With a single plot, the first would also be the last, and a half-done lesson could not be
  // seen.
  ASSERT_GT(plots.size(), 1);
  for (const int64_t plot : plots) {
    // Holds before the last plot too: with two plots, one harvested is not enough.
    ASSERT_FALSE(isLearned(kHarvest));
    ws::MultiCollectProductReq harvest;
    harvest.add_list()->set_uniqueunitid(plot);
    ASSERT_EQ(anna.game.Ask("produce.multi.collect", harvest).code, 0);
  }
  EXPECT_TRUE(isLearned(kHarvest));
  for (const int64_t plot : plots) {
    // In the first round this also shows that harvesting did not teach sowing. The harvest has to
    // come first, as it clears the plots.
    ASSERT_FALSE(isLearned(kSow));
    ws::MultiMakeProductReq sow;
    sow.add_list()->set_uniqueunitid(plot);
    sow.mutable_list(0)->set_itemid(game::kWheat);
    ASSERT_EQ(anna.game.Ask("produce.multi.make", sow).code, 0);
  }
  EXPECT_TRUE(isLearned(kSow));
}

}  // namespace
}  // namespace server
