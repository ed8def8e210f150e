// Tutorials that start when their condition is met.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NewGuideModule : public BaseModule {
 public:
  NewGuideModule() : BaseModule(ModuleType::Farm) {}

  void StartTriggerGuide() {}
  // The scene is about to change: ends the guide that is running.
  void SwitchSceneGuide() {}
  void EndGuide(int guideId) {}
  void OnBuildingPlaced(int unitId) {}
  void OnBuildComplete(int unitId) {}
};

}  // namespace game
