// Daily, growth and hint tasks with their progress and rewards.
#pragma once
#include <functional>

#include "engine/core/Math.h"
#include "engine/scene/Object.h"
#include "game/config/records/ConfigEnums.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/StashType.h"
#include "game/shell/BaseModule.h"
#include "game/tasks/TaskType.h"

namespace game {

// Pending
class TaskModule : public BaseModule {
 public:
  TaskModule() : BaseModule(ModuleType::Farm) {}

  void GetPushNewTaskInfo(const ws::PushNewTaskInfo& message) {}
  void GetUserTaskResp(const ws::PushUserDailyTask& message) {}
  void GetPushDailyTaskChange(const ws::PushDailyTaskChange& message) {}
  void GetGetTaskRecordResp(const ws::GetTaskRecordResp& message) {}
  void InitCreateTask() {}

  // Whether the player can build another copy now: with their level, money and people.
  bool BuildIsMixCount(int unitId) const;
  // Leads the player to the build store, to buildings of that kind.
  void JumpToBuildUI(BuildingType type);

  // Drops the hints of that kind.
  void RemoveTask(TaskType type) {}

  // --- Leading the player somewhere ---
  bool isTask = false;  // a task leads the player now
  int arrowInfo = 0;    // to this item
  // To where the condition can be met.
  void PerformTask(const ws::TaskConditionInfo& condition);
  // The player is being led to that item; for 0, to anything. The window on the way points an arrow at it.
  bool IsTask(int itemId) const { return false; }
  void AddArrow(Object& target) {}
  // Moves the camera to the building there, then calls `arrived`. With `guide` a bubble marks the building.
  void JumpToBuilding(IVec3 cell, bool guide, std::function<void()> arrived = nullptr);
  // The same for the first building of that kind. False when there is none.
  bool JumpToUnit(int unitId, bool guide, std::function<void()> arrived = nullptr);
  // To such a building, or to the build store for one.
  void JumpToBuildUnit(int unitId);
  // To the warehouse, which opens.
  void JumpStash(StashType type);
  void JumpFish() {}
  void JumpToTradeReward() {}
  // Where the item is chosen, for tasks that are yet to come.
  void AddNewTaskArrow(Object& choice, int itemId) {}
  // Whether one of the player's market stalls is free.
  bool IsCreateTradingAdd() const { return false; }
  // A worker's order that takes goods of that warehouse, or -1; and the way to that worker.
  int IsCreateNpcOrderTask(StashType type) const { return -1; }
  void JumpToNpcBubble(int taskId) {}
};

}  // namespace game
