// Which feature opens at which level.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class UnlockControlModule : public BaseModule {
 public:
  UnlockControlModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
