// Timed tasks that only tell their monitors. Those of constructions and crops are with their bubbles.
#pragma once
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/shell/time/EntityTaskManager.h"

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
  // One more chance to tell, three seconds after its beginning.
  void TryAgain() {
    if (std::exchange(hasTriedAgain_, true)) return;
    hangUp_ = false;
    SetTaskTime(3);
    Run::Get<EntityTaskManager>().ExecuteTask(shared_from_this());
  }

 private:
  bool hangUp_ = false, hasTriedAgain_ = false;
};

}  // namespace game
