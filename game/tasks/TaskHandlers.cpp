/*
 * Ties the names of server events to the methods that take their messages. Each push on the task
 * module names its message type, which must be the one that its method takes; the calls chained to
 * a binding settle how that event is treated.
 */
#include "game/protocol/game/tasks.pb.h"
#include "game/shell/ServerEventManager.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"

namespace game {

void BindTaskHandlers(ServerEventManager& on) {
  // The module is named, since these are operations of its bases.
  on.Push<TaskModule, ws::PushNewTaskInfo>("game.new.task.info", &TaskModule::GetPushNewTaskInfo);
  on.Push<TaskModule, ws::PushUserDailyTask>("game.daily.task", &TaskModule::GetUserTaskResp).WholeState();
  on.Push<TaskModule, ws::PushDailyTaskChange>("game.daily.task.change", &TaskModule::GetPushDailyTaskChange)
      .WholeState("game.daily.task");
  on.Push<TaskModule, ws::GetTaskRecordResp>("task.record.get", &TaskModule::GetGetTaskRecordResp)
      .Question()
      .WholeState();

  on.Push("resource.time.exchange", &GuideModule::PushExchangeTimeReq).TellsRefusal();
}

}  // namespace game
