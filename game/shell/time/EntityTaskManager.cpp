/*
 * Holds the running tasks and, apart from them, the monitors by key, so monitors may be added
 * before a task starts and outlast it. GameEngine steps RunTasks, which calls each task's Update;
 * that comes back here, to NotifyMonitor with progress or to CompleteTask at the end. Both lists
 * are copied before a walk, because the calls made on the way may change them.
 */
#include "game/shell/time/EntityTaskManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/shell/Situation.h"

namespace game {

void EntityTaskManager::ExecuteTask(const std::shared_ptr<BasicTask>& task) {
  if (!task) return LogError("ExecuteTask task is null");
  task->Execute();
  // Takes out the task itself too if it already runs, so it isn't listed twice and moves to the
  // newest place.
  std::erase_if(tasks_, [&](const auto& running) { return running->Key() == task->Key(); });
  tasks_.push_back(task);
}

std::shared_ptr<BasicTask> EntityTaskManager::GetExecutingTask(std::string_view key) const {
  return FindTask([key](const BasicTask& task) { return task.Key() == key; });
}

std::shared_ptr<BasicTask> EntityTaskManager::FindTask(
    const std::function<bool(const BasicTask&)>& fits) const {
  const auto found =
      std::find_if(tasks_.begin(), tasks_.end(), [&](const auto& task) { return fits(*task); });
  return found == tasks_.end() ? nullptr : *found;
}

bool EntityTaskManager::RemoveTask(const BasicTask* task) {
  return std::erase_if(tasks_, [task](const auto& running) { return running.get() == task; }) > 0;
}

void EntityTaskManager::CompleteTask(BasicTask* task) {
  if (!task) return;
  // The list may hold the last reference, and removal would then destroy the task before Complete
  // is called.
  const auto alive = task->shared_from_this();
  // Removed first, so that a task which is started again during Complete stays in the list.
  RemoveTask(task);
  task->Complete();
}

void EntityTaskManager::CancelTask(BasicTask* task) {
  if (!task) return;
  // Comes before RemoveTask, which may destroy the task and its key with it.
  monitors_.erase(task->Key());
  RemoveTask(task);
}

void EntityTaskManager::AddTaskMonitor(Component* component, ITaskMonitor* monitor,
                                       std::string_view taskKey) {
  std::vector<Monitor>& all = monitors_[std::string(taskKey)];
  const bool known =
      std::any_of(all.begin(), all.end(), [&](const Monitor& m) { return m.monitor == monitor; });
  // A monitor listed twice would hear everything twice.
  if (!known) all.push_back({component, monitor});
}

void EntityTaskManager::RemoveTaskMonitor(const ITaskMonitor* monitor, std::string_view taskKey) {
  const auto known = monitors_.find(taskKey);
  if (known == monitors_.end()) return;
  std::erase_if(known->second, [monitor](const Monitor& m) { return m.monitor == monitor; });
  if (known->second.empty()) monitors_.erase(known);
}

void EntityTaskManager::NotifyMonitor(std::string_view taskKey,
                                      const std::function<void(ITaskMonitor&)>& tell) {
  const auto known = monitors_.find(taskKey);
  if (known == monitors_.end()) return;
  const std::vector<Monitor> monitors = known->second;  // they may leave while they hear it
  for (auto m = monitors.rbegin(); m != monitors.rend(); ++m) {
    // The monitor is a bare pointer into the component, so it may be used only while the
    // component's reference still holds.
    if (m->component) tell(*m->monitor);
  }
}

void EntityTaskManager::RunTasks() {
  const std::vector<std::shared_ptr<BasicTask>> tasks = tasks_;  // they may end and start others
  for (auto task = tasks.rbegin(); task != tasks.rend(); ++task) {
    // An earlier task in this round may have ended or replaced this one. The copy keeps it alive,
    // but it must not be updated any more. Tasks started during the round wait for the next.
    if (std::find(tasks_.begin(), tasks_.end(), *task) == tasks_.end()) continue;
    // A failure is logged for its task, and the others still get their turn.
    Guard([&] { (*task)->Update(); },
          [&](const Failure& failure) { LogError("the task '{}' failed: {}", (*task)->Key(), failure); });
  }
}

void EntityTaskManager::ResetData() {
  tasks_.clear();
  monitors_.clear();
}

void GameEngine::Update() {
  newTimer_ += Run::Get<Clock>().FrameTime();
  // With frames of 0.03 seconds the seventh, at 0.21, steps the tasks. While the configuration is
  // awaited the time keeps adding up, so the first frame after it can step them at once.
  if (newTimer_ <= 0.2f || !Run::Get<Situation>().isGetGameConfigResp) return;
  newTimer_ = 0;
  Run::Get<EntityTaskManager>().RunTasks();
}

}  // namespace game
