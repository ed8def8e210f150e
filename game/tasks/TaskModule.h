// Daily, growth and hint tasks with their progress and rewards.
#pragma once
#include "game/config/ConfigEnums.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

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

  // Whether another copy may be built at the player's level.
  bool BuildIsMixCount(int unitId) const { return true; }
  // Leads the player to the build store, to buildings of that kind.
  void JumpToBuildUI(BuildingType type) {}
};

}  // namespace game
