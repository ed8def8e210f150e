// Rewards of the expedition's event, as chests on a bar of percent. The window is for developers only, behind
// their panel; players see the bar beside their tasks on the island.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/ActivityModule.h"
#include "game/items/SliderReward.h"
#include "game/ui/Dialog.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

struct ProgressRewardDialogContext {
  int ActivityId = 0;
};

class ChestButton : public ChestButtonBase {
 public:
  Part<StateRoot> look;  // Ahead, Claimable, Claimed
  Part<Button> button;
  Part<Image> icon;
  Part<Text> percentText;
  FIELDS(look, button, icon, percentText)

  void Awake() override;
  void SetInfo(const SliderRewardChestData& chest) override;
  void UpdateInfo(const SliderRewardChestData& chest) override { SetInfo(chest); }

 private:
  void OnClick();

  int activityId_ = 0;
  ActivityRewardRow row_;
};

class EventProgress : public View {
 public:
  Part<SliderReward> sliderReward;
  Part<CountdownText> timeText;
  FIELDS(sliderReward, timeText)

  // onEnd is called when the event is over.
  void Show(const ActivityConf& event, std::function<void()> onEnd);
};

class ProgressRewardDialog : public UI::DialogWith<ProgressRewardDialogContext> {
 public:
  Part<EventProgress> progress;
  Part<Button> infoButton, goButton;
  FIELDS(progress, infoButton, goButton)

  void ShowStart() override;

 private:
  void PercentClick();
};

}  // namespace game
