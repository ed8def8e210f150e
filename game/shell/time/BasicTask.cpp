/*
 * Measures a task against a start on the device's real time, fixed once by Execute. Update then
 * either hands an expired task to EntityTaskManager, which calls Complete, or reports progress to
 * the monitors of its key.
 */
#include "game/shell/time/BasicTask.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "game/shell/time/DateUtil.h"
#include "game/shell/time/EntityTaskManager.h"

namespace game {

float BasicTask::ElapsedTime() const {
  return static_cast<float>(Run::Get<Clock>().RealTime() - runStartTime_);
}

void BasicTask::Execute() {
  // Begun at 1000 and executed at 1030 while real time is 50, it starts at 20: 30 seconds have
  // already passed.
  runStartTime_ = Run::Get<Clock>().RealTime() - (DateUtil::NewDate() - beginTime_);
}

void BasicTask::Update() {
  EntityTaskManager& tasks = Run::Get<EntityTaskManager>();
  if (IsExpired())
    tasks.CompleteTask(this);
  else
    tasks.NotifyMonitor(key_, [this](ITaskMonitor& monitor) { monitor.TaskProgress(*this); });
}

void BasicTask::Complete() {
  Run::Get<EntityTaskManager>().NotifyMonitor(key_,
                                              [this](ITaskMonitor& monitor) { monitor.TaskComplete(*this); });
}

}  // namespace game
