// What a player's level brings, and the dialog that says so.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class LevelModule : public BaseModule {
 public:
  LevelModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
