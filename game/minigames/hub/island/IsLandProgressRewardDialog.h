// What the player gets for the power that they spend on the expedition, one chest after the other.
#pragma once
#include "engine/ui/Slider.h"
#include "game/minigames/hub/island/IslandChestItem.h"
#include "game/ui/Dialog.h"
#include "game/ui/reddot/RedPointUI.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class IsLandProgressRewardDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<IsLandProgressRewardDialog>(); }

  Part<IslandChestItem> chestItem;
  Part<CountdownText> countdownTimer;
  Part<Slider> slider;  // of the chest that comes next
  Part<Text> chestProgressText;
  Part<Button> goButton;
  FIELDS(chestItem, countdownTimer, slider, chestProgressText, goButton)

  void ShowStart() override;

 private:
  void InitUi();
  static void GetReward(int threshold, int sid);
  static void JumpIsLand();
};

// On the expedition's panel: the way there, and how many of these chests wait.
class ProgressRewardBut : public View {
 public:
  Part<Button> button;
  Part<RedPointUI> redPointUI;
  FIELDS(button, redPointUI)

  void Awake() override;
};

}  // namespace game
