// The decoration factory's event.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class DecorationFactoryModule : public BaseModule {
 public:
  DecorationFactoryModule() : BaseModule(ModuleType::Farm) {}

  void GetPushBuildActivityInfo(const ws::PushBuildActivityInfo& message) {}
  bool HasActivityProducts() const { return false; }
};

}  // namespace game
