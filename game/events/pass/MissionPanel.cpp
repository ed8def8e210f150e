/*
 * Fills the mission page of the season pass and claims finished tasks without a tap. Opening the
 * panel subscribes to changes of the pass, and each change runs one refresh that sizes the three
 * blocks and hands the tasks to their tiles. A tile keeps a copy of its task while that is
 * unclaimed, and from it opens the bubble that leads to the task. Beside this, the frame update
 * claims at most one waiting task per interval, daily ones first.
 */
#include "game/events/pass/MissionPanel.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Phrase.h"
#include "engine/core/Run.h"
#include "game/base/kits/StringKit.h"
#include "game/events/GoldenPassModule.h"
#include "game/net/Underway.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/TaskTitles.h"
#include "game/ui/UIModule.h"
#include "game/ui/general/ScrollIntoView.h"

namespace game {

VIEW(TaskBubble, View)
VIEW(TaskItem, View)
VIEW(MissionPanel, View)

namespace {

// The claimed ones stand last.
void ShowTasks(const List<TaskItem>& list, const GoldenPassModule::Tasks& tasks) {
  // Only ids are sorted. False sorts before true and the sort is stable, so both groups keep the
  // order of `tasks`: with 1 claimed, the ids 1, 2, 3 become 2, 3, 1.
  std::vector<int> sorted;
  for (const auto& [id, task] : tasks) sorted.push_back(id);
  std::ranges::stable_sort(sorted, {}, [&](int id) { return GoldenPassModule::IsClaimed(tasks.at(id)); });
  // The function captures nothing and looks the task up by its id, so it holds no reference into
  // `tasks`. An id that the pass no longer knows leaves the tile as it was.
  list.Show(std::move(sorted), [](TaskItem& tile, int id) {
    if (const ws::TaskCommonInfo* task = GoldenPass().FindTask(id)) tile.InitData(*task);
  });
}

// False when none of them waits.
bool ClaimFirst(const List<TaskItem>& list, const GoldenPassModule::Tasks& tasks) {
  const auto waiting =
      std::ranges::find_if(tasks, [](const auto& task) { return GoldenPassModule::CanClaim(task.second); });
  if (waiting == tasks.end()) return false;
  // The place is asked of the list, because sorting may have moved the task away from its position
  // in `tasks`.
  const int place = list->Find(waiting->first);
  list->ScrollTo(place);
  // Asked for after the scroll, and it may still be null. The task is then claimed all the same,
  // with no celebration and no object to start from.
  TaskItem* tile = list[place];
  if (tile) tile->Celebrate();
  GoldenPass().ClaimTask(waiting->first, tile ? tile->object : nullptr);
  return true;
}

}  // namespace

// Needs at least one condition and one reward, as it reads the first of both. TaskItem::InitData
// checks this before it keeps a task for the bubble.
void TaskBubble::SetBubbleData(const ws::TaskCommonInfo& task) {
  const ws::TaskConditionInfo& condition = task.taskcondinfo(0);
  taskText->Set(TaskTitles::GetTaskTitle(condition));
  pointsText->Set(fmt::format("+{}", task.taskrewardlist(0).itemnum()));
  // The condition is captured by value, since `task` is only a reference and the tap comes later.
  taskSkipButton->onClick.Add([this, condition] {
    const ws::TaskConditionInfo target = condition;  // outlives the bubble
    CloseBubble();
    GameManager::UIModule().CloseDialog("GoldenPassDialog");
    GameManager::TaskModule().PerformTask(target);
  });
}

void TaskItem::Awake() {
  taskButton->onClick.Add([this] {
    if (open_)
      ScrollIntoView(*object, 0.2f, [self = Ref(this)] {
        // The tile may be gone when the scroll ends, hence the Ref instead of a bare `this`.
        if (self) self->ShowBubble();
      });
  });
}

void TaskItem::ShowBubble() {
  // Asked a second time, because a refresh during the scroll may have marked the task as claimed
  // and emptied open_.
  if (!open_) return;
  CommonBaseBubble::Open<TaskBubble>(*object, *open_);
}

void TaskItem::InitData(const ws::TaskCommonInfo& task) {
  // Everything below reads the first condition and the first reward. Without them the tile stays
  // as it was.
  if (task.taskcondinfo().empty() || task.taskrewardlist().empty()) return;
  const ws::TaskConditionInfo& condition = task.taskcondinfo(0);
  const bool isClaimed = GoldenPassModule::IsClaimed(task);
  // A task that is done but not yet claimed still counts as open here, so its tile can be tapped.
  open_ = isClaimed ? std::nullopt : std::optional(task);
  look->SetCurrentState(isClaimed ? "Claimed" : GoldenPassModule::CanClaim(task) ? "Done" : "Open");
  // An id of 0 means that no particular item is asked for. The icon then comes from the condition
  // itself.
  iconImage->sprite = condition.condneedid() != 0 ? ItemArt::GetItemSprite(condition.condneedid())
                                                  : TaskTitles::GetTaskIcon(condition);
  plantArrow->SetActive(TypeOf(condition) == TaskType::Produce &&
                        ItemInfo::GetItemTypeById(condition.condneedid()) == ItemUseingType::AgriculturalPdt);
  taskText->Set(TaskTitles::GetTaskTitle(condition));
  pointsText->Set(std::to_string(task.taskrewardlist(0).itemnum()));
  constexpr float kBegun = 0.1f;  // so that the first step shows
  // A needed number of 0 is raised to 1 against division by zero. For 3 of 10 the share is 0.3 and
  // the slider stands at 0.4 of 1.1; 10 of 10 gives exactly 1.1, and no progress gives 0 without
  // the head start.
  const float share = float(condition.condprogress()) / float(std::max(condition.condneednum(), 1));
  countSlider->max = 1 + kBegun;
  countSlider->value = share > 0 ? share + kBegun : 0;
  countSlider->text = StringKit::OutOf(condition.condprogress(), condition.condneednum());
}

void TaskItem::InitData(const ws::BpChallengeTaskConfig& unreleased) {
  // With open_ empty, a tap on a locked tile does nothing.
  open_.reset();
  plantArrow->SetActive(false);
  look->SetCurrentState("Locked");
  iconImage->sprite = "lock";
  pointsText->Set(std::to_string(unreleased.rewardpoints()));
}

void TaskItem::Celebrate() {
  checkEffect->Burst();
  Tween::PunchScale(iconImage->object, Vec3(0.4f), 0.35f);
}

void MissionPanel::OpenPanel() {
  TabPanelBase::OpenPanel();
  // The first claim may come with the next update, without a pause.
  nextClaim_ = Run::Get<Clock>().Time();
  subscriptions_ += GoldenPass().onChanged.Subscribe([this] { RefreshData(); });
  // The subscription tells only of later changes, so the first filling is done by hand.
  RefreshData();
}

void MissionPanel::RefreshData() {
  const std::vector<ws::BpChallengeTaskConfig> next = GoldenPass().GetUnChallengeTaskInfos();
  look->SetCurrentState(next.empty() ? "Complete" : "Coming");
  // Sets the cell sizes before the lists are filled below.
  ShareRoom(next.size());
  ShowTasks(dailyTasks, GoldenPass().dailyTaskInfos);
  ShowTasks(challengeTasks, GoldenPass().challengeTaskInfos);
  dayTimeText->UntilMidnight();
  // Below here next.front() is read, which an empty vector doesn't have.
  if (next.empty()) return;
  comingTasks.Show(next, &ws::BpChallengeTaskConfig::index,
                   [](TaskItem& tile, const ws::BpChallengeTaskConfig& task) { tile.InitData(task); });
  challengeTimeText->Until(GoldenPass().ReleaseTime(next.front()));
}

void MissionPanel::ShareRoom(size_t comingCount) {
  constexpr float kNarrowest = 220, kHeight = 252, kGap = 12, kBetweenBlocks = 32;
  // Tiles stand in two rows, so 5 tasks take 3 columns.
  const auto columns = [](size_t tasks) { return float((tasks + 1) / 2); };
  const float daily = columns(GoldenPass().dailyTaskInfos.size()), next = columns(comingCount),
              all = daily + columns(GoldenPass().challengeTaskInfos.size()) + next;
  const float blocks = comingCount > 0 ? 3 : 2;
  const Vec2 room = Box::Of(object)->Size();
  // A block of n columns is n * step - kGap wide. Solving for the step that fills the room: with
  // 3, 3 and 2 columns in a width of 2028 it is (2028 + 36 - 64) / 8 = 250, so tiles are 238 wide.
  // The step never falls below 232; from there on the challenges get less room than their tiles
  // need.
  const float step = std::max((room.x + blocks * kGap - (blocks - 1) * kBetweenBlocks) / std::max(all, 1.f),
                              kNarrowest + kGap);
  for (ListView* list : {dailyTasks.Get(), challengeTasks.Get(), comingTasks.Get()})
    list->cell = {step - kGap, kHeight};

  // Challenges that don't fit between the others scroll.
  const float first = daily * step - kGap + kBetweenBlocks, last = next * step - kGap;
  // The challenges take what the outer blocks leave. In the example above they reach from 770 to
  // 1508, which is just the 738 of their three columns.
  const float end = comingCount > 0 ? room.x - last - kBetweenBlocks : room.x;
  Box::Of(today)->SetSize({daily * step - kGap, room.y});
  Box::Of(challenges)->Hang({0, 1}, {first, 0}, {end - first, room.y});
  Box::Of(coming)->SetSize({last, room.y});
}

void MissionPanel::Update() {
  const double now = Run::Get<Clock>().Time();
  // After midnight the tasks are still yesterday's until the server has answered.
  if (now < nextClaim_ || Underway::Has("bp.daily.refresh")) return;
  // Set before the search, so that the tasks are looked through once per interval even when none
  // of them waits.
  nextClaim_ = now + kSecondsPerTask;
  if (!ClaimFirst(dailyTasks, GoldenPass().dailyTaskInfos))
    ClaimFirst(challengeTasks, GoldenPass().challengeTaskInfos);
}

}  // namespace game
