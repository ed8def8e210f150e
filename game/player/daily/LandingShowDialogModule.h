// The row of dialogs that greet the player after the start.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class LandingShowDialogModule : public BaseModule {
 public:
  LandingShowDialogModule() : BaseModule(ModuleType::Common) {}

  static void SendLandingDialogCloseEvent() {}
};

}  // namespace game
