// The buffs that the server grants.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class BuffModule : public BaseModule {
 public:
  BuffModule() : BaseModule(ModuleType::Farm) {}

  void GetPushBuffInfoAll(const ws::PushBuffInfoAll& message) {}
};

}  // namespace game
