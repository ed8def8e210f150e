// Levels and cards of the workers.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NpcDevelopmentModule : public BaseModule {
 public:
  NpcDevelopmentModule() : BaseModule(ModuleType::Farm) {}

  void PushNpcLevelUpResp(const ws::Resp& resp) {}
  void GetNpcRedPointNum() {}
};

}  // namespace game
