// Tutorials that start when their condition is met.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Those that other features start or end.
enum NewGuideType {
  GuideTypeForHarvestNew = 201,
  GuideTypeForSeedNew = 202,
  GuideTypeForCowNew = 204,
  GuideTypeForAcCowNew = 205,
  GuideTypeForHarvestCowNew = 206,
  GuideTypeForCompleteBuildBreadNew = 209,
  GuideTypeForBreadNew = 210,
  GuideTypeForAcBreadNew = 211,
  GuideTypeForHarvestBreadNew = 212,
  GuideTypeForAcResidenceNew = 217,
  GuideTypeForComResidenceNew = 218,
  GuideTypeForAcBreadBuildNew = 223,
  GuideTypeAreaUnlockBread = 224,
  GuideTypeAreaUnlockAcBread = 225,
  GuideTypeAreaUnlockComBread = 226,
  GuideTypeAreaTenement = 227,
  GuideTypeAreaAcTenement = 228,
  GuideTypeAreaComTenement = 229,
};

// Pending
class NewGuideModule : public BaseModule {
 public:
  NewGuideModule() : BaseModule(ModuleType::Farm) {}

  void StartTriggerGuide() {}
  // The scene is about to change: ends the guide that is running.
  void SwitchSceneGuide() {}
  // Starts the first one that starts by itself and can. Returns which; 0: none.
  int AutoPlayGuide() { return 0; }
  // Start a guide's part in the scene, and that in the interface. False when it can't start.
  bool TriggerGuide(int guideId) { return false; }
  bool TriggerUiGuide(int guideId) { return false; }
  // The one that is running, or 0.
  int CurrentGuide() const { return 0; }
  void InterruptGuide(int guideId) {}
  void EndGuide(int guideId, bool triggerNext = true) {}
  void ResetGuide() {}
};

}  // namespace game
