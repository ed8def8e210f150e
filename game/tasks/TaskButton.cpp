#include "game/tasks/TaskButton.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "engine/ui/KeepPlaces.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/player/level/LevelModule.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/TaskDialog.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskSources.h"
#include "game/tasks/UpDataTaskButtonInfo.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UIMask.h"
#include "game/ui/UIModule.h"
#include "game/ui/bubbles/CommonBaseBubble.h"

namespace game {

VIEW(TaskButtonItem, View)
VIEW(TaskButton, View)

namespace {

constexpr float kRead = 1, kGoes = 0.25f;  // seconds: what is done stays, and fades

struct First {
  Ref<TaskButton> button;
};

std::pair<int, int> AimOf(const TaskCondition& hint) { return {hint.condtype(), hint.condneedid()}; }
bool HasSameAim(const TaskCondition& a, const TaskCondition& b) { return AimOf(a) == AimOf(b); }

// To the reader: the next friend's present goes by the same words as the last one, and so does a repair
// whether it is named as land to open or as the next thing to build.
bool IsSame(const TaskCondition& a, const TaskCondition& b) {
  return HasSameAim(a, b) || TaskTitles::GetTaskTitle(a) == TaskTitles::GetTaskTitle(b);
}

// It only waits for a tap to be the player's.
bool IsFinished(const TaskCondition& hint) {
  return TypeOf(hint) == TaskType::NewBuildComplete || TypeOf(hint) == TaskType::ReceiveTrading ||
         (TypeOf(hint) == TaskType::AreaUnlock && TaskSources::IsRepaired(hint.condneedid()));
}

// What the player saves for, or a building that is new to them.
bool IsWish(const TaskCondition& hint) {
  return TaskTitles::IsGoal(hint) || (TypeOf(hint) == TaskType::NewBuild &&
                                      Run::Get<BuildDataManager>().GetUnits(hint.condneedid()).empty());
}

// Leaves those that get a row. What the player has read keeps its own, but what is finished comes before all
// that costs something. The last of the free rows are for wishes, and one row is for what can be done now.
void ChooseForRows(std::vector<TaskCondition>& hints, size_t rows,
                   const std::function<bool(const TaskCondition&)>& isShown) {
  enum { Read, Finished, ReadCost, New };
  const auto claim = [&](const TaskCondition& hint) {
    if (IsFinished(hint)) return Finished;
    if (!isShown(hint)) return New;
    const TaskType type = TypeOf(hint);
    return IsWish(hint) || type == TaskType::NewBuild || type == TaskType::AreaUnlock ? ReadCost : Read;
  };
  const bool isSaving = std::ranges::any_of(hints, TaskTitles::IsSavedFor);
  std::vector<TaskCondition> ranked[New + 1];  // each is looked at once: to compare texts takes long
  for (TaskCondition& hint : hints) ranked[claim(hint)].push_back(std::move(hint));
  // Who saves for something decides whether more of the same is worth its coins. The clipboard has proposals.
  if (isSaving)
    std::erase_if(ranked[New],
                  [](const auto& hint) { return TypeOf(hint) == TaskType::NewBuild && !IsWish(hint); });
  hints.clear();
  size_t wishes = 0, free = 0;
  for (auto& some : ranked) {
    free = hints.size();
    std::ranges::copy_if(some, std::back_inserter(hints),
                         [&](const auto& hint) { return !IsWish(hint) || ++wishes < rows; });
  }
  const size_t others = rows - size_t(std::ranges::count_if(hints, IsWish));
  std::ranges::stable_partition(hints.begin() + ptrdiff_t(std::max(free, std::min(others, hints.size()))),
                                hints.end(), IsWish);
  hints.resize(std::min(hints.size(), rows));
}

// Tasks and chests that wait to be claimed.
Waiting Claimable() {
  const TaskModule& tasks = GameManager::TaskModule();
  if (!TaskDialog::HasDailyTasks()) return {};
  return {.toCollect = tasks.GetCompletedTaskCount() + tasks.GetCompletedChestCount()};
}

Phrase Cut(const Phrase& text) {
  return Phrase::Of(
      [text] { return TaskTitles::TruncateStringByLength(text, TaskButtonItem::kTaskMaxLength); });
}

}  // namespace

void TaskButtonItem::Show(const HintLine& hint) {
  const Phrase cut = Cut(hint.text);
  const bool isGone = !std::exchange(isShown_, true);
  const bool isNew = isGone || (hint.about != pill->GetBox().about && cut != taskText->text);
  canvasGroup->object->SetActive(true);
  pill->SetAbout(hint.about);
  pill->onClick.Set(hint.onTap);
  taskText->Set(cut);
  picture->sprite = hint.picture;
  picture->object->SetActive(!hint.picture.empty());
  if (isNew) FadeIn();
}

void TaskButtonItem::Tick(const Phrase& what) {
  doneText->Set(Cut(what));
  pill->object->SetActive(false);  // nobody can mean what comes after it
  Tween::KillAll(done);
  done->alpha = 1;
  done->object->SetActive(true);
  Tween::PunchScale(done->object, Vec3(0.12f), 0.4f, 2);
  Tween::To<&Group::alpha>(done.Get(), 0, kGoes, {.delay = kRead, .onComplete = [this] {
                                                    done->object->SetActive(false);
                                                    pill->object->SetActive(true);
                                                  }});
}

void TaskButtonItem::FadeIn() {
  constexpr float kSeconds = 0.3f;
  const float wait = done->object->ActiveSelf() ? kRead + kGoes : 0;
  Box* sliding = Box::Of(canvasGroup->object);
  Tween::KillAll(canvasGroup);
  Tween::KillAll(sliding);
  canvasGroup->alpha = 0;
  sliding->SetPosition({-30, 0});
  Tween::To<&Group::alpha>(canvasGroup, 1, kSeconds, {.delay = wait});
  Tween::To<&Box::Position, &Box::SetPosition>(sliding, {0, 0}, kSeconds, {.delay = wait});
}

void TaskButtonItem::FadeOut() {
  if (!std::exchange(isShown_, false)) return;
  pill->onClick.Set([] {});  // while it can be seen, nobody means what lies behind it
  if (taskText->text.Str().empty()) return canvasGroup->object->SetActive(false);  // it had none yet
  Tween::KillAll(canvasGroup);
  Tween::To<&Group::alpha>(canvasGroup, 0, kGoes,
                           {.onComplete = [this] { canvasGroup->object->SetActive(false); }});
}

void ShowHints(const std::array<Part<TaskButtonItem>, kHintRows>& rows, const HintsByRow<HintLine>& lines,
               const std::function<void()>& showTasks) {
  const bool isEmpty = std::ranges::none_of(lines, &std::optional<HintLine>::has_value);
  for (size_t row = 0; row < kHintRows; ++row) {
    if (lines[row])
      rows[row]->Show(*lines[row]);
    else if (isEmpty && row == 0)
      rows[row]->Show({{}, LanguageHelper::Text("task_empty"), showTasks});
    else
      rows[row]->FadeOut();
  }
}

TaskButton* TaskButton::Instance() { return Run::Get<First>().button; }

void TaskButton::Start() {
  if (!Instance()) Run::Get<First>().button = this;
  button->button->sprite = "tasks";
  button->label->Set(LanguageHelper::Text("task_title"));
  button->button->onClick.Add(ShowQuest);
  subscriptions_ += GameManager::UIModule().ShowDialogAction.Subscribe([this] { FlashButton(false); });
  Listen<UpDataTaskButtonInfo>([this] { RefreshNewTask(); });
  button->redPoint->Follow(Claimable);
  RefreshNewTask();
}

void TaskButton::ShowQuest() {
  TaskDialog::ShowDialog(Claimable().toCollect > 0 ? TaskUiType::DailyTask : TaskUiType::GrowthTask);
}

void TaskButton::Update() {
  const bool mayChange = MayChange();
  if (!std::exchange(mayChange_, mayChange) && mayChange) RefreshNewTask();
  const bool areCut = AreHintsCut();
  if (std::exchange(areHintsCut_, areCut) != areCut) UIMask::Fade(*hints->object, areCut ? 0 : 1);
  hints->takesTouches = hints->alpha > 0;  // as long as one can be seen, nobody means what lies behind it
}

// A new level brings so much to do that nothing said right before it stays true.
bool TaskButton::MayChange() { return PlayerUI::IsInSight() && !GameManager::LevelModule().IsAboutToTell(); }

bool TaskButton::AreHintsCut() const {
  if (GameManager::LevelModule().IsAboutToTell()) return true;
  return std::ranges::any_of(Run::Get<OpenThings>().All<CommonBaseBubble>(), [this](const auto& bubble) {
    const Rect place = Box::Of(bubble->object)->OnScreen();
    return std::ranges::any_of(rows, [&](const Part<TaskButtonItem>& row) {
      return row->pill->object->Active() && row->pill->GetBox().OnScreen().Overlaps(place);
    });
  });
}

void TaskButton::RefreshNewTask() {
  const bool isLoading = Run::Get<Situation>().isLoading;
  if (isLoading) shown_ = {}, passedOver_ = {};  // nobody has read those yet
  // Whoever closes a window taps what was there before, unless they see it change.
  if (!isLoading && !MayChange()) return;
  const size_t room = HomeEntry::Room();
  shown_.resize(room);
  std::vector<TaskCondition> hints = GameManager::TaskModule().TaskConditionInfos;
  CountPassedOver(hints);
  const auto isPassedOver = [this](const TaskCondition& hint) {
    return ValueOr(passedOver_, AimOf(hint)) >= kPatience;
  };
  std::ranges::stable_partition(hints, std::not_fn(isPassedOver));
  std::vector<Phrase> titles;
  for (const auto& row : shown_)
    if (row) titles.push_back(TaskTitles::GetTaskTitle(*row));
  const auto isShown = [&](const TaskCondition& hint) {
    if (isPassedOver(hint)) return false;
    return std::ranges::any_of(shown_, [&](const auto& row) { return row && HasSameAim(*row, hint); }) ||
           std::ranges::find(titles, TaskTitles::GetTaskTitle(hint)) != titles.end();
  };
  ChooseForRows(hints, room, isShown);
  KeepPlaces(shown_, std::move(hints), IsSame);
  isEmpty_ = std::ranges::none_of(shown_, &std::optional<TaskCondition>::has_value);
  HintsByRow<HintLine> lines(kHintRows);
  for (size_t row = 0; row < kHintRows; ++row) rows[row]->object->SetActive(row < room);
  for (size_t row = 0; row < room; ++row)
    if (const auto& hint = shown_[row])
      lines[row] = {{hint->condtype(), hint->condneedid(), TaskTitles::LacksCoins(*hint)},
                    TaskTitles::GetTaskTitle(*hint),
                    [hint = *hint] { GameManager::TaskModule().PerformTask(hint); },
                    TaskTitles::IsGoal(*hint) ? TaskTitles::GetTaskIcon(*hint) : ""};
  ShowHints(rows, lines, ShowQuest);
}

// What takes days isn't passed over meanwhile, nor are animals that were fed and are hungry again.
void TaskButton::CountPassedOver(const std::vector<TaskCondition>& hints) {
  int done = 0;
  std::vector<TaskCondition> open;
  for (const auto& row : shown_) {
    if (!row) continue;
    const bool isOpen = std::ranges::any_of(hints, [&](const auto& hint) { return IsSame(*row, hint); });
    isOpen ? open.push_back(*row) : void(++done);
  }
  for (const TaskCondition& hint : open)
    if (!IsWish(hint) && TypeOf(hint) != TaskType::FeedCount) passedOver_[AimOf(hint)] += done;
  std::erase_if(passedOver_, [&](const auto& entry) {
    return std::ranges::find(hints, entry.first, AimOf) == hints.end();
  });
}

std::optional<TaskCondition> TaskButton::NearestGoal() const {
  std::optional<TaskCondition> nearest;
  for (const auto& hint : shown_)
    if (hint && TaskTitles::IsGoal(*hint) &&
        (!nearest || TaskTitles::PercentSaved(*hint) > TaskTitles::PercentSaved(*nearest)))
      nearest = hint;
  return nearest;
}

}  // namespace game
