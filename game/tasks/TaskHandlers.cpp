#include "game/protocol/game/tasks.pb.h"
#include "game/shell/ServerEventManager.h"
#include "game/tasks/GuideModule.h"
#include "game/tasks/TaskModule.h"

namespace game {

void BindTaskHandlers(ServerEventManager& on) {
  on.Push("game.new.task.info", &TaskModule::GetPushNewTaskInfo);
  on.Push("game.daily.task", &TaskModule::GetUserTaskResp);
  on.Push("game.daily.task.change", &TaskModule::GetPushDailyTaskChange);
  on.Push("task.record.get", &TaskModule::GetGetTaskRecordResp);

  on.Push("resource.time.exchange", &GuideModule::PushExchangeTimeReq);
}

}  // namespace game
