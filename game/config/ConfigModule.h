// The game's static data: items, buildings, recipes, levels.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ConfigModule : public BaseModule {
 public:
  ConfigModule() : BaseModule(ModuleType::Common) {}
};

}  // namespace game
