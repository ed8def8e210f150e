// Tutorials that start when their condition is met.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NewGuideModule : public BaseModule {
 public:
  NewGuideModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
