// The window of the expedition's tasks: the way through the island, and the tasks of the day with the chests
// that their points open.
#pragma once
#include "engine/ui/Toggle.h"
#include "game/events/ProgRewardPanel.h"
#include "game/events/liveevents/ProgressRewardDialog.h"
#include "game/minigames/hub/island/IslandTasks.h"
#include "game/tasks/DailyTaskPanel.h"
#include "game/tasks/TaskButton.h"
#include "game/ui/Dialog.h"

namespace game {

class IsLandTaskItem : public View {
 public:
  Part<Image> taskIcon;
  Part<Text> questName;
  Part<Button> goButton;
  FIELDS(taskIcon, questName, goButton)

  void InitData(const TaskData& task);
};

class IsLandGrowthTaskPanel : public View {
 public:
  List<IsLandTaskItem> rows;
  Part<Object> taskEmpty;
  Part<EventProgress> wholeIsland;
  FIELDS(rows, taskEmpty, wholeIsland)

  void ShowStart();
};

class IsLandDailyTaskItem : public View {
 public:
  Part<StateRoot> look;  // as TaskState
  Part<Image> taskIcon;
  Part<Text> questName;
  Part<Slider> progress;
  Cells<DailyTaskRewardItem> rewardListParent;
  Part<Button> goButton, completedButton;
  FIELDS(look, taskIcon, questName, progress, rewardListParent, goButton, completedButton)

  void InitData(const ws::TaskCommonInfo& task);

 private:
  void OnClickBtn(const TaskCondition& condition);
};

class IsLandDailyTaskPanel : public View {
 public:
  Part<ProgRewardPanel> progRewardPanel;
  Part<ResourceBarPage> pointsBar;
  Part<CountdownText> refreshText;
  List<IsLandDailyTaskItem> rows;
  FIELDS(progRewardPanel, pointsBar, refreshText, rows)

  void Awake() override;
  void ShowStart();

  void OnReward(const Button& pressed);

 private:
  void RefreshTaskList();
  void RefreshRefreshTime();
};

class IsLandTaskDialog : public UI::Dialog {
 public:
  static void ShowDialog() { UI::Show<IsLandTaskDialog>(); }

  Part<StateRoot> look;  // of the tabs: Growth, Daily
  Part<Toggle> growthTaskToggle, dailyTaskToggle;
  Part<IsLandGrowthTaskPanel> isLandGrowthTaskPanel;
  Part<IsLandDailyTaskPanel> isLandDailyTaskPanel;
  Part<RedPointUI> dailyPoint, wayChests;
  FIELDS(look, growthTaskToggle, dailyTaskToggle, isLandGrowthTaskPanel, isLandDailyTaskPanel, dailyPoint,
         wayChests)

  // The day's tasks and chests that wait.
  static Waiting Claimable();

  // On the tab where something waits to be claimed, if there is anything.
  void ShowStart() override;

 private:
  void ShowTab(bool isDaily);

  std::optional<bool> isDaily_;
};

}  // namespace game
