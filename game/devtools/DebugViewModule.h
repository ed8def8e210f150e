// Developer actions. Not part of the game that players see.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class DebugViewModule : public BaseModule {
 public:
  DebugViewModule() : BaseModule(ModuleType::Common) {}
};

}  // namespace game
