/*
 * Fills the tab of the day's tasks: the rows, the chests and the points bar, all read from
 * TaskModule. InitDate draws everything; a row's buttons call upwards, to the TaskDialog to go and
 * do the task and to the panel to claim. The points can lag behind: while the bar is still
 * awaiting some, UpdateTaskPoints only notes that it is due, and Update tries again until it gets
 * through.
 */
#include "game/tasks/DailyTaskPanel.h"

#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/player/CommonItems.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskChestBubble.h"
#include "game/tasks/TaskDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/ui/widgets/ClaimAll.h"

namespace game {

VIEW(DailyTaskRewardItem, View)
VIEW(DailyTaskItem, View)
VIEW(DailyTaskChest, View)
VIEW(DailyTaskPanel, View)

namespace {

constexpr float kSecondsForFullBar = 5;

TaskModule& TasksOfTheDay() { return GameManager::TaskModule(); }

Phrase TagOf(const ws::TaskCommonInfo& task) {
  switch (TaskKindType(task.taskkind())) {
    case TaskKindType::Main:
      return Phrase::Colored("#B781C7", "[" + LanguageHelper::Text("MainTask") + "]") + " ";
    case TaskKindType::Branch:
      return Phrase::Colored("#7CA4E7", "[" + LanguageHelper::Text("BranchTask") + "]") + " ";
  }
  // Tasks of other kinds get no tag.
  return {};
}

// First the tasks whose reward waits, then those to do, then those that are over; among equals the newest
// first.
std::vector<int> SortedIds() {
  std::vector<int> ids;
  for (const auto& [id, task] : TasksOfTheDay().TypeAcceptedTask) ids.push_back(id);
  // The keys are compared from left to right. False sorts before true, so Completed comes first
  // whatever its place in the enum, and the second key orders the other states. The minus puts the
  // later time in front: -200 before -100. Full ties keep the order in which the ids were
  // collected.
  std::ranges::stable_sort(ids, {}, [](int id) {
    const ws::TaskCommonInfo& task = TasksOfTheDay().TypeAcceptedTask.at(id);
    return std::tuple(StateOf(task) != TaskState::Completed, StateOf(task), -task.refreshtime(),
                      task.taskkind());
  });
  return ids;
}

}  // namespace

// --- A row ---

void DailyTaskRewardItem::SetText(int itemId, int count, TaskState state) {
  icon->sprite = ItemArt::GetItemSprite(itemId);
  countText->Set(std::to_string(count));
  look->SetCurrentState(state);
}

void DailyTaskRewardItem::Show(const Cells<DailyTaskRewardItem>& row, const ws::TaskCommonInfo& task) {
  row.Show(ToItemConfs(task.taskrewardlist()),
           [state = StateOf(task)](DailyTaskRewardItem& cell, ItemConf reward) {
             cell.SetText(reward.id, reward.num, state);
           });
}

void DailyTaskItem::InitData(const ws::TaskCommonInfo& task, bool isNew) {
  const TaskCondition& condition = ConditionOf(task);
  look->SetCurrentState(StateOf(task));
  taskIcon->sprite = TaskTitles::GetTaskIcon(condition);
  taskIcon->object->SetLocalScale(TaskTitles::GetTaskIconScale(condition));
  questName->Set(TagOf(task) + TaskTitles::GetTaskTitle(condition) + TaskTitles::GetProgressText(condition));
  // The lower bound of 1 avoids a division by zero when nothing is needed, and the upper one keeps
  // 7 of 5 from overfilling the bar.
  progress->value =
      std::min(1.f, float(condition.condprogress()) / float(std::max(1, condition.condneednum())));
  newText->SetActive(isNew);
  DailyTaskRewardItem::Show(rewardListParent, task);

  // The condition is copied into the handler, since the task it belongs to may be gone by the time
  // of the press. Outside a TaskDialog the button does nothing.
  goButton->onClick.Set([this, condition] {
    if (auto* dialog = object->GetInParent<TaskDialog>()) dialog->Perform(condition);
  });
  completedButton->isHarmless = true;
  completedButton->onClick.Set([this] { object->GetInParent<DailyTaskPanel>()->Claim(*completedButton); });
}

void DailyTaskItem::Flash() {
  // A flash that is still running would write the same alpha. The new one runs six legs of 0.25
  // seconds, 1.5 in all, and with an even number it ends back at 0.
  Tween::KillAll(flash);
  flash->alpha = 0;
  Tween::To<&Group::alpha>(flash, 1, 0.25f, {.loops = 6, .alternate = true});
}

// --- The chests ---

void DailyTaskChest::Show(ChestType type) {
  chestImage->sprite = DailyTasks::GetChestIcon(type);
  pointsText->Set(std::to_string(DailyTasks::GetTaskPointsByChestType(type)));
  look->SwitchTo(int(TasksOfTheDay().GetChestStatus(type)));
  button->onClick.Set([this, type] {
    // One button does two things: it claims when GetChestIsGet holds, and otherwise shows what is
    // in the chest.
    if (TasksOfTheDay().GetChestIsGet(type)) return TasksOfTheDay().GetDailyTaskChestReward(type);
    CommonBaseBubble::Open<TaskChestBubble>(*object, TasksOfTheDay().GetChestRewardByChestType(type));
  });
}

// --- The tab ---

void DailyTaskPanel::Awake() {
  pointsBar->SetKind(ResourcePageBarType::TaskBar);
  starButton->onClick.Add([this] {
    CommonBaseBubble::Open<TaskTipsChestBubble>(
        *starButton->object, LanguageHelper::Format("accumulated_points", TasksOfTheDay().TaskPoints));
  });
}

void DailyTaskPanel::InitDate() {
  look->SetCurrentState(TasksOfTheDay().GetTaskListIsAllClaimed() ? "Done" : "Busy");
  refreshText->UntilMidnight();
  rows.Show(SortedIds(), [](DailyTaskItem& row, int id) {
    // Erasing is also the test: a task is marked new the first time its row is filled, and no
    // longer at the next InitDate.
    const bool isNew = TasksOfTheDay().NewTaskId.erase(id) > 0;
    const auto task = TasksOfTheDay().TypeAcceptedTask.find(id);
    if (task != TasksOfTheDay().TypeAcceptedTask.end()) row.InitData(task->second, isNew);
  });
  UpdateTaskPoints();
}

void DailyTaskPanel::Claim(const Button& pressed) {
  // The ids are sorted by the same rule as for the rows in InitDate, so that buttons and ids
  // match.
  ClaimAll(rows, &DailyTaskItem::completedButton, SortedIds(), pressed,
           [](int id, Object& from) { TasksOfTheDay().GetDailyTaskReward(id, from); });
}

void DailyTaskPanel::AddTaskAnim(int taskId) {
  rows->ScrollTo(0);
  // There may be no row for the task, and then nothing flashes.
  if (DailyTaskItem* row = rows[rows->Find(taskId)]) row->Flash();
}

void DailyTaskPanel::Update() {
  if (arePointsDue_) UpdateTaskPoints();
}

void DailyTaskPanel::UpdateTaskPoints() {
  // While shownPoints_ holds nothing there is no old value to keep on show, so the first drawing
  // doesn't wait.
  arePointsDue_ = shownPoints_ && pointsBar->IsAwaiting();
  if (arePointsDue_) return;
  const int points = TasksOfTheDay().TaskPoints;
  std::vector<int> steps;
  // Chests and kChestTypes are matched by index. The last chest's points serve as the total in the
  // text, so there must be at least one chest.
  for (size_t i = 0; i < chests.size(); ++i) {
    chests[i]->Show(kChestTypes[i]);
    steps.push_back(DailyTasks::GetTaskPointsByChestType(kChestTypes[i]));
  }
  pointsText->Set(fmt::format("{}/{}", points, steps.back()));
  // Stands after the chests are shown because a chest can change its status, for example by being
  // claimed, while the points stay the same.
  if (shownPoints_ == points) return;

  const float share = ActivityModule::GetSliderValueByScoreAndRewardConf(points, steps);
  // A filling under way would go on writing to the slider. Stopped, it leaves the value where it
  // was, and the new one starts from there.
  filling_.Kill();
  // Only growth is animated. The first value, and a drop such as after a reset, are set at once.
  if (shownPoints_ && share > slider->value)
    filling_ = Tween::To<&Slider::value>(slider, share, (share - slider->value) * kSecondsForFullBar);
  else
    slider->value = share;
  shownPoints_ = points;
}

}  // namespace game
