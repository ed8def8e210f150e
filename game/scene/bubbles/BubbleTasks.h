// What the bubbles over the home map count down to: EntityTaskManager runs them, and the bubbles are their
// monitors.
#pragma once
#include "engine/scene/Object.h"
#include "game/rules/BuildRecords.h"
#include "game/shell/time/BasicTask.h"

namespace game {

class Buildable;
class Plant;

// A construction; without a building, a plot or an area that is being unlocked.
class BubbleBuildingTask : public BasicTask {
 public:
  void SetBuildingData(Buildable* buildable);
  void Complete() override;
  // Buys the seconds that are left. Who has too few gems is led to the shop, and it goes on.
  void FinishTaskNow(float secondsLeft);

 private:
  Ref<Buildable> buildable_;
};

// A crop that grows.
class BubblePlantingTask : public BasicTask {
 public:
  void SetPlantProductData(Uid soilUID, Plant* plant);
  void Complete() override;
  void FinishTaskNow(float secondsLeft);

 private:
  Uid soilUID_ = 0;
  Ref<Plant> plant_;
};

}  // namespace game
