// Does what is left of a guide's work when the player skips it: on the same fields and buildings, by the same
// requests and at the same price as by hand.
#pragma once
#include <functional>

#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"

namespace game {

class Construction;

class GuideCompletion {
 public:
  // `done` is called once: when the work is done, or can't be. Only a building takes time.
  void Start(int guideId, std::function<void()> done);
  void Stop() { work_.Stop(); }
  // A building is being completed: the camera stays.
  bool IsSkipTime() const { return isSkipTime_; }

 private:
  static void SkipPlantAndCut(bool isHarvest);
  static void SkipBreed();
  Task<> SkipBuildById(int unitId, std::function<void()> done, std::stop_token stop);
  // A building of that kind that waits to be finished. Null when there is none.
  static Construction* FindUnfinished(int unitId);
  // Null when it can't be had: no room, no money.
  static Construction* BuildBakery(int unitId);
  static void Accelerate(Construction& building);

  bool isSkipTime_ = false;
  StopScope work_;
};

}  // namespace game
