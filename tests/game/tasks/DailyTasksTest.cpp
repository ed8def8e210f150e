// A day of tasks, through real touches and sockets.
#include <gmock/gmock.h>

#include "engine/core/EventBus.h"
#include "game/net/WebsocketClient.h"
#include "game/player/PlayerDataChangeEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Worth.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/tasks/TaskDialog.h"
#include "game/ui/UIModule.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/features/Tasks.h"
#include "tests/TempFolder.h"
#include "tests/game/tasks/TaskFarm.h"

namespace game {
namespace {

using server::TaskDay;
// The expected coins of the chests are worked out from the same constant, so they follow when the
// level is changed.
constexpr int kLevel = 12;

// Does on the server what so many of the day's first tasks ask for.
void Complete(TaskFarm& farm, int count) {
  farm.OnServer([&](server::Player& player) {
    for (const server::DailyTask& task : player.Get<TaskDay>().tasks) {
      // The countdown stands behind the check of the kind, so other tasks don't use it up: with a
      // count of 2 and the kinds main, other, main, both main tasks are done. If the day has fewer
      // main tasks than asked for, those are done and nothing complains.
      if (task.kind == server::DailyTask::kMain && count-- > 0) server::Did(player, task.goal);
    }
  });
}

TEST(DailyTasksTest, OneOfferIsAcceptedOneRefusedAndBothAreInTheRecords) {
  TaskFarm farm(kLevel);
  const auto offers = farm.Tasks().TypeAccessibleShowTask();
  ASSERT_GE(offers.size(), 4u);
  // More offers exist than are shown. Without this reserve, the gaps below would stay empty for
  // want of tasks, and not because they have to wait.
  ASSERT_GT(farm.Tasks().TypeAccessibleTask.size(), offers.size());
  farm.OpenTab("salleTaskToggle");
  farm.Picture("hall");

  farm.Tap("salleTaskPanel/rows/0/button");
  farm.Picture("talk");
  // Going back is neither a yes nor a no, so the number of offers must stay as it was.
  farm.person.PressBack();
  farm.test.Play(0.5);
  EXPECT_EQ(farm.person.Find("TaskDialog")->Get<Group>()->alpha, 1) << "the window is back on every way out";
  EXPECT_EQ(farm.Tasks().TypeAccessibleShowTask().size(), offers.size());

  farm.Tap("salleTaskPanel/rows/0/button");
  farm.Tap("acceptButton");
  // The offers were fetched before any tap, so the first entry still names the task that has just
  // left the list.
  EXPECT_TRUE(farm.Tasks().TypeAcceptedTask.contains(offers[0].taskid()));
  EXPECT_TRUE(farm.person.Sees("salleTaskPanel/rows/0/button")) << "others still wait for an answer";
  farm.Tap("salleTaskPanel/rows/0/button");
  farm.Tap("refuseButton", 3);
  EXPECT_EQ(farm.Tasks().TypeAccessibleShowTask().size(), offers.size() - 2) << "gaps stay for a while";
  EXPECT_EQ(farm.Differences(), "");

  // The server's own records, this time.
  farm.Tap("TaskDialog/CloseButton");
  // With the client's own list emptied, the dialog can show only what it is sent when it opens.
  farm.Tasks().TaskRecordInfos.clear();
  farm.OpenTab("salleTaskToggle");
  farm.Tap("recordButton");
  // The refusal came second and stands in the first row: the latest answer is on top.
  EXPECT_TRUE(farm.person.Sees("TaskRecordDialog/rows/0/taskRefuse"));
  EXPECT_TRUE(farm.person.Sees("TaskRecordDialog/rows/1/taskAccept"));
  farm.Picture("records");
  farm.Tap("descTab");
  farm.Picture("help");

  // The two gaps are filled only after this wait. If four offers were shown at first, two are left
  // until now, and there must be four again.
  farm.test.clock.Sleep(5 * 60);
  farm.test.Play(2);
  EXPECT_GE(farm.Tasks().TypeAccessibleShowTask().size(), 4u);
}

TEST(DailyTasksTest, SowingCountsAndGoLeadsToTheSeed) {
  TaskFarm farm(kLevel);
  farm.OnServer([](server::Player& player) {
    // This replaces the whole day with a single task, so that every number below is known: two
    // plots of wheat to sow, 20 points and 7 coins to earn.
    player.Edit<TaskDay>().tasks = {{.id = 1,
                                     .type = int(TaskType::Plant),
                                     .goal = {server::Verb::Sowed, kWheat, 2},
                                     .rewards = {{kTaskPointsKey, 20}, {kCoinKey, 7}}}};
  });
  // The task was changed on the server only. The client learns of it by asking for its assets
  // again, and the answer needs the second of play that follows.
  WebsocketClient::SendEvent("user.asset.get", ws::GetUserAssetReq());
  farm.test.Play(1);

  farm.OpenTab("dailyTakToggle");
  farm.Tap("dailyTaskPanel/rows/0/goButton", 1.5);
  ASSERT_FALSE(farm.person.Sees("HarvestDialog")) << "an empty plot comes before ripe wheat";
  EXPECT_TRUE(farm.ArrowIsOn("PlantPanel/seeds/0"));
  EXPECT_THAT(farm.person.Read("PlantPanel/seeds/0/stockText"), testing::HasSubstr("/")) << "it is wanted";
  Album::Add("tasks-arrow-seed");
  std::vector<Soil*> empty;
  std::ranges::copy_if(Soil::GetSoils(), std::back_inserter(empty),
                       [](const Soil* plot) { return !plot->plant; });
  // Some plots must be taken, or else the check above, that an empty plot is preferred to a ripe
  // one, would have had nothing to choose between.
  ASSERT_LT(empty.size(), Soil::GetSoils().size()) << "ripe wheat";
  farm.DragOver("PlantPanel/seeds/0", empty);
  farm.test.Play(1.5);
  // The badge counts finished tasks and not plots: two were needed, and they make one.
  EXPECT_EQ(farm.person.Read("taskButton/redCount"), "1");

  const int coins = farm.Count(kCoinKey);
  farm.Tap("taskButton/button");
  EXPECT_THAT(farm.person.Read("dailyTaskPanel/rows/0/questName"), testing::HasSubstr("(2/2)"));
  // The wait is short on purpose, so that the points are still in flight when the bar is looked
  // at. Three seconds later it has to be at rest.
  farm.Tap("dailyTaskPanel/rows/0/completedButton", 0.5);
  const auto* points =
      engine::Run::Get<ResourceAnimController>().GetResourceBar(ResourcePageBarType::TaskBar);
  ASSERT_TRUE(points);
  EXPECT_TRUE(points->IsBusy()) << "they fly to where they are counted";
  Album::Add("tasks-points");
  farm.test.Play(3);
  EXPECT_FALSE(points->IsBusy());
  EXPECT_EQ(farm.Count(kCoinKey), coins + 7);
  // The 20 points of the task put the slider at 20 / 30 / 3, about 0.222. The tolerance is for
  // rounding only.
  EXPECT_NEAR(farm.person.Find("dailyTaskPanel/slider")->Get<Slider>()->value, 20.f / 30 / 3, 0.001);
  farm.Picture("all-done");
  farm.Tap("hallButton");
  EXPECT_TRUE(farm.person.Sees("salleTaskPanel"));
  EXPECT_EQ(farm.Differences(), "");
}

TEST(DailyTasksTest, AChestOpensOnceAndMidnightClosesIt) {
  TaskFarm farm(kLevel);
  Complete(farm, 3);  // enough for two chests
  farm.Tap("taskButton/button");
  // The tasks are done but not yet claimed, so there are no points for the chest. A tap now brings
  // up its bubble and doesn't open it.
  farm.Tap("dailyTaskPanel/track/0/button");
  EXPECT_TRUE(farm.person.Sees("TaskChestBubble"));
  farm.Picture("chest-bubble");
  farm.Tap("dailyTaskPanel/rows/0/completedButton", 2);
  EXPECT_EQ(farm.Tasks().GetCompletedTaskCount(), 0) << "one press is enough for all that wait";
  for (int i = 0; i < 3; ++i)
    EXPECT_FALSE(farm.person.Sees(fmt::format("dailyTaskPanel/rows/{}/goButton", i))) << "no row moves up";
  farm.Picture("daily");

  // The coins are counted after the tasks have paid, so the difference below comes from the chests
  // alone.
  const int coins = farm.Count(kCoinKey);
  farm.Tap("dailyTaskPanel/track/0/button", 3);
  farm.person.PressBack();
  farm.test.Play(2);
  // The second tap on the same chest must neither show the prizes again nor pay: the sum below has
  // room for one opening only.
  farm.Tap("dailyTaskPanel/track/0/button");
  EXPECT_FALSE(farm.person.Sees("CloverChestAnimDialog"));
  // One tap has opened both chests, and their shares add up to six times the amount. If that
  // amount were 10, the player would have 60 coins more.
  EXPECT_EQ(farm.Count(kCoinKey), coins + (2 + 4) * GivenAMinute(kLevel));
  EXPECT_EQ(farm.Differences(), "");
  farm.Tap("starButton");
  Album::Add("tasks-opened");

  // Only the number of the task is kept, as the entry itself has to be gone from the map after
  // midnight.
  const int yesterdays = farm.Tasks().TypeAcceptedTask.begin()->first;
  // This sleeps for exactly what is left of the server's day. The seconds of play after it let the
  // client notice the new day and fetch its tasks.
  farm.test.clock.Sleep(double(server::kDays.End(server::kDays.Current()) - server::Now()));
  farm.test.Play(5);
  EXPECT_FALSE(farm.Tasks().TypeAcceptedTask.contains(yesterdays));
  EXPECT_EQ(farm.Tasks().TypeAcceptedTask.size(), 7u);
  EXPECT_EQ(farm.Tasks().GetChestStatus(ChestType::Novice), ChestStatus::UnCompleted);
  EXPECT_FALSE(farm.Tasks().TypeAccessibleShowTask().empty());
  EXPECT_EQ(farm.Differences(), "");
}

TEST(DailyTasksTest, ATaskThatIsClaimedAsMidnightPassesPaysItsCoinsAndNoPoints) {
  TaskFarm farm(kLevel);
  Complete(farm, 2);
  farm.Tap("taskButton/button");
  // Nothing is played between this sleep and the tap, so the window still shows yesterday's row
  // when it is pressed, and the claim reaches a server where the new day has begun.
  farm.test.clock.Sleep(double(server::kDays.End(server::kDays.Current()) - server::Now()));
  ASSERT_TRUE(farm.person.Tap("dailyTaskPanel/rows/0/completedButton"));
  farm.test.Play(5);
  // Points belong to the day they were earned on, so the new day starts from zero although the
  // claim was accepted.
  EXPECT_EQ(farm.Count(kTaskPointsKey), 0);
  EXPECT_EQ(farm.Differences(), "");
}

TEST(DailyTasksTest, TheBadgeStaysUntilOneTapHasOpenedAllChestsThatWait) {
  TaskFarm farm(kLevel);
  Complete(farm, 7);
  farm.Tap("taskButton/button");
  farm.Tap("dailyTaskPanel/rows/0/completedButton", 3);
  const int chests = farm.Tasks().GetCompletedChestCount();
  // With a single chest, the test couldn't tell whether one tap opens one or all.
  ASSERT_GE(chests, 2);
  farm.Tap("TaskDialog/CloseButton", 1);
  // All tasks have been claimed by now, so the number on the badge is that of the chests alone.
  EXPECT_EQ(farm.person.Read("taskButton/redCount"), std::to_string(chests));

  farm.Tap("taskButton/button");
  std::vector<int> coins;
  // Each change of the player's data notes the coins at that moment. If the answer for one chest
  // overwrote what another had brought, the list would step down, as in 100, 160, 130, and no
  // longer be sorted.
  const auto counts = Subscribe<PlayerDataChangeEvent>(
      [&](const PlayerDataChangeEvent&) { coins.push_back(farm.Count(kCoinKey)); });
  farm.Tap("dailyTaskPanel/track/0/button", 3);
  EXPECT_TRUE(std::ranges::is_sorted(coins)) << "no answer takes away what another chest brings";
  farm.Picture("chests");
  farm.person.PressBack();
  farm.test.Play(2);
  EXPECT_FALSE(farm.person.Sees("CloverChestAnimDialog"));
  EXPECT_EQ(farm.Tasks().GetCompletedChestCount(), 0);
  EXPECT_EQ(farm.Differences(), "");
  farm.Tap("TaskDialog/CloseButton", 1);
  EXPECT_FALSE(farm.person.Sees("taskButton/redCount"));
}

TEST(DailyTasksTest, AChestWhosePrizesArePresentedAtMidnightPays) {
  TaskFarm farm(kLevel);
  Complete(farm, 3);
  farm.Tap("taskButton/button");
  farm.Tap("dailyTaskPanel/rows/0/completedButton", 2);
  const int coins = farm.Count(kCoinKey);
  // The clock stops two seconds before midnight. The tap then plays for four, so the day changes
  // while the prizes are on show.
  farm.test.clock.Sleep(double(server::kDays.End(server::kDays.Current()) - server::Now()) - 2);
  farm.Tap("dailyTaskPanel/track/0/button", 4);
  farm.person.PressBack();
  farm.test.Play(2);
  // This is the same sum as on a day without a midnight: the chests were opened in time, and the
  // change of day takes nothing back.
  EXPECT_EQ(farm.Count(kCoinKey), coins + (2 + 4) * GivenAMinute(kLevel));
  EXPECT_EQ(farm.Differences(), "");
}

TEST(DailyTasksTest, ARefusedClaimAndACutLineLoseNothingAndPayOnce) {
  TaskFarm farm(kLevel);
  Complete(farm, 1);
  const int waiting = farm.Tasks().GetCompletedTaskCount();
  // From here on the server answers this one request with an error, until the map is cleared.
  farm.test.server.game.refused["task.daily.reward"] = NetWorkErrorCode::StateError;
  farm.Tap("taskButton/button");
  farm.Tap("dailyTaskPanel/rows/0/completedButton", 3);
  // After the refusal the client has to stand where it stood before the tap: no points, and the
  // task still waiting to be claimed.
  EXPECT_EQ(farm.Tasks().TaskPoints, 0);
  EXPECT_EQ(farm.Tasks().GetCompletedTaskCount(), waiting);
  EXPECT_EQ(farm.Differences(), "");

  farm.test.server.game.refused.clear();
  // The line is cut before the tap, so the claim can't be answered over it. The player has to
  // connect again first.
  farm.test.web.Cut();
  ASSERT_TRUE(farm.person.Tap("dailyTaskPanel/rows/0/completedButton"));
  ASSERT_TRUE(farm.person.WaitFor("ReConnectDialog"));
  farm.Tap("ReConnectDialog/confirmButton", 3);
  EXPECT_EQ(farm.Differences(), "");
  farm.OpenTab("dailyTakToggle");
  farm.Tap("dailyTaskPanel/rows/0/completedButton", 2);
  // The task was claimed three times: refused, cut off, and once more after connecting again. It
  // pays 20 points, and a second payment would show as 40.
  EXPECT_EQ(farm.Tasks().TaskPoints, 20);
  EXPECT_EQ(farm.Count(kTaskPointsKey), 20);
  EXPECT_EQ(farm.Differences(), "");
}

TEST(DailyTasksTest, TasksComeWithTheHarborAndOutlastARestart) {
  const TempFolder folder;
  std::string before;
  size_t shown = 0;
  {
    TaskFarm farm(folder, TaskFarm::kStart);
    farm.OpenTab("dailyTakToggle");
    // Until the daily tasks open, the same tab shows the growth tasks in their place.
    EXPECT_TRUE(farm.person.Sees("growthTaskPanel") && !farm.person.Sees("dailyTaskPanel"));
    EXPECT_TRUE(farm.Tasks().TypeAcceptedTask.empty());

    farm.OnServer([](server::Player& player) {
      server::GiveItems(player,
                        {{kExpKey, Run::Get<server::Content>().levels.growConfig.levelConfig[8].exp}});
    });
    Complete(farm, 1);
    farm.Tasks().UpdateTaskAction(farm.Tasks().TypeAccessibleShowTask().at(0).taskid(), ws::Accept);
    farm.test.Play(1);
    EXPECT_GT(farm.Tasks().GetCompletedTaskCount(), 0);
    before = farm.OfClient();
    // This is counted after one offer was accepted, so it includes the gap, which has to be there
    // after the restart too.
    shown = farm.Tasks().TypeAccessibleShowTask().size();
  }
  {
    TaskFarm farm(folder, TaskFarm::kStart + 30);
    EXPECT_EQ(farm.OfClient(), before);
    EXPECT_EQ(farm.Tasks().TypeAccessibleShowTask().size(), shown) << "a restart fills no gap";
    for (const ws::TaskCommonInfo& offer : farm.Tasks().TypeAccessibleShowTask())
      farm.Tasks().UpdateTaskAction(offer.taskid(), ws::Accept);
    // The answers need time to reach the server before the session ends, or the next one would
    // start with the old offers.
    farm.test.Play(1);
  }
  {
    TaskFarm farm(folder, TaskFarm::kStart + 60);
    EXPECT_TRUE(farm.Tasks().TypeAccessibleShowTask().empty()) << "not even when all are taken";
  }
}

TEST(DailyTasksTest, WhoRefusesAllOffersWaitsForOthersAfterARestartToo) {
  const TempFolder folder;
  {
    TaskFarm farm(folder, TaskFarm::kStart);
    farm.OnServer([](server::Player& player) {
      server::GiveItems(player,
                        {{kExpKey, Run::Get<server::Content>().levels.growConfig.levelConfig[8].exp}});
    });
    const auto offers = farm.Tasks().TypeAccessibleShowTask();
    ASSERT_FALSE(offers.empty());
    // Others are in reserve, so an empty list after the restart means that the player has to wait,
    // and not that no tasks are left.
    ASSERT_GT(farm.Tasks().TypeAccessibleTask.size(), offers.size());
    for (const ws::TaskCommonInfo& offer : offers) farm.Tasks().UpdateTaskAction(offer.taskid(), ws::Refuse);
    farm.test.Play(1);
  }
  TaskFarm farm(folder, TaskFarm::kStart + 30);
  EXPECT_TRUE(farm.Tasks().TypeAccessibleShowTask().empty());
}

TEST(DailyTasksTest, PushesAreTakenAsTheyAreMeant) {
  TaskFarm farm(kLevel);
  // The message is made by hand and given straight to the client, so no server has to come up with
  // these cases.
  ws::PushDailyTaskChange push;
  const auto add = [&](int id, TaskType type, int target, int unitId = 0) {
    ws::TaskCommonInfo& task = *push.add_list();
    task.set_taskid(id);
    TaskCondition& condition = *task.add_taskcondinfo();
    condition.set_condtype(int(type));
    condition.set_condneedid(target);
    condition.set_unitid(unitId);
  };
  add(1, TaskType::ForTrainNeed, kWheat, kPlowland);
  // These two ask for the same kind of delivery and differ only in the item. Where the item comes
  // from decides the type: an egg becomes a matter of feeding, bread one of producing.
  add(2, TaskType::ForPlaneNeed, kEgg);
  add(3, TaskType::ForPlaneNeed, TaskFarm::kBread);
  // This task isn't taken up at once. It is held back until its own visitor, 777, is reported, and
  // the report of 778 mustn't release it.
  add(4, TaskType::NpcOrder, 777);
  push.add_list()->set_taskid(5);
  farm.Tasks().GetPushDailyTaskChange(push);

  auto& tasks = farm.Tasks().TypeAcceptedTask;
  EXPECT_EQ(TypeOf(ConditionOf(tasks.at(1))), TaskType::Plant);
  EXPECT_EQ(TypeOf(ConditionOf(tasks.at(2))), TaskType::FeedCount);
  EXPECT_EQ(TypeOf(ConditionOf(tasks.at(3))), TaskType::ProduceCount);
  EXPECT_FALSE(tasks.contains(5)) << "it has no condition";
  farm.Tasks().UpdateTaskByNpc(778);
  EXPECT_FALSE(tasks.contains(4));
  farm.Tasks().UpdateTaskByNpc(777);
  EXPECT_TRUE(tasks.contains(4));
  // Task 4 has been accepted by now but isn't among the new ones, and task 5 was dropped. The
  // extra parentheses keep the macro from splitting the set at its commas.
  EXPECT_EQ(farm.Tasks().NewTaskId, (std::set{1, 2, 3}));
}

}  // namespace
}  // namespace game
