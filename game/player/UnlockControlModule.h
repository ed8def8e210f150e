// Which feature opens at which level.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class UnlockControlModule : public BaseModule {
 public:
  UnlockControlModule() : BaseModule(ModuleType::Farm) {}

  void InitModuleConfig(const Repeated<ws::ModuleConfig>& list) {}
  bool IfModuleUnlocked(int type) const { return true; }
  int UnlockLevel(int type) const { return 0; }
};

}  // namespace game
