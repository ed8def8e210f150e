// Loads the game's art by path, once a run.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ResourceModule : public BaseModule {
 public:
  ResourceModule() : BaseModule(ModuleType::Common) {}
};

}  // namespace game
