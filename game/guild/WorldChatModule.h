// The chat of the whole world.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class WorldChatModule : public BaseModule {
 public:
  WorldChatModule() : BaseModule(ModuleType::Farm) {}

  void SetBanInfo(const ws::PushUserState& message) {}
};

}  // namespace game
