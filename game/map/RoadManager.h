// Roads, floors and terrain tiles, and the ways over them.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class RoadManager : public BaseModule {
 public:
  RoadManager() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
