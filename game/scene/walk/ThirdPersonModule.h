// Walking the island as one of its people.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class ThirdPersonModule : public BaseModule {
 public:
  ThirdPersonModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
