// The home screen's interface.
#pragma once
#include "engine/core/Run.h"
#include "game/ui/CloudMaskUI.h"

namespace game {

// Pending
class TheUI {
 public:
  void Init() {}
  void DestroySelf() {}
  CloudMaskUI& GetCloudUI() { return Run::Get<CloudMaskUI>(); }
  void DisableClick(bool disable) {}
  // Dialogs or frames cover the home screen, or don't any more.
  void DialogEditUi(bool covered) {}
};

}  // namespace game
