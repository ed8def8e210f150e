// Something that is done at a time of the server's clock: a building, a crop, an area. Kinds derive from it
// and do their work in Complete. EntityTaskManager runs them.
#pragma once
#include <concepts>
#include <memory>
#include <string>

namespace game {

class BasicTask : public std::enable_shared_from_this<BasicTask> {
 public:
  // One that lasts so many seconds from beginTime on, in server seconds. It doesn't run yet.
  template <std::derived_from<BasicTask> T>
  static std::shared_ptr<T> CreateTask(std::string key, int beginTime, float taskTime) {
    auto task = std::make_shared<T>();
    task->key_ = std::move(key);
    task->beginTime_ = beginTime;
    task->taskTime_ = taskTime;
    return task;
  }
  virtual ~BasicTask() = default;

  const std::string& Key() const { return key_; }
  int BeginTime() const { return beginTime_; }
  float TaskTime() const { return taskTime_; }
  // Seconds since beginTime. From Execute on they follow the device's real time, whatever the server says.
  float ElapsedTime() const;
  bool IsExpired() const { return taskTime_ <= ElapsedTime(); }

  void Execute();
  // Completes it when its time is up, else tells its monitors how it goes.
  void Update();
  // Tells the monitors. Kinds call it first.
  virtual void Complete();

 protected:
  void SetTaskTime(float seconds) { taskTime_ = seconds; }

 private:
  std::string key_;
  int beginTime_ = 0;
  float taskTime_ = 0;
  double runStartTime_ = 0;  // the real time that stands for beginTime
};

}  // namespace game
