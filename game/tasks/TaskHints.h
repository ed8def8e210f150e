// Hints: small tasks that the game makes by itself from the state of the island, so that the player always
// knows what to do next. The server says which kinds there may be; whoever changes something that a kind
// looks at publishes PushUpdateTask.
#pragma once
#include <deque>
#include <map>
#include <optional>
#include <set>
#include <vector>

#include "game/tasks/TaskInfo.h"

namespace game {

struct PushNewTask {
  TaskType taskType;  // its kind, which needn't be the hint's own type
  TaskCondition taskConditionInfo;
};

class TaskHints {
 public:
  using Kinds = std::vector<TaskType>;

  std::vector<TaskCondition> TaskConditionInfos;  // the most urgent first

  void GetPushNewTaskInfo(const ws::PushNewTaskInfo& message);
  // Asks for every kind that the server allows.
  void InitCreateTask();
  // Those kinds are looked at anew, one request in a frame. Dropped while the island isn't built.
  void AsyncCreateTaskByType(const Kinds& kinds);
  // The same at once.
  void CreateTaskByTypes(const Kinds& kinds);
  // Dropped unless the server allows its kind.
  void AddNewTask(PushNewTask hint);
  // No more hints of that kind, until the next sign-in.
  void RemoveTask(TaskType kind);
  // A hint of that type is one of those kinds'.
  static bool TaskTypeIsContains(TaskType type, const Kinds& kinds);

 protected:
  // Once a frame. True when it has just done the last request.
  bool PlayAction();

 private:
  friend class HintMakers;

  std::optional<ws::PushNewTaskInfo> pushNewTaskInfo_;
  std::deque<Kinds> taskTypesQueue_;
  std::set<TaskType> removed_;
  std::set<TaskType> warned_;      // kinds about a filling warehouse that were made once
  std::map<TaskType, int> again_;  // when timed kinds are looked at anew, in Unix seconds
};

// How often hints that could nag may still come. Kept on the device.
struct HintBudget {
  // Hints about the warehouses get a new budget at each sign-in, the others once a day.
  static void InitTaskDayData();
  static bool GetIsCreatByTaskType(TaskType kind);
  static void UpdateTaskDayData(TaskType kind);  // one less
};

}  // namespace game
