// The tasks of the season pass: today's, the challenges, and those that come next. Tasks that are done claim
// themselves, one after the other.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/protocol/GameFwd.h"
#include "game/ui/bubbles/CommonBaseBubble.h"
#include "game/ui/general/Sparkles.h"
#include "game/ui/general/TabPanelBase.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

// What a task asks for and pays, and the way there.
class TaskBubble : public CommonBaseBubble {
 public:
  Part<Text> taskText, pointsText;
  Part<Button> taskSkipButton;
  FIELDS(taskText, pointsText, taskSkipButton)

  void SetBubbleData(const ws::TaskCommonInfo& task);
};

class TaskItem : public View {
 public:
  Part<StateRoot> look;  // Open, Done, Claimed, Locked
  Part<Button> taskButton;
  Part<Image> iconImage;
  Part<Object> plantArrow;  // the crop has to be sown, not brought in
  Part<Text> taskText, pointsText;
  Part<Slider> countSlider;
  Part<Sparkles> checkEffect;
  FIELDS(look, taskButton, iconImage, plantArrow, taskText, pointsText, countSlider, checkEffect)

  void Awake() override;
  void InitData(const ws::TaskCommonInfo& task);
  void InitData(const ws::BpChallengeTaskConfig& unreleased);
  void Celebrate();

 private:
  void ShowBubble();

  std::optional<ws::TaskCommonInfo> open_;  // while there is something to be done
};

class MissionPanel : public TabPanelBase {
 public:
  static constexpr int kSecondsPerTask = 1;  // that it takes to claim

  Part<StateRoot> look;  // Coming, Complete: whether more challenges will be released
  List<TaskItem> dailyTasks, challengeTasks, comingTasks;
  Part<Object> today, challenges, coming;
  Part<CountdownText> dayTimeText, challengeTimeText;
  FIELDS(look, dailyTasks, challengeTasks, comingTasks, today, challenges, coming, dayTimeText,
         challengeTimeText)

  void OpenPanel() override;
  void Update() override;

 private:
  void RefreshData();
  // Makes the tiles so wide that they fill the page, and the blocks as wide as their tiles.
  void ShareRoom(size_t comingCount);

  double nextClaim_ = 0;  // on the game's clock
};

}  // namespace game
