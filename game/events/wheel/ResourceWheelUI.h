// The fortune wheel: the camera moves in, and the player spins it, once or several times in a row. Chests
// open with the spins of the week.
#pragma once
#include "engine/core/StopScope.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Text.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/ResourceWheelModule.h"
#include "game/events/wheel/SliderAndChest.h"
#include "game/items/ItemInfoSlot.h"
#include "game/scene/hud/BasePanelUI.h"
#include "game/ui/CloseButton.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/Sparkles.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class FiveDrawRewardItem : public View {
 public:
  Part<Image> icon;
  Part<Text> countText;
  FIELDS(icon, countText)

  void SetInfo(ItemConf item);
  // Plays the arrival of a prize that has just been won.
  void Show();
};

class ResourceWheelUI : public BasePanelUI {
 public:
  // When it can't open, the player is told why.
  static void Open();

  Part<StateRoot> look;  // Resting, Spinning, Skippable
  Part<CloseButton> closeButton;
  Part<Button> skipButton, descButton, toggleButton;
  Part<CountdownText> refershTimeText;
  Part<SliderAndChest> sliderAndChest;
  Part<Button> onePrizeButton, fivePrizeButton;
  Part<Image> onePrizeCostImage, fivePrizeCostImage, luckyDrawCouponImage;
  Part<Text> onePrizeTimes, fivePrizeTimes, onePrizeButtonText, fivePrizeButtonText, luckyDrawCouponText;
  List<FiveDrawRewardItem> fiveDrawRewardList;
  Part<Sparkles> winEffect;
  FIELDS(look, closeButton, skipButton, descButton, toggleButton, refershTimeText, sliderAndChest,
         onePrizeButton, fivePrizeButton, onePrizeCostImage, fivePrizeCostImage, luckyDrawCouponImage,
         onePrizeTimes, fivePrizeTimes, onePrizeButtonText, fivePrizeButtonText, luckyDrawCouponText,
         fiveDrawRewardList, winEffect)

  void Awake() override;
  void OnDisable() override;
  void ShowStart();
  void CloseStart();

 private:
  void GoBack();
  const ws::TurnConfig* Config() const;
  void RefreshUi();
  void InitButtonInfo();
  // To the next wheel of the server's list.
  void ToggleButton();
  void PrizeButtonOnClick(bool isSeveral);
  void SendTurnDraw(int count, int price);
  void Rest();
  Task<> PlayDraw(int count, std::stop_token stop);
  // Shows all that the draw has brought; its end.
  void FinishDraw();
  void SkipButtonOnClik();
  void ShowWon(size_t count);

  int turnType_ = 0;
  bool isOpen_ = false;
  StopScope draw_;
};

struct ProbabilityDialogContext {
  int turnTableId = 0;
};
class ProbabilityDialog : public UI::DialogWith<ProbabilityDialogContext> {
 public:
  static void ShowDialog(int turnTableId) { UI::Show<ProbabilityDialog>({turnTableId}); }

  List<ItemInfoSlot> rows;
  FIELDS(rows)

  void ShowStart() override;
};

}  // namespace game
