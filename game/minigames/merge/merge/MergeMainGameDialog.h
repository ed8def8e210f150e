// The merge garden: the board in the middle, the customer on its left, the chosen piece on its right. Closing
// it is leaving the game.
#pragma once
#include "engine/core/StopScope.h"
#include "game/minigames/merge/merge/MergeBoardView.h"
#include "game/minigames/merge/merge/MergeGardenView.h"
#include "game/minigames/merge/merge/MergeGoalView.h"
#include "game/minigames/merge/merge/MergeGuideView.h"
#include "game/minigames/merge/merge/MergeOrderView.h"
#include "game/minigames/merge/merge/MergeRewardPanel.h"
#include "game/ui/Dialog.h"

namespace game {

// How much energy there is, and when the next point comes.
class MergeTopPanel : public View {
 public:
  Part<Slider> energySlider;
  Part<Text> txt_energyCountDown;
  Part<Button> btn_energy;  // tells when it is full, and what else gives some
  FIELDS(energySlider, txt_energyCountDown, btn_energy)

  // Minutes and seconds: "62:05".
  static std::string GetTimeString(int seconds);

  bool mayRise = true;  // not while energy is on its way there

  void Awake() override;
  void Update() override;

 private:
  int energy_ = 0;
  int shown_ = -1;  // the second and the energy that are written there
};

struct MergeMainGameDialogContext {
  std::function<void()> exitAction;  // runs once on every way out, before the clouds come
};

class MergeMainGameDialog : public UI::DialogWith<MergeMainGameDialogContext>, public PressTarget {
 public:
  static constexpr double kTipCountDownS = 3;  // without a touch, until two pieces lean towards each other

  static void ShowDialog(std::function<void()> exitAction) {
    UI::Show<MergeMainGameDialog>({std::move(exitAction)});
  }

  Part<MergeBoardView> boardViewController;
  Part<MergeOrderView> orderItem;
  Part<MergeTopPanel> topPanel;
  Part<MergeGardenView> garden;
  Part<MergeWholeGardenView> wholeGarden;
  Part<MergeRewardPanel> rewardPanel;
  Part<MergeGoalView> goalView;
  Part<MergeGuideView> guide;
  Part<Button> btn_giftBox, btn_detail, btn_sell, btn_garden;
  Part<Image> img_giftBox, img_icon;
  Part<StateRoot> detailState;  // Empty, Normal
  Part<Text> txt_name, txt_desc, txtHint, txtCountDown;
  std::array<Part<Image>, 6> makes;  // what may come out of the chosen source, or who wants the chosen piece
  FIELDS(boardViewController, orderItem, topPanel, garden, wholeGarden, btn_garden, rewardPanel, goalView,
         guide, btn_giftBox, btn_detail, btn_sell, img_giftBox, img_icon, detailState, txt_name, txt_desc,
         txtHint, txtCountDown, makes)

  bool IsCanCloseByClickMask() const override { return false; }
  bool IsFullScreen() const override { return true; }
  void ShowStart() override;
  // The connection was lost for a while, or a request was refused: the server is told the board anew.
  void Refresh() override;
  // From behind the clouds.
  void Dismiss() override;
  void CloseStart() override;
  void OnDestroy() override { lesson_.Stop(), UI::Dialog::OnDestroy(); }
  void Update() override;

  // The present's picture beats. Nothing in the game asks for it.
  void StartGiftBreath();
  void StopGiftBreath();

  void OnPointerDown(const PointerEvent&) override { StopBreathHint(); }
  void OnPointerUp(const PointerEvent&) override { RestartShowBreathHint(); }

 private:
  void AskToRemove();
  // Tells when there is energy again, and what can be done without. After that it's a good moment to leave.
  void SuggestBreak();
  void OnChessChange();
  void RefreshRightPanel();
  void RefreshGiftPanel();
  void RefreshGarden();
  void ShowNewPlot();
  void OnGiftBoxClick();
  // The player sees first what their last step has brought.
  bool HasAllLanded() const;
  Task<> PlayGuide(std::stop_token stop);
  void StopBreathHint();
  void RestartShowBreathHint();
  void ShowBreathHint();
  void RunExitAction();
  void TellAnew();

  double tellAt_ = 0;  // when the server is told the board anew; 0: it knows it
  double nextTelling_ = 0, pause_ = 30;
  StopScope lesson_;
  double hintTime_ = 0;  // when the hint comes; 0: none does
  std::vector<Ref<ChessView>> breathChessViews_;
  int shownCountDown_ = -1;
  bool isLeaving_ = false, hadPrizes_ = false;
};

}  // namespace game
