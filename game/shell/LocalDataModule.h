// Small settings of each player on this device.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class LocalDataModule : public BaseModule {
 public:
  LocalDataModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
