// The clipboard's window: the tasks of the day, the hints, and the hall's offers. Before the harbor opens
// there are only the hints.
#pragma once
#include "engine/ui/Toggle.h"
#include "game/tasks/DailyTaskPanel.h"
#include "game/tasks/GrowthTaskPanel.h"
#include "game/tasks/SalleTaskPanel.h"
#include "game/ui/Dialog.h"

namespace game {

enum class TaskUiType { DailyTask, GrowthTask, SalleTask };

struct TaskDialogContext {
  TaskUiType taskUiType = TaskUiType::GrowthTask;
};

class TaskDialog : public UI::DialogWith<TaskDialogContext> {
 public:
  static void ShowDialog(TaskUiType first) { UI::Show<TaskDialog>({first}); }
  static bool HasDailyTasks();

  Part<StateRoot> look, gate;  // as TaskUiType; Open, Locked
  Part<Toggle> dailyTakToggle, growthTaskToggle, salleTaskToggle;
  Part<DailyTaskPanel> dailyTaskPanel;
  Part<GrowthTaskPanel> growthTaskPanel;
  Part<SalleTaskPanel> salleTaskPanel;
  FIELDS(look, gate, dailyTakToggle, growthTaskToggle, salleTaskToggle, dailyTaskPanel, growthTaskPanel,
         salleTaskPanel)

  bool IsFullScreen() const override { return true; }
  void ShowStart() override;

  // A notice tells the level of a tab that is locked.
  void SwitchTaskUiByType(TaskUiType type);
  // It stays open, unseen, while somebody of the hall talks.
  void SetShown(bool shown);
  // "Go" in a row of the tab that is shown.
  void Perform(TaskCondition condition);

 private:
  Toggle& ToggleOf(TaskUiType type) const;
  void ShowTab();

  TaskUiType tab_ = TaskUiType::GrowthTask;
};

}  // namespace game
