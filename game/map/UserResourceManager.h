// The player's resources as the map's views show them.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class UserResourceManager : public BaseModule {
 public:
  UserResourceManager() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
