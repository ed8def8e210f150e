// The scripted tutorial: one step after another, each with its conditions.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class GuideModule : public BaseModule {
 public:
  GuideModule() : BaseModule(ModuleType::Farm) {}

  void PushExchangeTimeReq() {}
};

}  // namespace game
