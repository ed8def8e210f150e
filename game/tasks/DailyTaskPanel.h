// The tab with the tasks of the day, under the bar of their points and its chests.
#pragma once
#include <array>

#include "engine/animation/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Cells.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/ListView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/state/StateRoot.h"
#include "game/player/bars/ResourceBar.h"
#include "game/tasks/DailyTasks.h"
#include "game/ui/widgets/CountdownText.h"

namespace game {

class DailyTaskRewardItem : public View {
 public:
  Part<StateRoot> look;  // as TaskState
  Part<Image> icon;
  Part<Text> countText;
  FIELDS(look, icon, countText)

  void SetText(int itemId, int count, TaskState state);
  // The task's rewards.
  static void Show(const Cells<DailyTaskRewardItem>& row, const ws::TaskCommonInfo& task);
};

class DailyTaskItem : public View {
 public:
  Part<StateRoot> look;  // as TaskState
  Part<Image> taskIcon;
  Part<Text> questName;
  Part<Slider> progress;
  Cells<DailyTaskRewardItem> rewardListParent;
  Part<Object> newText;
  Part<Group> flash;
  Part<Button> goButton, completedButton;
  FIELDS(look, taskIcon, questName, progress, rewardListParent, newText, flash, goButton, completedButton)

  void InitData(const ws::TaskCommonInfo& task, bool isNew);
  void Flash();
};

// A tap opens it once its points are reached; before and after, it shows what is inside.
class DailyTaskChest : public View {
 public:
  Part<StateRoot> look;  // as ChestStatus
  Part<Image> chestImage;
  Part<Text> pointsText;
  Part<Button> button;
  FIELDS(look, chestImage, pointsText, button)

  void Show(ChestType type);
};

class DailyTaskPanel : public View {
 public:
  Part<StateRoot> look;  // Busy, Done
  Part<Button> starButton, hallButton;
  Part<Slider> slider;
  Part<ResourceBarPage> pointsBar;
  Part<Text> pointsText;
  std::array<Part<DailyTaskChest>, 3> chests;
  Part<CountdownText> refreshText;
  List<DailyTaskItem> rows;
  FIELDS(look, starButton, hallButton, slider, pointsBar, pointsText, chests, refreshText, rows)

  void Awake() override;
  void Update() override;
  // Shows what there is now, but for points that still fly to the bar.
  void InitDate();
  void Claim(const Button& pressed);
  // The player has just accepted it.
  void AddTaskAnim(int taskId);

 private:
  void UpdateTaskPoints();

  std::optional<int> shownPoints_;
  bool arePointsDue_ = false;
  Tween filling_;
};

}  // namespace game
