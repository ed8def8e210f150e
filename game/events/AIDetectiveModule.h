// The detective story's chat.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class AIDetectiveModule : public BaseModule {
 public:
  AIDetectiveModule() : BaseModule(ModuleType::Common) {}
};

}  // namespace game
