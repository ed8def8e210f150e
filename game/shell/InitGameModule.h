// Brings the home scene up, unit by unit.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class InitGameModule : public BaseModule {
 public:
  InitGameModule() : BaseModule(ModuleType::Common) {}
};

}  // namespace game
