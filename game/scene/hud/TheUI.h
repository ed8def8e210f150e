// The home screen's interface: its buttons and bars, its panels, and who else may have the screen.
#pragma once
#include <map>

#include "engine/core/Run.h"
#include "engine/scene/Object.h"
#include "game/ui/CloudMaskUI.h"
#include "game/ui/ScreenRoom.h"

namespace game {

class PlayerUI;

class TheUI {
 public:
  // The game can be played: the splash goes.
  void Init();
  void DestroySelf();
  // Null while there is no home screen.
  PlayerUI* Screen() const;
  // While it is held the buttons take no taps. Under a dialog they don't anyway.
  Hold DisableClick();

  // The part of the window, in pixels, between the columns of buttons and above their row: all of it while
  // there are none.
  Rect Clearing() const;

  // --- Who needs room on the screen holds one of these. The one who needs most has their way ---
  Hold EditModeShow() { return MakeRoom(PlayerUIState::Money); }
  // A new building is being placed, or the shop is open.
  Hold AdvertisingMode() { return MakeRoom(PlayerUIState::Counters); }
  // A worker tells about themselves.
  Hold FristBuildMode() { return MakeRoom(PlayerUIState::Counters); }
  // Somebody else's level and people are shown.
  Hold PopulationLevelAnim() { return MakeRoom(PlayerUIState::Money); }
  Hold IsLandPlayerUIAmin() { return MakeRoom(PlayerUIState::Money); }
  // The camera follows a worker, or turns by itself.
  Hold AdvertisingAndPopulationLevelAnim() { return MakeRoom(PlayerUIState::Nothing); }
  Hold CameraMovePlayerUIAmin() { return MakeRoom(PlayerUIState::Nothing); }
  // Brings the screen at once to what these holds ask for, without fading.
  void PlayerUISetTriggerEnd();
  // What these holds leave in sight.
  PlayerUIState State() const { return Run::Get<ScreenRoom>().State(); }

  // --- Panels: views that lie on the home screen for good, made when they are first asked for ---
  // Null, with the cause in the log, when there is no such view or its feature is locked.
  Object* GetPanel(std::string_view view);
  template <class T>
  T* GetPanel() {
    Object* panel = GetPanel(TypeName<T>());
    return panel ? panel->Get<T>() : nullptr;
  }
  CloudMaskUI& GetCloudUI() { return Run::Get<CloudMaskUI>(); }
  // No panel has the player's attention.
  bool IsMainUi() const;
  bool IsChatOpen() const;
  // The player leaves for another island.
  void CloseAllUI();

 private:
  Hold MakeRoom(PlayerUIState state) { return Run::Get<ScreenRoom>().Take(state); }
  // Null unless it has been made and is shown.
  Object* ShownPanel(std::string_view view) const;

  Ref<Object> canvas_;
  Ref<PlayerUI> screen_;
  std::map<std::string, Ref<Object>, std::less<>> panels_;
};

}  // namespace game
