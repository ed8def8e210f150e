// The home screen's interface: its buttons and bars, and who else may have the screen.
#pragma once
#include "engine/core/Run.h"
#include "engine/scene/Object.h"
#include "game/ui/CloudMaskUI.h"

namespace game {

class PlayerUI;

class TheUI {
 public:
  // The game can be played: the splash goes.
  void Init();
  void DestroySelf();
  CloudMaskUI& GetCloudUI() { return Run::Get<CloudMaskUI>(); }
  // Null while there is no home screen.
  PlayerUI* Screen() const;

  // The buttons take no taps.
  void DisableClick(bool disable);

  // --- Who has the screen. Its buttons move out for them, and come back when nobody needs the room ---
  // Dialogs or frames cover it.
  void DialogEditUi(bool covered) { Claim(kDialogs, covered); }
  void EditModeShow(bool on) { Claim(kEditing, on); }
  // A new building is being placed.
  void AdvertisingMode(bool on) { Claim(kPlacing, on); }

 private:
  enum Claims { kDialogs = 1, kEditing = 2, kPlacing = 4 };
  void Claim(int who, bool on);

  Ref<Object> canvas_;
  Ref<PlayerUI> screen_;
  int claims_ = 0;
};

}  // namespace game
