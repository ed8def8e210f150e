// Runs the timed tasks of what stands on the map, and tells the bubbles that show them:
//
//   task = BasicTask::CreateTask<BubbleBuildingTask>(key, DateUtil::NewDate(), seconds);
//   tasks.ExecuteTask(task);
//   tasks.AddTaskMonitor(this, key);   // this: a component that is an ITaskMonitor
//   task->Update();                    // shows it at once
#pragma once
#include <functional>
#include <map>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/shell/time/BasicTask.h"

namespace game {

class ITaskMonitor {
 public:
  virtual void TaskProgress(BasicTask& task) = 0;
  virtual void TaskComplete(BasicTask& task) = 0;

 protected:
  ~ITaskMonitor() = default;
};

class EntityTaskManager {
 public:
  // Starts the task, or starts it anew. A running one of the same key ends without a word.
  void ExecuteTask(const std::shared_ptr<BasicTask>& task);
  // Null when there is none.
  std::shared_ptr<BasicTask> GetExecutingTask(std::string_view key) const;
  std::shared_ptr<BasicTask> FindTask(const std::function<bool(const BasicTask&)>& fits) const;

  // As if its time were up. Nothing for null.
  void CompleteTask(std::string_view key) { CompleteTask(GetExecutingTask(key).get()); }
  void CompleteTask(BasicTask* task);
  // Ends it, and its monitors hear nothing more.
  void CancelTask(std::string_view key) { CancelTask(GetExecutingTask(key).get()); }
  void CancelTask(BasicTask* task);
  // Ends it and leaves the monitors. False when it doesn't run.
  bool RemoveTask(const BasicTask* task);

  // Tells the component how the key's task goes. It hears nothing once it is destroyed.
  template <class M>
  void AddTaskMonitor(M* monitor, std::string_view taskKey) {
    AddTaskMonitor(monitor, monitor, taskKey);
  }
  void RemoveTaskMonitor(const ITaskMonitor* monitor, std::string_view taskKey);
  void RemoveTaskMonitor(const std::string& taskKey) { monitors_.erase(taskKey); }
  // The newest first.
  void NotifyMonitor(std::string_view taskKey, const std::function<void(ITaskMonitor&)>& tell);

  // Updates every task once, the newest first.
  void RunTasks();
  void ResetData();

 private:
  struct Monitor {
    Ref<Component> component;
    ITaskMonitor* monitor;
  };
  void AddTaskMonitor(Component* component, ITaskMonitor* monitor, std::string_view taskKey);

  std::vector<std::shared_ptr<BasicTask>> tasks_;  // in the order in which they were started
  std::map<std::string, std::vector<Monitor>, std::less<>> monitors_;
};

// Steps the tasks a few times a second, once the game has its configuration.
class GameEngine : public Component {
 public:
  void Update() override;

 private:
  float newTimer_ = 0;
};

}  // namespace game
