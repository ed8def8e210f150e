// What the player does on the expedition: one task of the island's line after another, what its goal still
// lacks, and the server's tasks of the day. A part of IslandModule.
#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Phrase.h"
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/GameFwd.h"

namespace game {

class IslandConstruction;
struct IsLandTaskConfData;

enum class IsLandTaskType { Collect, UnLock, Power };
struct TaskData {
  std::vector<ItemConf> rewards;  // what is to be collected
  int itemBuildId = 0;            // the place that is to be repaired or cleared; 0: none
  Phrase taskTitle, taskDesc;
  IsLandTaskType isLandTaskType = IsLandTaskType::Collect;

  // With how much of it the player has. What is done needs no count, and may be spent already.
  Phrase Progress() const;
};

// Something was cleared away or repaired at that place; 0: what the player has may have changed.
struct PushIsLandOperationEvent {
  int itemBuildId = 0;
};
// The tasks are others, or their texts are.
struct UpIslandTask {
  bool isAhead = false;  // those that are missing are done
};

class IslandTasks {
 public:
  // --- The line of the island ---
  // When the server has told about the island. For each visit.
  Task<> TaskModuleStart(std::stop_token stop);
  const std::optional<TaskData>& GetMainTask() const { return mainTask_; }
  // The main task, the materials that its goal lacks, and where there is power to be found.
  std::vector<TaskData> GetCurTasks() const;
  // Leads the player there: the camera goes, and an arrow points.
  void TaskJump(const TaskData& task);
  // The same to the nearest thing that yields the item. The player is told when there is none.
  void JumpByItemGoodId(int itemId);
  // An arrow floats over the target until the player's next tap.
  static void AddArrow(Object& target);

  // --- The first lesson on the island ---
  Task<> PlayGuide(std::stop_token stop);
  Task<> GuideJumpNpc(std::stop_token stop);  // the camera goes back to the player's figure

  // --- The tasks of the day ---
  const std::map<int, ws::TaskCommonInfo>& IsLandTaskCommonInfoDic() const { return dailyTasks_; }
  void OnPushGameIslandTask(const ws::PushIslandDailyTask& message);
  void OnPushGameIslandTaskChange(const ws::PushIslandDailyTask& message);
  // Rewards fly from there.
  void GetDailyTaskReward(int taskId, Object& from);
  // How many tasks, and how many chests of their points, wait to be claimed.
  int GetCompletedTaskCount() const;
  int GetCompletedChestCount() const;
  // The tasks of the day have changed.
  Signal<> OnTaskChange;

 protected:
  void Listen(Subscriptions& subscriptions);
  // What was done somewhere isn't, after all. If a task was done by it, the line goes back to that.
  void TakeBack();

 private:
  void Follow(const PushIsLandOperationEvent& event);
  bool LeadToSource(int itemId);
  void BeginLine();
  void PlayNextTask();
  void CreateTask(const IsLandTaskConfData& task);
  void CreatePowerTask();

  std::optional<TaskData> mainTask_;
  std::vector<TaskData> subTasks_, powerTasks_;
  int mainTaskId_ = 0;
  std::vector<int> undone_;  // by their ids; without the main task's
  bool hasStarted_ = false;
  std::map<int, ws::TaskCommonInfo> dailyTasks_;
  StopScope lesson_;
};

}  // namespace game
