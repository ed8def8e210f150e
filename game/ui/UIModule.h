// Opens, stacks and closes the dialogs and full-screen frames.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class UIModule : public BaseModule {
 public:
  UIModule() : BaseModule(ModuleType::Common) {}
};

}  // namespace game
