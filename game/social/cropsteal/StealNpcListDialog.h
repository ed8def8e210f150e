// The watchtower's window: each of the player's raccoons with what it is at, and what guards their crops.
#pragma once
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/production/decorations/DecorationSelectFactoryDialog.h"
#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"

namespace game {

struct BuffList;

class StealNpcItem : public View {
 public:
  Part<StateRoot> look;  // Idle, Stealing, Success, Failure
  Part<Text> npcNameText, descText, stealSliderText;
  Part<Image> cropIcon;
  Part<Slider> stealSlider;
  Part<AnimatedButton> idleBtn;
  Part<Button> stealBtn, collectBtn;
  FIELDS(look, npcNameText, descText, stealSliderText, cropIcon, stealSlider, idleBtn, stealBtn, collectBtn)

  void Awake() override;
  void UpdateUI(int npcId);

 private:
  void CountDown(const ws::NpcStealData& theft);
  void OnClickIdle();
  void OnClickSteal();

  int npcId_ = 0;
};

// A prop to put on a plot; the last row promises others.
class StealDefensePropItem : public View {
 public:
  Part<StateRoot> look;  // Held, Priced, ComingSoon
  Part<Text> nameString, marginText;
  Part<Image> iconImager;
  List<NeedItem> costItems;
  Part<Button> placeBtn, infoBtn;
  FIELDS(look, nameString, marginText, iconImager, costItems, placeBtn, infoBtn)

  void InitUiInfo(const BuffList* prop);

 private:
  void OnClickStealDefensePropItem();
  void OnClickInfo();

  const BuffList* buffList_ = nullptr;
};

class StealNpcListDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<StealNpcListDialog>(); }

  Part<Toggle> queueTab, defenseTab;
  Part<Object> stealingQueuePanel, stealDefensePanel;
  Part<Text> idleCountText, stealLimitText;
  List<StealNpcItem> stealNpcList;
  List<StealDefensePropItem> stealDefenseProps;
  Part<Object> about;  // what they do, where the first few leave room for it
  Part<Button> infoBtn;
  FIELDS(queueTab, defenseTab, stealingQueuePanel, stealDefensePanel, idleCountText, stealLimitText,
         stealNpcList, stealDefenseProps, about, infoBtn)

  void ShowStart() override;
  void Refresh() override;
};

// All of the player's raccoons are busy.
class IdleTipDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<IdleTipDialog>(); }

  Part<Button> sure;
  FIELDS(sure)

  void ShowStart() override;
};

struct NpcCropStealingTipDialogContext {
  ws::NpcStealData StealData;  // of the one that is busy
  int ItemId = 0;              // the crop that it shall steal next
  Uid TargetId = 0;            // and its plot, on the island that is visited
};

// Whether a busy raccoon shall drop what it is at.
// No player meets it: only the developers' panel opens it.
class NpcCropStealingTipDialog : public UI::DialogWith<NpcCropStealingTipDialogContext> {
 public:
  static void ShowDialog(const ws::NpcStealData& theft, int itemId, Uid plot) {
    UI::Show<NpcCropStealingTipDialog>({theft, itemId, plot});
  }

  Part<StateRoot> look;  // Busy, Done
  Part<Text> tipLabel, cutDownTimeLabel, finishNumberLabel;
  Part<Slider> cutDownSlider;
  Part<Image> iconImage;
  Part<Button> sureBtn, cancelBtn;
  FIELDS(look, tipLabel, cutDownTimeLabel, finishNumberLabel, cutDownSlider, iconImage, sureBtn, cancelBtn)

  void ShowStart() override;
  void Refresh() override;

 private:
  bool IsShowTime() const;
  void OnClickSureBtn();
  void OnClickCancelBtn();
};

}  // namespace game
