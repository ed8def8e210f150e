/*
 * Checks that gems can end a running construction early, and that the refusal for lack of them
 * leaves no trace. The building's record, its spawned object and a BubbleBuildingTask registered
 * under the key "bakery" are set up by hand, then FinishTaskNow is called twice, first with no
 * diamonds and then with plenty.
 */
#include "game/scene/bubbles/BubbleTasks.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/map/BuildDataManager.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/shell/time/EntityTaskManager.h"

namespace game {
namespace {

TEST(BubbleTasksTest, GemsFinishAConstructionWhichThenWaitsForThePlayer) {
  engine::Run run;
  LogCapture log;
  GameManager::ConfigModule().Init();
  NewPlayerData& player = GameManager::PlayerData();
  run.Get<ServerTimeManager>().SetTimeStamp(1'700'000'000);
  const int now = DateUtil::NewDate();
  auto& map = run.Get<BuildDataManager>();
  map.builtConstructions[7] = {.uid = 7,
                               .unitId = kBakery,
                               .pos = {50, 0, 50},
                               .buildState = BuildState::InBuilding,
                               .startTime = now,
                               .finishTime = now + 3600};
  Construction* bakery = Construction::Spawn(7, Object::Create("island"));
  ASSERT_TRUE(bakery);
  const auto state = [&] { return bakery->object->Get<Selectable>()->IsBuildingState(); };

  auto task = BasicTask::CreateTask<BubbleBuildingTask>("bakery", now, 3600);
  task->SetBuildingData(bakery->object->Get<Buildable>());
  auto& tasks = run.Get<EntityTaskManager>();
  tasks.ExecuteTask(task);
  // With no diamonds the task must stay registered, since the second call below pays through the
  // same task.
  player.SetItems({{kDiamondKey, 0}});
  task->FinishTaskNow(3600);
  EXPECT_EQ(tasks.GetExecutingTask("bakery"), task);
  EXPECT_EQ(state(), BuildState::InBuilding);

  player.SetItems({{kDiamondKey, 100'000}});
  task->FinishTaskNow(3600);
  EXPECT_EQ(tasks.GetExecutingTask("bakery"), nullptr);
  EXPECT_EQ(state(), BuildState::BuildFinish);
  // The map's record has to change along with the object's Selectable, as the two hold the state
  // separately.
  EXPECT_EQ(map.GetBuiltConstructionData(7)->buildState, BuildState::BuildFinish);
  // Paying pulls the end forward from now + 3600 to now.
  EXPECT_EQ(bakery->object->Get<Buildable>()->finishTime, now);
}

}  // namespace
}  // namespace game
