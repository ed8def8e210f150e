// The home screen's interface: its buttons and bars, its panels, and who else may have the screen.
#pragma once
#include <map>

#include "engine/core/Run.h"
#include "engine/scene/Object.h"
#include "game/ui/CloudMaskUI.h"

namespace game {

class PlayerUI;

// What of the home screen is in sight.
enum class PlayerUIState {
  Whole,
  Counters,  // level, people and money, but no buttons
  Money,
  Nothing
};

class TheUI {
 public:
  // The game can be played: the splash goes.
  void Init();
  void DestroySelf();
  // Null while there is no home screen.
  PlayerUI* Screen() const;
  // The buttons take no taps.
  void DisableClick(bool disable);

  // --- Who has the screen. The last word counts: any `false` brings all of it back ---
  void EditModeShow(bool on) { MakeRoom(on, PlayerUIState::Money); }
  // A new building is being placed, or the shop is open.
  void AdvertisingMode(bool on) { MakeRoom(on, PlayerUIState::Counters); }
  // A worker tells about themselves.
  void FristBuildMode(bool on) { MakeRoom(on, PlayerUIState::Counters); }
  // Somebody else's level and people are shown.
  void PopulationLevelAnim(bool on) { MakeRoom(on, PlayerUIState::Money); }
  void IsLandPlayerUIAmin(bool on) { MakeRoom(on, PlayerUIState::Money); }
  // The camera follows a worker, or turns by itself.
  void AdvertisingAndPopulationLevelAnim(bool on) { MakeRoom(on, PlayerUIState::Nothing); }
  void CameraMovePlayerUIAmin(bool on) { MakeRoom(on, PlayerUIState::Nothing); }
  // Dialogs cover it. Counts only while none of the above has the screen.
  void DialogEditUi(bool covered);

  // --- Panels: views that lie on the home screen for good, made when they are first asked for ---
  // Null, with the cause in the log, when there is no such view.
  Object* GetPanel(std::string_view view);
  template <class T>
  T* GetPanel() {
    Object* panel = GetPanel(TypeName<T>());
    return panel ? panel->Get<T>() : nullptr;
  }
  CloudMaskUI& GetCloudUI() { return Run::Get<CloudMaskUI>(); }
  // No panel has the player's attention.
  bool IsMainUi() const;
  // The player leaves for another island.
  void CloseAllUI();

 private:
  void MakeRoom(bool on, PlayerUIState state);
  // Null unless it has been made and is shown.
  Object* ShownPanel(std::string_view view) const;

  Ref<Object> canvas_;
  Ref<PlayerUI> screen_;
  std::map<std::string, Ref<Object>, std::less<>> panels_;
  bool isPlayerUi_ = true;  // nobody has taken the screen
};

}  // namespace game
