// What the game does by itself in the home scene: one thing a frame at most.
#pragma once
#include <vector>

#include "game/shell/BaseModule.h"

namespace game {

// Both tell whether anything was done.
class IAutoUpdate {
 public:
  virtual ~IAutoUpdate() = default;
  // The player is idle: nothing is open.
  virtual bool AutoUpdate() = 0;
  // A tutorial is running.
  virtual bool AutoUpdateWithoutDialog() { return false; }
};

class AutoUpdateModule : public BaseModule {
 public:
  AutoUpdateModule() : BaseModule(ModuleType::Common) {}
  void ModuleUpdate() override;

  // Asked after all that were registered before.
  void RegisterAutoUpdate(IAutoUpdate& action);

 private:
  std::vector<IAutoUpdate*> list_;
};

}  // namespace game
