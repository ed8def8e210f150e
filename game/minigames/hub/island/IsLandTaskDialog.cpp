/*
 * Fills the two tabs of the task window: the steps through the island, and the day's tasks.
 * ShowTab switches the look and starts the panel of the chosen tab, which takes its rows from
 * IslandGame(); the daily list is also refilled on every OnTaskChange. The go button of a row
 * closes the window and then jumps to the task's target, or shows a tip where there is no target.
 * A claim passes from the row to its panel, which hands the whole list to ClaimAll.
 */
#include "game/minigames/hub/island/IsLandTaskDialog.h"

#include "engine/core/Lookup.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ActivityModule.h"
#include "game/minigames/hub/island/IslandConstruction.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/game/events.pb.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskTitles.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "game/ui/widgets/ClaimAll.h"

namespace game {

VIEW(IsLandTaskItem, View)
VIEW(IsLandGrowthTaskPanel, View)
VIEW(IsLandDailyTaskItem, View)
VIEW(IsLandDailyTaskPanel, View)
VIEW(IsLandTaskDialog, UI::Dialog)

namespace {

// How far the player has explored the island. What the last prize of its event takes counts as all of it, as
// in the window of that event.
int Percent(int areas) {
  const ActivityModule& events = GameManager::ActivityModule();
  const auto* event = events.GetActivityConfByType(int(ActivityType::IsLand));
  const int all = event ? events.GetTopReward(event->id()).value : 0;
  // With a last prize at 40 areas, 10 areas give 25 and 50 areas are held at 100. Without an event
  // or a prize value the result is 0.
  return all > 0 ? std::min(areas * 100 / all, 100) : 0;
}

Phrase ExploreTitle(const TaskCondition& condition) {
  return LanguageHelper::Format(TaskTitles::GetConstantName(TaskType::IslandExploreProgress),
                                Percent(int(condition.condneednum())));
}

// Both the row's text and its click ask this, so they agree on which tasks count as exploration.
// Without configured areas such a task is treated like the others.
bool IsExploration(const TaskCondition& condition) {
  return TypeOf(condition) == TaskType::IslandExploreProgress &&
         !IslandConfig::TryGetIslandAreaConf().empty();
}

// A picture, and its size.
std::pair<std::string, float> IconOf(const TaskData& task) {
  constexpr float kBuilding = 1.15f, kItem = 0.9f;
  const auto first = [](const std::vector<ItemConf>& items) {
    // The general picture stands in for an empty list, on which front() must not be called.
    return items.empty() ? std::string("tasks") : ItemArt::GetItemSprite(items.front().id);
  };
  const IslandGoodsData* goods = IslandConfig::TryGetIslandGoodsById(task.itemBuildId);
  // The cases go from the least known to the most: for unknown goods the task's first reward, for
  // a person the default avatar, for other goods their own picture, slightly enlarged, or failing
  // that their first reward.
  if (!goods) return {first(task.rewards), kItem};
  if (goods->goodId == IslandConstruction::kPerson)
    return {ItemArt::GetAvatarSprite(ItemArt::kDefaultAvatarId), 1};
  const std::string picture = IslandConfig::PictureOf(*goods);
  return picture.empty() ? std::pair(first(goods->rewards), kItem) : std::pair(picture, kBuilding);
}

// First the tasks whose reward waits, then those to do, then those that are over. Of several tasks of a kind
// only the next is to do.
std::vector<int> DailyIds() {
  std::vector<const ws::TaskCommonInfo*> tasks;
  for (const auto& [id, task] : IslandGame().IsLandTaskCommonInfoDic()) tasks.push_back(&task);
  std::ranges::stable_sort(tasks, {}, [](const ws::TaskCommonInfo* task) {
    const TaskState state = StateOf(*task);
    // The amount counts only among tasks still to do, where the smallest has to come first for the
    // loop below. The others get 0 and keep the order of the dictionary, as the sort is stable.
    const auto needed = state == TaskState::UnCompleted ? ConditionOf(*task).condneednum() : 0;
    // False sorts before true, which puts the completed tasks in front. The rest follow the order
    // of the TaskState values, so reordering that enum would reorder this list.
    return std::tuple(state != TaskState::Completed, state, needed);
  });
  std::vector<int> ids;
  std::set<std::pair<int, int>> listed;
  for (const ws::TaskCommonInfo* task : tasks) {
    const TaskCondition& condition = ConditionOf(*task);
    // A kind is the condition's type together with its needed id. Of two open tasks of one kind
    // that need 5 and 10, the 5 is listed and the 10 left out. The state is tested first, so
    // completed and finished tasks are neither dropped nor entered in the set.
    if (StateOf(*task) == TaskState::UnCompleted &&
        !listed.emplace(condition.condtype(), condition.condneedid()).second)
      continue;
    ids.push_back(int(task->taskid()));
  }
  return ids;
}

void CloseDialog(const View& row) {
  if (auto* dialog = row.object->GetInParent<IsLandTaskDialog>()) dialog->Close();
}

}  // namespace

// --- The way through the island ---

void IsLandTaskItem::InitData(const TaskData& task) {
  const auto [icon, scale] = IconOf(task);
  taskIcon->sprite = icon;
  taskIcon->object->SetLocalScale(scale);
  questName->Set(task.Progress());
  goButton->onClick.Set([this, task] {
    CloseDialog(*this);
    IslandGame().TaskJump(task);
  });
}

void IsLandGrowthTaskPanel::ShowStart() {
  GameManager::GuideModule().PlayNextGuide();
  std::vector<TaskData> tasks = IslandGame().GetCurTasks();
  // Has to come before rows.Show, which takes the tasks by move.
  taskEmpty->SetActive(tasks.empty());
  rows.Show(std::move(tasks), &TaskData::itemBuildId,
            [](IsLandTaskItem& row, const TaskData& task) { row.InitData(task); });
}

// --- The tasks of the day ---

void IsLandDailyTaskItem::InitData(const ws::TaskCommonInfo& task) {
  const TaskCondition condition = ConditionOf(task);
  look->SetCurrentState(StateOf(task));
  taskIcon->sprite = TaskTitles::GetTaskIcon(condition);
  // Exploration is told in percent of the island instead of areas: 10 of 20 areas, with the last
  // prize at 40, reads (25%/50%). The bar below still compares the plain numbers.
  if (IsExploration(condition))
    questName->Set(ExploreTitle(condition) + fmt::format(" ({}%/{}%)", Percent(int(condition.condprogress())),
                                                         Percent(int(condition.condneednum()))));
  else
    questName->Set(TaskTitles::GetTaskTitle(condition) + TaskTitles::GetProgressText(condition));
  // The lower limit of 1 keeps a condition that needs 0 from dividing by zero.
  progress->value =
      std::min(1.f, float(condition.condprogress()) / float(std::max<int64_t>(1, condition.condneednum())));
  DailyTaskRewardItem::Show(rewardListParent, task);
  goButton->onClick.Set([this, condition] { OnClickBtn(condition); });
  completedButton->isHarmless = true;
  // The row leaves the claim to its panel, which knows all rows. The result of GetInParent isn't
  // tested, so a row has to sit below an IsLandDailyTaskPanel.
  completedButton->onClick.Set(
      [this] { object->GetInParent<IsLandDailyTaskPanel>()->OnReward(*completedButton); });
}

void IsLandDailyTaskItem::OnClickBtn(const TaskCondition& condition) {
  FirebaseAnalyticsUtil::LogTaskPanelClickEvent(LanguageHelper::Text("island_task_title_cycle"),
                                                std::to_string(condition.condtype()),
                                                TaskTitles::GetTaskTitle(condition));
  CloseDialog(*this);
  if (IsExploration(condition)) {
    // Exploring has no target of its own: the main task serves as one, and without it a tip tells
    // the progress.
    if (const auto& main = IslandGame().GetMainTask()) return IslandGame().TaskJump(*main);
    return EventTipMessage::ShowTipMessage(ExploreTitle(condition) + TaskTitles::GetProgressText(condition));
  }
  if (TypeOf(condition) == TaskType::IslandExploreEnergy)
    return EventTipMessage::ShowTipMessage(TaskTitles::GetTaskTitle(condition));
  const int target = int(condition.condneedid());
  // TaskJump wants a TaskData, so a small one is put together in which the needed id is both the
  // reward's item and the itemBuildId.
  IslandGame().TaskJump({.rewards = {{target, 1}}, .itemBuildId = target});
}

void IsLandDailyTaskPanel::Awake() {
  pointsBar->SetKind(ResourcePageBarType::IsLandTaskBar);
  // Subscribed in Awake, because ShowStart runs each time the tab is shown and would add another
  // subscription every time.
  subscriptions_ += IslandGame().OnTaskChange.Subscribe([this] { RefreshTaskList(); });
}

void IsLandDailyTaskPanel::ShowStart() {
  progRewardPanel->RefreshChestSlider(ProgKey::islandtask);
  RefreshTaskList();
  RefreshRefreshTime();
}

void IsLandDailyTaskPanel::OnReward(const Button& pressed) {
  // The ids come from DailyIds, as in RefreshTaskList, so that claiming and showing go by the same
  // rules.
  ClaimAll(rows, &IsLandDailyTaskItem::completedButton, DailyIds(), pressed,
           [](int id, Object& from) { IslandGame().GetDailyTaskReward(id, from); });
  rows->Refresh();
}

void IsLandDailyTaskPanel::RefreshTaskList() {
  rows.Show(DailyIds(), [](IsLandDailyTaskItem& row, int id) {
    // A task may be gone from the dictionary by the time its row is filled, so it is looked up by
    // id.
    if (const auto* task = FindValue(IslandGame().IsLandTaskCommonInfoDic(), id)) row.InitData(*task);
  });
}

void IsLandDailyTaskPanel::RefreshRefreshTime() {
  const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand));
  refreshText->object->SetActive(event != nullptr);
  if (event) refreshText->Until(event->endtime());
}

// --- The window ---

void IsLandTaskDialog::ShowStart() {
  for (const bool isDaily : {false, true}) {
    (isDaily ? dailyTaskToggle : growthTaskToggle)->onChanged.Add([this, isDaily](bool on) {
      // The toggle that goes off reports too; only the one that goes on chooses the tab.
      if (on) ShowTab(isDaily);
    });
  }
  if (const auto* event = GameManager::ActivityModule().GetActivityConfByType(int(ActivityType::IsLand)))
    isLandGrowthTaskPanel->wholeIsland->Show(*event, nullptr);
  // The event is looked up on each call instead of being captured, so the count drops to 0 once
  // there is none.
  wayChests->Follow([] {
    const auto* event = LiveEvents().GetActivityConfByType(int(ActivityType::IsLand));
    return Waiting{.toCollect = event ? LiveEvents().GetActivityCanDrawCount(event->id()) : 0};
  });
  dailyPoint->Follow(Claimable);
  ShowTab(Claimable().toCollect > 0);
}

Waiting IsLandTaskDialog::Claimable() {
  return {.toCollect = IslandGame().GetCompletedTaskCount() + IslandGame().GetCompletedChestCount()};
}

void IsLandTaskDialog::ShowTab(bool isDaily) {
  // The new tab is stored before the toggle is set, so a call that comes back through onChanged
  // ends here. At the start isDaily_ is empty and equals neither value, which lets the first call
  // through.
  if (std::exchange(isDaily_, isDaily) == isDaily) return;
  (isDaily ? dailyTaskToggle : growthTaskToggle)->Set(true);
  look->SetCurrentState(isDaily ? "Daily" : "Growth");
  isDaily ? isLandDailyTaskPanel->ShowStart() : isLandGrowthTaskPanel->ShowStart();
}

}  // namespace game
