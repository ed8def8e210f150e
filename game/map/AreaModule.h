// The areas of the map, with their inhabitants.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class AreaModule : public BaseModule {
 public:
  AreaModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
