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
  // Whether the dialog of that name must stay closed.
  bool IfModuleDialogUnlock(std::string_view dialog) const { return false; }
};

}  // namespace game
