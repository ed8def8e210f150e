/*
 * Runs countdown tasks through the engine's steps and counts how often they end. The fixture sets
 * the server's clock to 1000 and marks the game as configured. Start hands a task to the manager,
 * makes the bubble its monitor and updates the task once; Wait then lets time pass. The tasks of a
 * test share one bubble, so its counts add up over them, while each house counts for itself.
 */
#include "game/shell/time/EntityTaskManager.h"

#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/shell/MonoSingleton.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"

namespace game {
namespace {

struct House : BasicTask {
  int finished = 0;
  void Complete() override {
    BasicTask::Complete();
    ++finished;
  }
};

struct Bubble : Component, ITaskMonitor {
  int progress = 0, complete = 0;
  void TaskProgress(BasicTask&) override { ++progress; }
  void TaskComplete(BasicTask& task) override {
    ++complete;
    // The bubble takes itself off while it is being told, so the manager has to bear a removal in
    // the middle of its notifications.
    Run::Get<EntityTaskManager>().RemoveTaskMonitor(this, task.Key());
  }
};

class EntityTaskManagerTest : public testing::Test {
 protected:
  EntityTaskManagerTest() {
    run.Get<ServerTimeManager>().SetTimeStamp(1000);
    run.Get<Situation>().isGetGameConfigResp = true;
    MonoSingleGenerator<GameEngine>::Entity();
  }
  void Wait(double seconds) {
    // Quarters are exact in binary, so 9.5 seconds are 38 steps without drift. A remainder below a
    // quarter still takes a full step.
    for (; seconds > 0; seconds -= 0.25) run.Get<Engine>().Step(0.25);
  }
  // Starts a countdown that a bubble shows, as the bubbles over buildings do.
  std::shared_ptr<House> Start(std::string key, int begin, float seconds) {
    auto task = BasicTask::CreateTask<House>(std::move(key), begin, seconds);
    tasks.ExecuteTask(task);
    tasks.AddTaskMonitor(bubble, task->Key());
    task->Update();
    return task;
  }

  engine::Run run;
  EntityTaskManager& tasks = run.Get<EntityTaskManager>();
  Bubble* bubble = Object::Create("bubble")->Add<Bubble>();
};

TEST_F(EntityTaskManagerTest, ATaskIsDoneAtItsTimeAndOnce) {
  // Of 60 seconds 50 are gone, so 10 remain: open after 9.5, done after 10.5.
  const auto begunEarlier = Start("a", DateUtil::NewDate() - 50, 60);
  EXPECT_EQ(bubble->progress, 1);
  Wait(9.5);
  run.Get<ServerTimeManager>().SetTimeStamp(900);  // the server's clock doesn't change a countdown that runs
  EXPECT_EQ(begunEarlier->finished, 0);
  EXPECT_GT(bubble->progress, 20);
  Wait(1);
  EXPECT_EQ(begunEarlier->finished, 1);

  // Over 40 seconds ago, so it completes within Start, before the engine steps.
  const auto overAlready = Start("b", DateUtil::NewDate() - 50, 10);
  EXPECT_EQ(overAlready->finished, 1);
  Wait(1);
  EXPECT_EQ(overAlready->finished, 1);
  EXPECT_EQ(bubble->complete, 2);
  EXPECT_EQ(tasks.GetExecutingTask("b"), nullptr);
}

TEST_F(EntityTaskManagerTest, ATaskCanBeReplacedCompletedAndCancelled) {
  const auto first = Start("a", DateUtil::NewDate(), 60);
  const auto second = Start("a", DateUtil::NewDate(), 30);
  EXPECT_EQ(tasks.GetExecutingTask("a"), second);
  tasks.CompleteTask("a");
  EXPECT_EQ(second->finished, 1);
  EXPECT_EQ(bubble->complete, 1);

  const auto third = Start("a", DateUtil::NewDate(), 5);
  tasks.CancelTask("a");
  tasks.CancelTask("nothing");
  // Longer than either countdown, so one that still ran would show.
  Wait(70);
  EXPECT_EQ(first->finished + third->finished, 0);
  EXPECT_EQ(bubble->complete, 1);

  // A countdown ends also when its bubble has been destroyed.
  const auto fourth = Start("a", DateUtil::NewDate(), 1);
  bubble->object->DestroyNow();
  Wait(2);
  EXPECT_EQ(fourth->finished, 1);
}

TEST_F(EntityTaskManagerTest, NothingRunsBeforeTheGameIsConfigured) {
  const auto task = Start("a", DateUtil::NewDate(), 1);
  run.Get<Situation>().isGetGameConfigResp = false;
  Wait(5);
  EXPECT_EQ(task->finished, 0);
  run.Get<Situation>().isGetGameConfigResp = true;
  Wait(0.25);
  EXPECT_EQ(task->finished, 1);
}

}  // namespace
}  // namespace game
