// The registry of the modules: one order for all that happens to them.
#pragma once
#include <functional>
#include <vector>

#include "engine/core/Run.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Situation.h"

namespace game {

class ModuleManager {
 public:
  // Makes every module of the game. Once, before anything else.
  void RegisterAllModule();
  void RegisterModule(BaseModule& module) { modules_.push_back(&module); }
  int Count() const { return static_cast<int>(modules_.size()); }

  // A module that fails is logged, and the next one has its turn.
  void InitModule();
  void DestroyModule();
  // Updates the common modules and those of the current type, or every one. A failure ends the pass.
  void UpdateModule(bool ifCurrentType, ModuleType currentModuleType);

 private:
  std::vector<BaseModule*> modules_;
};

}  // namespace game
