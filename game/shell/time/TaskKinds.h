// Timed tasks that only tell their monitors. Those of constructions and crops are with their bubbles.
#pragma once
#include "engine/core/Log.h"
#include "game/shell/time/BasicTask.h"

namespace game {

class TaskTimeTask : public BasicTask {};

class UpgradeBoatTask : public BasicTask {
 public:
  int boatId = 0;
};

class ProductionTask : public BasicTask {
 public:
  void Complete() override {
    BasicTask::Complete();
    LogInfo("加速成功");
  }
};

// Tells once, and only when its time is really up.
class BuildingUpgradeTask : public BasicTask {
 public:
  void Complete() override {
    if (!std::exchange(hangUp_, true) && IsExpired()) BasicTask::Complete();
  }

 private:
  bool hangUp_ = false;
};

}  // namespace game
