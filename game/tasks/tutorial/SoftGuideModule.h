// Hints for a player who doesn't know what to do next.
#pragma once
#include "game/config/records/ConfigEnums.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class SoftGuideModule : public BaseModule {
 public:
  SoftGuideModule() : BaseModule(ModuleType::Farm) {}

  void UpgradeSoftGuideInfos(int level) {}
  // A hint was read: the next one comes later.
  void AddAppearTime() {}
  // The hint that is shown goes.
  void DestroyCurrentSoftGuide() {}
  // What a hint waits for may have happened.
  void OnSoftGuideChange(SoftGuideType type, int id) {}
};

}  // namespace game
