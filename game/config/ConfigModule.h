// The game's static data: items, buildings, recipes, levels.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ConfigModule : public BaseModule {
 public:
  ConfigModule() : BaseModule(ModuleType::Common) {}

  bool ifFileChanged = false;  // a newer file was downloaded
};

}  // namespace game
