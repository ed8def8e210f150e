// The workers' stamina.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NpcStaminaModule : public BaseModule {
 public:
  NpcStaminaModule() : BaseModule(ModuleType::Farm) {}

  void AcceptNpcStaminaDataUpdateEvent(const ws::NpcInfo& message) {}
  void AcceptNpcStaminaExchangeResp(const ws::Resp& resp) {}
};

}  // namespace game
