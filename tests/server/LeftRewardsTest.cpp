// Nothing that was earned is lost: what was reached, and not claimed before it all began anew, comes by
// letter.
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "game/protocol/Game.h"
#include "game/rules/ItemIds.h"
#include "game/rules/SocialRules.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Expedition.h"
#include "server/features/Items.h"
#include "server/features/Leagues.h"
#include "server/features/Mail.h"
#include "server/features/Pace.h"
#include "server/features/PlayData.h"
#include "server/features/Rewards.h"
#include "server/features/Tasks.h"
#include "server/features/Tracks.h"
#include "server/features/Wheel.h"
#include "server/social/Groups.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

// Each test lets a player earn something, moves the server's clock past the end of a day, week or
// season, and compares the letters of one title with what should be in them. What is expected is
// added up beforehand from the same content or pushes that the game is given. Tasks are looked for
// right after the period ends, chests only after a further wait in which a late claim still
// counts. Later tests claim what a letter already holds and check that nothing is paid twice. The
// clock moves forward within a test, so ends of periods are read before it is moved.
constexpr int kTop = game::kLastLevel;

class LeftRewardsTest : public testing::Test, protected TestServer {
 protected:
  // What has come in letters with that title since the last call.
  ItemCounts Sent(std::string_view key) {
    // The key needs a row with "_title" among the texts, since the result is dereferenced below
    // without a check. Letters are told apart by the English wording of that row.
    const auto title = std::ranges::find(Data().texts, std::string(key) + "_title", &Text::key);
    ItemCounts sent;
    // The insertion comes first in the condition, so a letter with another title is marked as read
    // as well. Asking for "tasks_left" first therefore hides a chest letter that had already come
    // by then, and a later call sees what arrived in between.
    for (const ws::MailInfo& mail : MailOf(anna_.player))
      if (read_.insert(mail.mailid()).second && mail.mailtitle() == title->en)
        for (const ws::CommonItem& item : mail.rewardinfo()) AddCount(sent, item.itemid(), item.itemnumber());
    return sent;
  }
  // The whole span passes in one step with a single update, so the server has to cope with a jump
  // over many periods at once.
  void WaitUntil(int64_t time) {
    clock.SetUtc(double(time));
    server.Update();
  }

  // All that Anna has, and what waits for her in letters.
  ItemCounts Owned() {
    // Letters that were taken are left out because their items are already among those she has.
    // Moving something from a letter to her purse so leaves the sum unchanged, which is what the
    // tests of late claims compare.
    ItemCounts owned = AllItems(anna_.player);
    for (const ws::MailInfo& mail : MailOf(anna_.player))
      for (const ws::CommonItem& item : mail.rewardinfo())
        if (!mail.isget()) AddCount(owned, item.itemid(), item.itemnumber());
    // An item with a count of zero and an item without an entry have to compare as equal.
    std::erase_if(owned, [](const auto& item) { return item.second == 0; });
    return owned;
  }

  engine::LogCapture log_;
  // Rewards grow with the level, so the expected amounts are worked out for kTop, the level she
  // has here.
  SecondPlayer anna_{server, kTop};
  // Ids of the letters that Sent has looked at. Clearing it makes the next call count the same
  // letters again.
  std::set<int> read_;
};

// One track after the other is filled, claimed in part and left to end. The clock runs on from
// track to track, so each is read anew from the latest push instead of from those of the
// beginning.
TEST_F(LeftRewardsTest, AllThatATrackHadReachedIsSentWhenItBeginsAnew) {
  std::set<std::string> tracks;
  for (const auto& told : anna_.game.Pushes<ws::GameUserProg>("game.user.prog"))
    for (const auto& [key, track] : told.progs()) tracks.insert(key);
  EXPECT_EQ(tracks.erase("dragon"), 1u) << "gifts that nobody has to earn";
  EXPECT_GT(tracks.size(), 5u);
  // She needs a clan before the loop, because the track of the guild league is filled through
  // ScoreForClan.
  server.realm.Do([&] {
    Group clan = NewGroup(server.realm, game::GroupType::Clan);
    AddMember(server.realm, clan, anna_.id, game::GroupRoleType::GroupOwner);
  });
  for (const std::string& key : tracks) {
    SCOPED_TRACE(key);
    constexpr int kPlenty = 100'000;
    const bool isOfClan = key == "guildLeague";
    if (isOfClan) WaitUntil(kWeeks.End(kWeeks.Current()) + 2 * kDay);  // its seasons begin with a rest
    // The amount is meant to exceed the last stage of each track, so that the rewards of all
    // stages can be expected below.
    server.realm.Do(
        [&] { isOfClan ? ScoreForClan(anna_.player, kPlenty) : AdvanceTrack(anna_.player, key, kPlenty); });
    // Read after the points were added, so that the end and the sid are those of the season now
    // running.
    const ws::ProgDataItem track =
        anna_.game.Pushes<ws::GameUserProg>("game.user.prog").back().progs().at(key);
    ItemCounts reached;
    for (const ws::StageInfo& stage : track.stageinfo())
      for (const ws::CommonItemInfo& reward : stage.rewards())
        AddCount(reached, reward.itemid(), reward.itemcnt());
    const ws::StageInfo& first = track.stageinfo(0);
    // A track with a single stage is left unclaimed, or its letter would have nothing to bring.
    // With stages of 5 and 7 coins, claiming the first leaves 7 to expect; an item that comes down
    // to zero is removed, because the letters have no entry for it.
    if (track.stageinfo_size() > 1) {
      const ws::ProgClaimReq claim({.claimpg = first.prog(), .sid = track.sid(), .progkey = key});
      EXPECT_EQ(anna_.game.Ask("activity.prog.claim", claim).code, 0);
      for (const ws::CommonItemInfo& reward : first.rewards())
        if ((reached[reward.itemid()] -= reward.itemcnt()) == 0) reached.erase(reward.itemid());
    }
    // One second before the end nothing may have been sent, as she could still claim it herself.
    // The letter is due once kUnderWay has passed as well, the time left for claims that are on
    // their way.
    WaitUntil(track.endtime() - 1);
    EXPECT_EQ(Sent("chests_left"), ItemCounts());
    WaitUntil(track.endtime() + kUnderWay + 1);
    EXPECT_EQ(Sent("chests_left"), reached);
  }
}

// Tasks and chests of a day go out at different times: the tasks with the first update after
// midnight, the chests some minutes later. Both sums are made before the clock moves, while the
// day's tasks are still there.
TEST_F(LeftRewardsTest, ADaysTasksAndTheirChestsAreSent) {
  ItemCounts tasks, chests;
  const TaskDay day = anna_.player.Get<TaskDay>();
  for (const DailyTask& task : day.tasks) {
    // A task that is merely offered isn't done here, so nothing of it may come by letter.
    if (task.isOffered) continue;
    server.realm.Do([&] { Did(anna_.player, task.goal); });
    // Points of a task are not sent as an item. They count towards the day's chests, which are
    // added up next.
    for (const game::ItemConf& reward : game::WorthAt(kTop, task.rewards))
      if (reward.id != game::kTaskPointsKey) AddCount(tasks, reward.id, reward.num);
  }
  // All chests are expected, which holds as long as the tasks done above bring enough points for
  // the last one.
  for (const auto& chest : Data().activities.dailyTaskConfig.detailList.front().detail.chestConfig)
    for (const game::ItemConf& reward : game::WorthAt(kTop, chest.rewardList))
      AddCount(chests, reward.id, reward.num);
  const int64_t midnight = kDays.End(kDays.Current());
  // The same deeds have filled other tracks of the day, such as the harbor's.
  std::map<std::string, ws::ProgDataItem> others;
  // Later pushes overwrite earlier ones, which leaves the latest state of each track.
  for (const auto& told : anna_.game.Pushes<ws::GameUserProg>("game.user.prog"))
    for (const auto& [key, track] : told.progs()) others[key] = track;
  others.erase("dragon");  // gifts that nobody has to earn
  // Tracks that end at another time send their letters later, and stages beyond the progress were
  // not reached. The rest share the title of the task chests, so they go into the same sum.
  for (const auto& [key, track] : others)
    for (const ws::StageInfo& stage : track.stageinfo())
      if (track.endtime() == midnight && stage.prog() <= track.prog())
        for (const ws::CommonItemInfo& reward : stage.rewards())
          AddCount(chests, reward.itemid(), reward.itemcnt());
  WaitUntil(midnight + 1);
  EXPECT_EQ(Sent("tasks_left"), tasks);
  // The player may be looking into a chest.
  EXPECT_EQ(anna_.game.Ask("task.daily.box", ws::GetDailyTaskChestRwdReq({.chestid = 1})).code, 0);
  // Claimed one second after midnight, the first chest was still paid directly. Its content must
  // be missing from the letter, or she would have it twice.
  for (const game::ItemConf& reward : game::WorthAt(
           kTop, Data().activities.dailyTaskConfig.detailList.front().detail.chestConfig.front().rewardList))
    if ((chests[reward.id] -= reward.num) == 0) chests.erase(reward.id);
  // Eleven minutes leave room for the wait after midnight. The letters of the other tracks that
  // ended with the day are in by then, too.
  WaitUntil(midnight + 11 * kMinute);
  EXPECT_EQ(Sent("chests_left"), chests);
}

// Their points open chests until the run is over, and those are sent like any track's.
TEST_F(LeftRewardsTest, PointsOfTheExpeditionsTasksReachItsChests) {
  // The first round has her online when the week ends. In the second she leaves an hour before and
  // comes back three days later, and has to find the same letter.
  for (const bool isThere : {true, false}) {
    SCOPED_TRACE(isThere);
    // Worked out in each round, because the first one has moved the clock into the next week.
    const int64_t end = kWeeks.End(kWeeks.Current());
    WaitUntil(end - kHour);
    server.realm.Do([&] {
      // The counts are written directly, far enough for the tasks to be done, and nothing is
      // claimed. What is expected in the end comes from the chests that their points open.
      for (const int task : {1, 12, 13}) anna_.player.Edit<Expedition>().tasks[task] = {.count = 200};
    });
    if (!isThere) anna_.Leave();
    WaitUntil(end + (isThere ? 0 : 3 * kDay) + kUnderWay + 1);
    if (!isThere) anna_.Enter();
    EXPECT_EQ(Sent("chests_left"), (ItemCounts{{game::kIsLandPowerKey, 20}}));
  }
}

TEST_F(LeftRewardsTest, ChestsOfTheWheelAndTasksOfTheExpeditionAreSent) {
  server.realm.Do([&] {
    anna_.player.Edit<WheelTurns>().byWheel[1] = {.week = kWeeks.Current(), .spun = 8, .chests = 1};
    anna_.player.Edit<Expedition>().tasks[1] = {.count = 40};
  });
  // The task of the expedition goes out when the day ends, the chest of the wheel not before the
  // week does. That is why the two titles are asked for after separate waits.
  WaitUntil(kDays.End(kDays.Current()) + 1);
  EXPECT_EQ(Sent("tasks_left"), (ItemCounts{{game::kCoinKey, game::GivenAMinute(kTop)}}));
  WaitUntil(kWeeks.End(kWeeks.Current()) + 1);
  EXPECT_EQ(Sent("chests_left"), Sum(game::WorthAt(kTop, {{Data().sheets.names.Get("glass+"), 4}})));
}

TEST_F(LeftRewardsTest, BoxesBeyondTheLastLevelOfThePassAreSent) {
  constexpr int kBoxes = 2;
  const ws::BpDetail pass = anna_.game.Pushes<ws::BpPushInfo>("game.bp.info").back().bpconfig().detail();
  const int last = pass.rewardconfig().rbegin()->needpoints(), box = pass.chestconfig().score();
  ItemCounts without, more;
  // Two seasons are played: one that ends just past the last level, and one with points for two
  // boxes more. Their difference is what the boxes brought, whatever the levels themselves are
  // worth.
  for (const int boxes : {0, kBoxes}) {
    server.realm.Do([&] {
      GiveReward(anna_.player, game::kGoldenPassKey, 1);
      // If the last level needed 1000 points and a box 100, the rounds would give 1001 and 1201.
      // The extra point shows that a box which was merely begun doesn't count.
      GiveItems(anna_.player, {{game::kGoldenPassScoreKey, last + boxes * box + 1}});
    });
    WaitUntil(kSeasons.End(kSeasons.Current()) + kMinute);
    // The first round is noted as it is; the second adds what exceeds it. An item that came in the
    // second round alone is compared with zero.
    for (const auto& [item, count] : Sent("pass_left"))
      boxes == 0 ? void(without[item] = count) : AddCount(more, item, count - without[item]);
  }
  ItemCounts inBoxes;
  for (const ws::CommonItemInfo& reward : pass.chestconfig().rewards())
    AddCount(inBoxes, reward.itemid(), kBoxes * reward.itemcnt());
  // What the levels gave in both seasons has cancelled out to zero and would spoil the comparison.
  std::erase_if(more, [](const auto& entry) { return entry.second == 0; });
  EXPECT_EQ(more, inBoxes);

  // She has opened them in a tunnel.
  const ItemCounts owned = Owned();
  // Runs once more than there are boxes: the first two requests are accepted, the third is
  // refused. What she owns stays the same each time, because the content already waits in her
  // letter and merely changes places.
  for (int i = 0; i <= kBoxes; ++i) {
    EXPECT_EQ(anna_.game.Ask("bp.chest.open", ws::BpChestOpenReq()).code == 0, i < kBoxes);
    EXPECT_EQ(Owned(), owned);
  }
}

TEST_F(LeftRewardsTest, WhatAClanHadReachedIsSentToWhoLeavesIt) {
  Group clan;
  server.realm.Do([&] {
    clan = NewGroup(server.realm, game::GroupType::Clan);
    AddMember(server.realm, clan, anna_.id, game::GroupRoleType::GroupOwner);
  });
  WaitUntil(kWeeks.End(kWeeks.Current()) + 2 * kDay);  // its seasons begin with a rest
  // These points reach the first stage alone, so the letter has the coins of three minutes and
  // nothing of later stages.
  server.realm.Do([&] { ScoreForClan(anna_.player, 2 * game::EarnedAMinute(kTop)); });
  const ItemCounts first = {{game::kCoinKey, 3 * game::GivenAMinute(kTop)}};
  // She leaves, joins again and leaves once more. The first time pays what was reached; the second
  // must not, although she has been a member again in between.
  for (const bool isAgain : {false, true}) {
    SCOPED_TRACE(isAgain);
    server.realm.Do([&] { RemoveMember(server.realm, clan, anna_.id); });
    EXPECT_EQ(Sent("chests_left"), isAgain ? ItemCounts() : first);
    server.realm.Do([&] { AddMember(server.realm, clan, anna_.id, game::GroupRoleType::GroupOwner); });
  }
  // At the end of the week she is a member for the third time and was paid already, so the clan's
  // track has nothing left for her.
  WaitUntil(kWeeks.End(kWeeks.Current()) + kUnderWay + 1);
  EXPECT_EQ(Sent("chests_left"), ItemCounts());
}

TEST_F(LeftRewardsTest, ALetterThatMakesRoomForOthersLeavesWhatWasInIt) {
  const ItemCounts owned = Owned();
  // Five more letters than the mailbox keeps, so at least five have to make room while she hasn't
  // opened them.
  constexpr int kCoins = 7, kLetters = game::kMostMails + 5;
  for (int i = 0; i < kLetters; ++i)
    server.realm.Do([&] { SendMail(anna_.player, "mail_welcome", {{game::kCoinKey, kCoins}}); });
  EXPECT_EQ(std::ssize(MailOf(anna_.player)), game::kMostMails);
  // The sum covers purse and mailbox together, so it doesn't matter which letters were dropped.
  // Each of them has to leave its 7 coins in her purse.
  EXPECT_EQ(Owned()[game::kCoinKey], owned.at(game::kCoinKey) + kLetters * kCoins);
}

// The server runs on without her. She is back for longer than a letter lasts before she looks at her mail.
TEST_F(LeftRewardsTest, WhatWasSentWaitsForMonthsUntilItIsTaken) {
  server.realm.Do([&] { AdvanceTrack(anna_.player, "planeTask", 3); });
  anna_.Leave();
  WaitUntil(kDays.End(kDays.Current()) + kUnderWay + 1);
  RenewPeriods(anna_.player);  // as whenever something of hers is ready
  const ItemCounts reached = Sent("chests_left");
  EXPECT_NE(reached, ItemCounts());
  // For the first nine weeks she is away; then she enters without opening her mail, and three more
  // pass.
  for (int week = 0; week < 12; ++week) {
    if (week == 9) anna_.Enter();
    WaitUntil(Now() + 7 * kDay);
    // Without this the letter would count as read after the first look. Finding the same amount
    // each week shows that it was neither lost nor sent a second time.
    read_.clear();
    EXPECT_EQ(Sent("chests_left"), reached) << "after week " << week;
  }
  EXPECT_TRUE(anna_.game.Pushes<ws::PushFailureMailId>("mail.add").empty());
}

// She has claimed it in a tunnel, say, and sees it in her purse.
TEST_F(LeftRewardsTest, WhatWasClaimedInTimeComesOutOfItsLetter) {
  // Copied before the day ends, because the late claims have to name a task of that day.
  const TaskDay day = anna_.player.Get<TaskDay>();
  const DailyTask& task = *std::ranges::find(day.tasks, false, &DailyTask::isOffered);
  const auto& chests = Data().gamePlay.playChestConfigList;
  const auto& chest = *std::ranges::find(chests, kTileMatch, &game::GameplayChestConfigConfData::gamePlayId);
  // The sid tells which season a claim is for. After the end the track begins anew, so it is noted
  // now.
  const int sid = anna_.game.Pushes<ws::GameUserProg>("game.user.prog").back().progs().at("planeTask").sid();
  // Gets one reward ready for each of the seven requests below, all before the same end of a
  // season.
  server.realm.Do([&] {
    AdvanceTrack(anna_.player, "planeTask", 3);
    Did(anna_.player, task.goal);
    // Set after the task was done, so the points are exactly 100 whatever the task changed.
    anna_.player.Edit<TaskDay>().points = 100;
    anna_.player.Edit<Expedition>().tasks[1] = {.count = 40};
    anna_.player.Edit<WheelTurns>().byWheel[1] = {.week = kWeeks.Current(), .spun = 8, .chests = 1};
    SetPlayValue(anna_.player, kTileMatch, "2", std::to_string(chest.needPoints));
    GiveItems(anna_.player, {{game::kGoldenPassScoreKey, 100}});
  });
  ws::GetDailyTaskRwdReq ofDay, ofExpedition;
  ofDay.add_taskids(task.id), ofExpedition.add_taskids(1);
  ws::GetTurnBoxProgressReq ofWheel({.boxprogress = 2, .turntype = 1});
  ofWheel.add_boxrewardindex(0);
  const int64_t end = kSeasons.End(kSeasons.Current());
  // Two updates, because tasks are sent soon after the end and chests not until the wait is over.
  // Afterwards all seven rewards are in letters.
  for (const int minutes : {1, 11}) WaitUntil(end + minutes * kMinute);

  // The requests are of different types. In their serialized form one loop can send them all.
  const std::pair<std::string_view, std::string> claims[] = {
      {"activity.prog.claim",
       ws::ProgClaimReq({.claimpg = 3, .sid = sid, .progkey = "planeTask"}).SerializeAsString()},
      {"task.daily.reward", ofDay.SerializeAsString()},
      {"task.daily.box", ws::GetDailyTaskChestRwdReq({.chestid = 1}).SerializeAsString()},
      {"task.island.reward", ofExpedition.SerializeAsString()},
      {"activity.turn.box", ofWheel.SerializeAsString()},
      {"gameplay.chest.get",
       ws::PlayDataChestReq({.gameplayid = kTileMatch, .chestid = chest.chestId}).SerializeAsString()},
      {"bp.reward.get", ws::GetBPRewardReq({.bprewardid = 2}).SerializeAsString()}};
  const ItemCounts owned = Owned();
  // In the first round each claim has to be accepted, in the second it may be refused. In neither
  // may the sum of purse and letters change: a claim takes out of the letter what it puts into the
  // purse.
  for (const bool isAgain : {false, true})
    for (const auto& [event, claim] : claims) {
      EXPECT_TRUE(anna_.game.Ask(event, claim).code == 0 || isAgain) << event;
      EXPECT_EQ(Owned(), owned) << event;
    }
}

// Rewards are sent at level 14, and then Ben reaches level 15 before his claims arrive. They have
// to bring the amounts of level 14, which he was shown, and the item he picked.
TEST_F(LeftRewardsTest, ALateClaimBringsWhatWasShownAndPickedAlsoAfterANewLevel) {
  constexpr int kLevel = 14, kThreshold = game::EarnedAMinute(kLevel), kAMinute = game::GivenAMinute(kLevel);
  constexpr int kThirdPick = 2;
  SecondPlayer ben(server, kLevel);
  const TaskDay day = ben.player.Get<TaskDay>();
  // A task that pays coins is needed, since the amount of coins is what shows the level it was
  // worked out for.
  const auto paysCoins = [](const DailyTask& task) {
    const auto rewards = game::WorthAt(kLevel, task.rewards);
    return !task.isOffered && game::FindRow(rewards, &game::ItemConf::id, game::kCoinKey);
  };
  const DailyTask& task = *std::ranges::find_if(day.tasks, paysCoins);
  server.realm.Do([&] {
    AdvanceTrack(ben.player, "deliverLeague", kThreshold);
    Did(ben.player, task.goal);
    ben.player.Edit<TaskDay>().points = 100;
    SetPlayValue(ben.player, kTileMatch, "2", "7");
    GiveItems(ben.player, {{game::kGoldenPassScoreKey, 450}});
  });
  const int sid =
      ben.game.Pushes<ws::GameUserProg>("game.user.prog").back().progs().at("deliverLeague").sid();
  const int64_t end = kSeasons.End(kSeasons.Current());
  for (const int minutes : {1, 11}) WaitUntil(end + minutes * kMinute);
  server.realm.Do([&] {
    // Exactly the stars that are missing for the next level, counted from those he has.
    const int stars = Data().levels.GetOrDefault(kLevel + 1)->exp - CountItem(ben.player, game::kExpKey);
    GiveItems(ben.player, {{game::kExpKey, stars}});
  });
  ASSERT_EQ(CountItem(ben.player, game::kLevelKey), kLevel + 1);

  ws::GetDailyTaskRwdReq ofDay;
  ofDay.add_taskids(task.id);
  ws::GetBPRewardReq ofPass({.bprewardid = 10});
  ofPass.add_selectindex(kThirdPick);
  // Counts what he holds and not his letters, so the difference is what the claim has moved into
  // his hands.
  const auto brings = [&](std::string_view event, const google::protobuf::MessageLite& claim, int item) {
    const int before = CountItem(ben.player, item);
    EXPECT_EQ(ben.game.Ask(event, claim).code, 0) << event;
    return CountItem(ben.player, item) - before;
  };
  const ws::ProgClaimReq ofLeague({.claimpg = kThreshold, .sid = sid, .progkey = "deliverLeague"});
  EXPECT_EQ(brings("activity.prog.claim", ofLeague, game::kCoinKey), 3 * kAMinute);
  EXPECT_EQ(brings("task.daily.reward", ofDay, game::kCoinKey), 2 * kAMinute);
  const ws::GetDailyTaskChestRwdReq ofTasks({.chestid = 1});
  EXPECT_EQ(brings("task.daily.box", ofTasks, game::kCoinKey), 2 * kAMinute);
  const ws::PlayDataChestReq ofGame({.gameplayid = kTileMatch, .chestid = 201});
  EXPECT_EQ(brings("gameplay.chest.get", ofGame, Data().sheets.names.Get("glass")), 3);
  // The pick is an index from zero, so 2 chooses the third of the items on offer. The letter had
  // to do without his choice; the claim still gets it.
  EXPECT_EQ(brings("bp.reward.get", ofPass, Data().sheets.names.Get("steel")), 6);
}

}  // namespace
}  // namespace server
