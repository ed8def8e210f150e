// The home screen's panel during an expedition: the power that is left, its tasks, cards and rewards, its
// warehouse, and the way home.
#pragma once
#include "game/minigames/hub/island/IsLandProgressRewardDialog.h"
#include "game/minigames/hub/island/IslandCardBadges.h"
#include "game/minigames/hub/island/IslandHud.h"

namespace game {

class IsLandUi : public View {
 public:
  // Null while there is no home screen.
  static IsLandUi* Get();

  Part<Slider> powerSlider;
  Part<Text> powerTimeText, spentText;
  Part<Object> powerBubbleTarget, buttons;
  Part<Button> powerShopButton, stashButton, quitButton;
  Part<MultiplyButton> multiplyButton;
  Part<IsLandTaskButton> isLandTaskButton;
  Part<IslandCardBtn> islandCardBtn;
  Part<ProgressRewardBut> progressRewardBut;
  Part<HomeButton> rankingButton;
  Part<IsLandLoadUi> isLandLoadUi;
  FIELDS(powerSlider, powerTimeText, spentText, powerBubbleTarget, buttons, powerShopButton, stashButton,
         quitButton, multiplyButton, isLandTaskButton, islandCardBtn, progressRewardBut, rankingButton,
         isLandLoadUi)

  void Init();
  void Back();
  // When the event ends, the player is told and sent home.
  void OpenCountDown();

  // --- The loading bar ---
  void OpenSilder(float loadTime);
  void SetSlider(float value) { isLandLoadUi->SetSlider(value); }
  Task<> CloseSilder();
  bool IsLoad() const { return isLoad_; }

  void Awake() override;
  void OnEnable() override { quitButton->interactable = true; }
  void Update() override;

 private:
  // How much has just gone into something.
  void ShowSpent(int power);

  bool isLoad_ = false, isCovered_ = false;
  int shownPower_ = -1;
};

}  // namespace game
