/*
 * Shows the current hints as rows and lets each one lead the player to its goal. Hints() takes
 * them from the task module, puts goals first and merges them into the list kept for this sign-in,
 * so that rows don't jump between two looks. InitDate draws the result, and Awake has to set
 * showGap before that, for it tells the list how to draw a row whose hint has gone.
 */
#include "game/tasks/GrowthTaskPanel.h"

#include "engine/core/Run.h"
#include "engine/ui/KeepPlaces.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/shell/PerSignIn.h"
#include "game/tasks/ReasonsToReturn.h"
#include "game/tasks/TaskDialog.h"
#include "game/tasks/TaskModule.h"

namespace game {

VIEW(GrowthTaskItem, View)
VIEW(GrowthTaskPanel, View)

namespace {

// As the player has last seen them, with a gap where one was done.
struct Listed : PerSignIn {
  std::vector<std::optional<TaskCondition>> hints;
};

// Type and target alone make a hint the same one; its numbers may change without making it a new
// row.
Topic IdOf(const TaskCondition& hint) { return std::array{hint.condtype(), hint.condneedid()}; }

bool HasProgress(const TaskCondition& hint) {
  using enum TaskType;
  const TaskType type = TypeOf(hint);
  return (type == OnlyProduct || type == OnlyPlant || type == SendGiftCount) && hint.condneednum() > 0;
}

}  // namespace

void GrowthTaskItem::InitData(const TaskCondition& hint, bool isUrgent) {
  taskIcon->sprite = TaskTitles::GetTaskIcon(hint);
  taskIcon->object->SetLocalScale(TaskTitles::GetTaskIconScale(hint));
  const Phrase reason = TaskTitles::GetReason(hint);
  questName->Set(TaskTitles::GetTaskTitle(hint) +
                 (HasProgress(hint) ? TaskTitles::GetProgressText(hint) : "") +
                 (reason.empty() ? reason : "\n" + Phrase::Colored("#8A7083", reason)));
  isUrgent_ = isUrgent;
  vfxObject->SetActive(isUrgent);
  phase->SetCurrentState("Open");
  // The hint is copied into the handler, which outlives the list that InitData was called with.
  // The dialog is looked up at the tap.
  goButton->onClick.Set([this, hint] {
    if (auto* dialog = object->GetInParent<TaskDialog>()) dialog->Perform(hint);
  });
}

void GrowthTaskItem::ShowDone() {
  phase->SetCurrentState("Done");
  questName->Set(LanguageHelper::Text("task_done"));
  isUrgent_ = false;
  vfxObject->SetActive(false);
}

void GrowthTaskItem::Update() {
  // Only an urgent row looks for its list, since only its effect has to be fitted to the list's
  // edges as it scrolls.
  const ListView* list = isUrgent_ ? object->GetInParent<ListView>() : nullptr;
  if (list) TaskArrows::IsUIElementWrapped(*object, *list->object, *vfxObject);
}

void GrowthTaskPanel::Awake() {
  rows->showGap = [](Object& cell) { cell.Get<GrowthTaskItem>()->ShowDone(); };
}

std::vector<TaskCondition> GrowthTaskPanel::Hints() {
  std::vector<TaskCondition> hints = GameManager::TaskModule().TaskConditionInfos;
  // Goals move to the front before the merge, and both groups keep their inner order: with goals B
  // and D, A B C D becomes B D A C.
  std::ranges::stable_partition(hints, TaskTitles::IsGoal);
  auto& listed = Run::Get<Listed>().hints;
  KeepPlaces(listed, std::move(hints), [](const auto& a, const auto& b) { return IdOf(a) == IdOf(b); });
  hints.clear();
  for (const auto& hint : listed)
    if (hint) hints.push_back(*hint);
  return hints;
}

void GrowthTaskPanel::InitDate() {
  const std::vector<TaskCondition> hints = Hints();
  taskEmpty->SetActive(hints.empty());
  later->Set(ReasonsToReturn(2));
  // The first hint's target decides, so several rows can shine. The 0 for an empty list is never
  // compared, as there are no rows then.
  const int urgent = hints.empty() ? 0 : hints.front().condneedid();
  rows.Show(hints, IdOf, [urgent](GrowthTaskItem& row, const TaskCondition& hint) {
    row.InitData(hint, hint.condneedid() == urgent);
  });
}

}  // namespace game
