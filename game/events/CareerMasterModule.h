// Career mastery.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class CareerMasterModule : public BaseModule {
 public:
  CareerMasterModule() : BaseModule(ModuleType::Farm) {}
};

// Pending
struct CareerMasterBuild {
  static void SendCareerMasterBuildStateEvent() {}
};

}  // namespace game
