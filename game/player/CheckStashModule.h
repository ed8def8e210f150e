// Looks after the room in the warehouses before something is put there.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class CheckStashModule : public BaseModule {
 public:
  CheckStashModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
