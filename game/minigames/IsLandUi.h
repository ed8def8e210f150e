// The home screen's panel during an expedition: the power that is left, its warehouse, and the way home.
#pragma once
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/minigames/IslandWidgets.h"

namespace game {

class IsLandUi : public View {
 public:
  Part<Slider> powerSlider;
  Part<Text> powerTimeText;
  Part<Object> powerBubbleTarget;
  Part<Button> powerShopButton, stashButton, quitButton;
  Part<MultiplyButton> multiplyButton;
  Part<IsLandLoadUi> isLandLoadUi;
  FIELDS(powerSlider, powerTimeText, powerBubbleTarget, powerShopButton, stashButton, quitButton,
         multiplyButton, isLandLoadUi)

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
  bool isLoad_ = false;
};

}  // namespace game
