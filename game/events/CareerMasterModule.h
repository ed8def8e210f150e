// Career mastery.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class CareerMasterModule : public BaseModule {
 public:
  CareerMasterModule() : BaseModule(ModuleType::Farm) {}

  // The player has harvested or made so many.
  void LocalCareerMasterDataUpdate(int itemId, int num) {}
};

// Pending
struct CareerMasterBuild {
  static void SendCareerMasterBuildStateEvent() {}
};

}  // namespace game
