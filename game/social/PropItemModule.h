// Props that defend crops.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class PropItemModule : public BaseModule {
 public:
  PropItemModule() : BaseModule(ModuleType::Common) {}

  void OnGameStealDefenseChange(const ws::MultiOperateUnitResp& message) {}
};

}  // namespace game
