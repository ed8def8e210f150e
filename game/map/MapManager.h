// The grid of the home map.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class MapManager : public BaseModule {
 public:
  MapManager() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
