// Things to pick up on the farm.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class FarmCollectModule : public BaseModule {
 public:
  FarmCollectModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
