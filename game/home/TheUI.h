// The home screen's interface.
#pragma once
#include "engine/core/Run.h"
#include "game/account/SplashPanel.h"
#include "game/player/ResourceAnimController.h"
#include "game/ui/CloudMaskUI.h"

namespace game {

// Pending
class TheUI {
 public:
  // The game can be played: the splash goes.
  void Init() {
    Run::Get<SplashPanel>().Hide();
    Run::Get<ResourceAnimController>().Open();
  }
  void DestroySelf() { Run::Get<ResourceAnimController>().Close(); }
  CloudMaskUI& GetCloudUI() { return Run::Get<CloudMaskUI>(); }
  void DisableClick(bool disable) {}
  // Dialogs or frames cover the home screen, or don't any more.
  void DialogEditUi(bool covered) {}
  // The home screen's bars and buttons make room for editing, or for placing a new building.
  void EditModeShow(bool on) {}
  void AdvertisingMode(bool on) {}
};

}  // namespace game
