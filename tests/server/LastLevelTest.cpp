// From the last level on stars count for nothing, and what was paid in them is paid in coins. So whoever gets
// there in the middle of something is told at once what it brings now, and gets that.
#include <gmock/gmock.h>

#include "game/player/CommonItems.h"
#include "game/protocol/Game.h"
#include "game/rules/Worth.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Items.h"
#include "server/features/LiveEvents.h"
#include "server/features/Mail.h"
#include "server/features/Tasks.h"
#include "server/features/Tracks.h"
#include "tests/SecondPlayer.h"
#include "tests/TestServer.h"

namespace server {
namespace {

using game::kLastLevel;
using game::kLearningKey;
using game::ToItemConfs;

using Told = std::map<std::string, std::vector<ItemConf>>;  // what can be won, by what has to be done

// The order of the list is kept, so comparing two results also compares the order of the rewards.
std::vector<ItemConf> ToItemConfs(const game::Repeated<ws::ItemInfo>& list) {
  std::vector<ItemConf> items;
  for (const ws::ItemInfo& item : list) items.push_back({item.itemid(), int(item.itemnum())});
  return items;
}

// All that the player has been told last, and what the games say when they are asked.
Told RewardsOf(SecondPlayer& who) {
  // Each key names the kind and the id of what has to be done. A push further back in the list
  // overwrites the same key, so what was told last stays, and two players are compared by
  // comparing their maps.
  Told all;
  for (const auto& push : who.game.Pushes<ws::GameUserProg>("game.user.prog"))
    for (const auto& [key, track] : push.progs())
      for (int stage = 0; stage < track.stageinfo_size(); ++stage)
        all[fmt::format("track {} {}", key, stage)] = ToItemConfs(track.stageinfo(stage).rewards());
  for (const auto& push : who.game.Pushes<ws::PushActivityInfo>("game.activity.info"))
    for (const auto& event : push.activityconfigs())
      for (const auto& level : event.activityrewards())
        all[fmt::format("event {} {}", event.id(), level.level())] = ToItemConfs(level.rewardlist());
  for (const auto& push : who.game.Pushes<ws::PushIslandDailyTask>("game.island.task"))
    for (const ws::TaskCommonInfo& task : push.list())
      all[fmt::format("expedition's task {}", task.taskid())] = ToItemConfs(task.taskrewardlist());
  for (const auto& push : who.game.Pushes<ws::PushUserDailyTask>("game.daily.task"))
    for (const ws::ChestInfo& chest : push.chestlist())
      all[fmt::format("day's chest {}", chest.chestid())] = ToItemConfs(chest.rewards());
  for (const auto& push : who.game.Pushes<ws::PushMailBoxInfo>("game.mail.box.info"))
    for (const ws::MailInfo& mail : push.mailinfo())
      all[fmt::format("letter {}", mail.mailid())] = ToItemConfs(mail.rewardinfo());
  // The chests of the games are asked for, with one request a game, not read from pushes. The
  // asking has an effect of its own, for which Begin calls this function and drops the result.
  for (const auto& row : Data().gamePlay.playChestConfigList) {
    const ws::PlayDataFindReq request({.gameplayid = row.gamePlayId});
    const auto reply = who.game.Ask("gameplay.data.find", request).As<ws::PlayDataFindResp>();
    for (const ws::ChestInfo& chest : reply.chestlist())
      all[fmt::format("game {} chest {}", row.gamePlayId, chest.chestid())] = ToItemConfs(chest.rewards());
  }
  return all;
}

class LastLevelTest : public testing::Test, protected TestServer {
 protected:
  // Something of each kind is under way.
  void Begin(SecondPlayer& who) {
    RewardsOf(who);  // seasons of games begin
    server.realm.Do([&] {
      for (const LiveEvent& event : Rows<LiveEvent>()) Did(who.player, GoalFor(kLastLevel, event.counts));
      for (const auto& push : who.game.Pushes<ws::GameUserProg>("game.user.prog"))
        for (const auto& [key, track] : push.progs()) AdvanceTrack(who.player, key, 1);
      // WhatIsToldIsPaid opens this letter and expects the worth of its five in coins.
      SendMail(who.player, "tasks_left", {{kLearningKey, 5}});
    });
  }
  void Rise(SecondPlayer& who) {
    // Only the missing stars are given: if the level asks for 1000 and the player holds 300, it is
    // 700.
    const int stars = Data().levels.GetOrDefault(kLastLevel)->exp - CountItem(who.player, game::kExpKey);
    server.realm.Do([&] { GiveItems(who.player, {{game::kExpKey, stars}}); });
    // A failed ASSERT leaves only this helper; the test that called it goes on.
    ASSERT_EQ(CountItem(who.player, game::kLevelKey), kLastLevel);
  }

  engine::LogCapture log_;
};

TEST_F(LastLevelTest, WhatWasBegunBeforeBringsWhatItBringsThere) {
  SecondPlayer anna(server, kLastLevel - 1), ben(server, kLastLevel);
  Begin(anna), Begin(ben);
  // Without a difference here, the equality after Rise would prove nothing.
  EXPECT_NE(RewardsOf(anna), RewardsOf(ben));
  Rise(anna);
  EXPECT_EQ(RewardsOf(anna), RewardsOf(ben));

  // Each player has other tasks.
  const auto tasks = anna.game.Pushes<ws::PushUserDailyTask>("game.daily.task").back();
  // The loop below would pass on an empty list without having checked anything.
  EXPECT_GT(tasks.list_size(), 0);
  for (const ws::TaskCommonInfo& task : tasks.list()) {
    // The last three digits of a task's id are the id of its row: 12007 belongs to row 7.
    const DailyTask& row = *game::FindRow(Rows<DailyTask>(), &DailyTask::id, task.taskid() % 1000);
    EXPECT_EQ(ToItemConfs(task.taskrewardlist()), game::WorthAt(kLastLevel, row.rewards)) << row.id;
  }
}

// They stand there with the stars of weeks when there are more levels one day.
TEST_F(LastLevelTest, WhoeverWasThereBeforeNewLevelsCameGoesOnWithTheNextAndLosesNothing) {
  constexpr int kWasLast = 30, kStarsForACoin = 4;
  SecondPlayer anna(server, kLastLevel);
  // Taking levels away leaves the stars, so she now stands at level 30 with far more than the next
  // one needs, as somebody would for whom 30 had been the last.
  server.realm.Do([&] { PayItems(anna.player, {{game::kLevelKey, kLastLevel - kWasLast}}); });
  const int stars = CountItem(anna.player, game::kExpKey),
            next = Data().levels.GetOrDefault(kWasLast + 1)->exp;
  clock.Sleep(kDay);
  Play(1);
  EXPECT_EQ(CountItem(anna.player, game::kLevelKey), kWasLast);
  // What is left is exactly what the next level asks for, yet the level hasn't changed. The single
  // star given below is what lifts her.
  EXPECT_EQ(CountItem(anna.player, game::kExpKey), next);

  const int gems = CountItem(anna.player, game::kDiamondKey);
  server.realm.Do([&] { GiveItems(anna.player, {{game::kExpKey, 1}}); });
  EXPECT_EQ(CountItem(anna.player, game::kLevelKey), kWasLast + 1);
  EXPECT_GT(CountItem(anna.player, game::kDiamondKey), gems) << "each level has its rewards";

  // Coins are counted after the new level has brought its rewards, so the difference holds the
  // letter alone.
  const int coins = CountItem(anna.player, game::kCoinKey), letter = MailOf(anna.player).back().mailid();
  EXPECT_EQ(anna.game.Ask("mail.reward.get", ws::GetMailRewardReq({.mailid = letter})).code, 0);
  // The stars that were cut off come back as coins: with 10,000 stars and 6,000 for the next level
  // it is 4,000 / 4 = 1,000. The tolerance of one leaves room for rounding.
  EXPECT_NEAR(CountItem(anna.player, game::kCoinKey) - coins, (stars - next) / kStarsForACoin, 1);
}

TEST_F(LastLevelTest, WhatIsToldIsPaid) {
  SecondPlayer anna(server, kLastLevel - 1);
  Begin(anna);
  const auto& tasks = anna.player.Get<TaskDay>().tasks;
  // The first task that is no longer a mere offer. It is copied, because the list belongs to the
  // player's state, which changes below.
  const DailyTask task = *std::ranges::find(tasks, false, &DailyTask::isOffered);
  // The goal is reached before the last level and the reward claimed after it, so the payment has
  // to follow the new level and not the one at which the work was done.
  server.realm.Do([&] { Did(anna.player, task.goal); });
  Rise(anna);
  // Counted after Rise, so that nothing the new level brings is taken for the task's reward.
  const int coins = CountItem(anna.player, game::kCoinKey);
  ws::GetDailyTaskRwdReq claim;
  claim.add_taskids(task.id);
  EXPECT_EQ(anna.game.Ask("task.daily.reward", claim).code, 0);
  const int letter = MailOf(anna.player).back().mailid();
  EXPECT_EQ(anna.game.Ask("mail.reward.get", ws::GetMailRewardReq({.mailid = letter})).code, 0);
  // The task pays its worth at the last level, and the letter five minutes of GivenAMinute: at 20
  // a minute that is 100 coins. The lookup with at() throws if the task's worth has no coins in
  // it.
  const ItemCounts won = Sum(game::WorthAt(kLastLevel, task.rewards));
  EXPECT_EQ(CountItem(anna.player, game::kCoinKey) - coins,
            won.at(game::kCoinKey) + 5 * game::GivenAMinute(kLastLevel));
}

}  // namespace
}  // namespace server
