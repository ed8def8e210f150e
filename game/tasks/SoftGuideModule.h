// Hints for a player who doesn't know what to do next.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class SoftGuideModule : public BaseModule {
 public:
  SoftGuideModule() : BaseModule(ModuleType::Farm) {}

  void UpgradeSoftGuideInfos(int level) {}
};

}  // namespace game
