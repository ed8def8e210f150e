// What the game does by itself while the player is idle.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class AutoUpdateModule : public BaseModule {
 public:
  AutoUpdateModule() : BaseModule(ModuleType::Common) {}
};

}  // namespace game
