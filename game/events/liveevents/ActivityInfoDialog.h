// One scored event: what counts in it, how far the player has come, and its rewards to be claimed.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/events/ActivityModule.h"
#include "game/events/liveevents/ActivityDialog.h"
#include "game/tasks/TaskChestBubble.h"
#include "game/ui/Dialog.h"
#include "game/ui/general/AnimatedButton.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

struct ActivityInfoDialogContext {
  int ActivityId = 0;
  int IndexItemId = 0;  // it opens at the reward that holds this item
};

// What a level holds, when that is more than one thing.
class ActivityRewardButtonBubble : public TaskChestBubbleUp {};

// One level of rewards, under its stretch of the bar.
class ActivtyChestButton : public View {
 public:
  Part<StateRoot> look;  // Ahead, Claimable, Claimed
  Part<Button> button;
  Part<Image> itemIcon, sliderIcon;
  Part<Text> itemCount, countText;
  FIELDS(look, button, itemIcon, sliderIcon, itemCount, countText)

  void Awake() override;
  void SetInfo(int activityId, const ActivityRewardRow& row);
  // Claims it, or tells what it holds.
  void ButtonClick();

 private:
  int activityId_ = 0;
  ActivityRewardRow row_;
};

class ActivityInfoDialog : public UI::DialogWith<ActivityInfoDialogContext> {
 public:
  Part<ActivityPlacard> placard;
  Part<Text> activityTitle, activityDesc, progressText, findRewardName;
  Part<CountdownText> timeText;
  Part<Slider> slider;
  List<ActivtyChestButton> chests;
  Part<Image> sliderRewardBg, sliderBg, sliderIcon, findRewardIcon;
  Part<Object> checkIcon;  // the top prize is claimed
  Part<AnimatedButton> goButton;
  Part<Button> backButton, findRewardButton;
  FIELDS(placard, activityTitle, activityDesc, progressText, findRewardName, timeText, slider, chests,
         sliderRewardBg, sliderBg, sliderIcon, findRewardIcon, checkIcon, goButton, backButton,
         findRewardButton)

  void ShowStart() override;

 private:
  void SetArt(const ActivityConf& event);
  void SetSliderRewardData();
  void SetFindRewardData();
  void ScrollToReward();
  int GetSlideRewardIndex() const;
};

}  // namespace game
