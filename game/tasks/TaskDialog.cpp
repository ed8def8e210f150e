/*
 * Runs the window with its three tabs. Toggles, the hall button and the opening context all go
 * through SwitchTaskUiByType, which alone changes tab_ and then fills the panel that is shown.
 * Events from the bus only fill that panel again. Perform logs the tap on a task and hands the
 * task to TaskModule.
 */
#include "game/tasks/TaskDialog.h"

#include "engine/ui/Group.h"
#include "game/config/language/LanguageHelper.h"
#include "game/player/daily/SignInModule.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/UpDataTaskButtonInfo.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(TaskDialog, UI::Dialog)

using enum TaskUiType;

bool TaskDialog::HasDailyTasks() {
  return GameManager::UnlockControlModule().IfModuleUnlocked(UnlockModuleType::Harbor);
}

void TaskDialog::ShowStart() {
  gate->SetCurrentState(HasDailyTasks() ? "Open" : "Locked");
  for (const TaskUiType type : {DailyTask, GrowthTask, SalleTask}) {
    ToggleOf(type).onChanged.Add([this, type](bool on) {
      // SwitchTaskUiByType sets the toggle itself after it has changed tab_, so this test keeps
      // that from leading back into another switch.
      if (on && type != tab_) SwitchTaskUiByType(type);
    });
  }
  dailyTaskPanel->hallButton->onClick.Add([this] { SwitchTaskUiByType(SalleTask); });
  Listen<TaskDialogUpdate>([this] { ShowTab(); });
  Listen<UpDataTaskButtonInfo>([this] { ShowTab(); });
  Listen<TaskHallRenewed>([this] { ShowTab(); });

  // If the context asks for a locked tab, the notice appears and tab_ keeps its initial
  // GrowthTask, so the window still opens with a filled panel.
  SwitchTaskUiByType(dialogContext.taskUiType);
  DailyTasks::GetTaskRecordGet();
}

Toggle& TaskDialog::ToggleOf(TaskUiType type) const {
  return *(type == DailyTask ? dailyTakToggle : type == SalleTask ? salleTaskToggle : growthTaskToggle);
}

void TaskDialog::SwitchTaskUiByType(TaskUiType type) {
  if (type == GrowthTask || HasDailyTasks()) {
    tab_ = type;
  } else {
    const int level = GameManager::UnlockControlModule().UnlockLevel(UnlockModuleType::Harbor);
    const Phrase gift = GameManager::SignInModule().TomorrowsGift();
    EventTipMessage::ShowTipMessage(gift.empty()
                                        ? LanguageHelper::Format("unlock_lv", level)
                                        : LanguageHelper::Format("task_locked_tomorrow", level, gift));
  }
  // When the tab is locked, tab_ is still the old one, and this puts the toggle back from the one
  // that was tapped.
  ToggleOf(tab_).Set(true);
  look->SetCurrentState(tab_);
  ShowTab();
}

void TaskDialog::ShowTab() {
  switch (tab_) {
    case DailyTask:
      return dailyTaskPanel->InitDate();
    case GrowthTask:
      return growthTaskPanel->InitDate();
    case SalleTask:
      return salleTaskPanel->InitData();
  }
}

// Only the alpha changes, so the window stays open and its listeners go on working.
void TaskDialog::SetShown(bool shown) { object->GetOrAdd<Group>()->alpha = shown ? 1 : 0; }

void TaskDialog::Perform(TaskCondition condition) {
  const bool isDaily = tab_ == DailyTask;
  FirebaseAnalyticsUtil::LogTaskPanelClickEvent(
      LanguageHelper::Text(isDaily ? "task_title_daily" : "task_title_growth"),
      std::to_string(condition.condtype()), TaskTitles::GetTaskTitle(condition));
  // Gems can be spent anywhere: a notice says so.
  if (TypeOf(condition) != TaskType::SpendGem) Close();
  // The condition is a copy, so it doesn't depend on the row it came from once the window closes.
  GameManager::TaskModule().PerformTask(condition);
  if (isDaily) GameManager::GuideModule().PlayNextGuide();
}

}  // namespace game
