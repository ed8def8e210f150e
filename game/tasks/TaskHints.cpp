#include "game/tasks/TaskHints.h"

#include <ranges>

#include "engine/core/EventBus.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/SettingsStore.h"
#include "game/npc/NpcModule.h"
#include "game/orders/OrderPromises.h"
#include "game/player/NewPlayerData.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/HintMakers.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/TaskTitles.h"
#include "game/tasks/UpDataTaskButtonInfo.h"
#include "game/ui/UIModule.h"

namespace game {

namespace {

constexpr int kLastLevelWithoutWorkshopHints = 3;

// The type among which it is listed.
TaskType UrgencyOf(const TaskCondition& hint, const NeededItems& needed) {
  using enum TaskType;
  if (TaskTitles::IsBegun(hint)) return HelpFriend;
  // The fairy has a gift, and may stand far from what the player looks at.
  if (TypeOf(hint) == NpcConversationTask && hint.condneedid() == NpcModule::kAngelChatId)
    return NewBuildComplete;
  if (TypeOf(hint) == OnlyProduct && ProductAnimator::IsAnimal(hint.unitid())) return FeedCount;
  // What others wait for needs only to be taken in, and so does what feeds the animals.
  if (TypeOf(hint) == NewProductComplete && NeededItems::IsFeed(hint.condneedid())) return FeedCount;
  if (TypeOf(hint) == NewProductComplete && needed.IsLacking(hint.condneedid())) return HelpFriend;
  if (needed.HeldUpFor(hint)) return NewBuildComplete;
  if (TaskTitles::IsRoomSavedFor(hint)) return NewBuild;
  // Who has come far is led to their large goals before the next wheat.
  const bool leads =
      TaskTitles::IsSavedFor(hint) && GameManager::PlayerData().Level() >= HintMakers::kDreamsLeadFrom;
  return leads ? NewProduct : TypeOf(hint);
}

int RankOf(const TaskCondition& hint, const NeededItems& needed) {
  using enum TaskType;
  // Kinds of hints that aren't listed here come first. Animals are fed in a moment and then work by
  // themselves, while some order can nearly always be sent and some crop harvested. Who has time to fish has
  // given all workshops something to do.
  // clang-format off
  static constexpr TaskType kGrowthTaskOrder[] = {
      HelpFriend, MapExpandTip, AreaUnlock, NewBuildComplete, FeedCount, NewOrderComplete, ForPlaneFinish,
      ForTrainFinish, NewProductComplete, NewProduct, OnlyPlant, OnlyProduct, FishCatch, NewBuild,
      CargoStoreLvUpTip, StoreLvUpTip,
      ProductTradingAdd, CropTradingAdd, ProductNpcOrderTask, CropNpcOrderTask, ProductFullStashTask, CropFullStashTask,
      NewSendGift, SendGiftCount, ReturnGift, JoinGuild, NewPlace, ReceiveTrading,
      FreightStationSendNote, PortSendNote, Advertise, RecallNpc, AchievementTask, NpcUnlock, MushroomRewardTask,
      NpcConversationTask, TemporaryStashSell};
  // clang-format on
  const auto found = std::ranges::find(kGrowthTaskOrder, UrgencyOf(hint, needed));
  return found == std::end(kGrowthTaskOrder) ? -1 : int(found - kGrowthTaskOrder);
}

TaskType KindOf(TaskType type) {
  using enum TaskType;
  if (type == ForPlaneFinish || type == ForTrainFinish) return NewOrderComplete;
  if (type == MapExpandTip) return AreaUnlock;
  if (type == SendGiftCount || type == ReturnGift) return NewSendGift;
  return type == OnlyProduct || type == OnlyPlant || type == FeedCount ? NewProduct : type;
}

bool IsIslandBuilt() { return Run::Get<Situation>().isInitBuild; }

std::string KeyOf(TaskType kind) { return std::to_string(int(kind)); }

}  // namespace

// --- Requests ---

void TaskHints::GetPushNewTaskInfo(const ws::PushNewTaskInfo& message) {
  const bool isFirst = !pushNewTaskInfo_;
  pushNewTaskInfo_ = message;
  using enum TaskType;
  isFirst ? InitCreateTask() : AsyncCreateTaskByType({NewProductComplete, NewProduct, NewOrderComplete});
}

void TaskHints::InitCreateTask() {
  if (!pushNewTaskInfo_) return;
  Kinds kinds;
  for (const int kind : pushNewTaskInfo_->needtasktype()) kinds.push_back(TaskType(kind));
  AsyncCreateTaskByType(kinds);
}

void TaskHints::AsyncCreateTaskByType(const Kinds& kinds) {
  // A sweep over the fields asks the same for each plot.
  if (IsIslandBuilt() && std::ranges::count(taskTypesQueue_, kinds) == 0) taskTypesQueue_.push_back(kinds);
}

bool TaskHints::PlayAction() {
  // Whoever reads the list would see a hint whose time is over as one that was done.
  const bool isRead = GameManager::UIModule().IsDialogOpen("TaskDialog");
  std::erase_if(again_, [&](const auto& timed) {
    if (isRead || timed.second > DateUtil::NewDate()) return false;
    HintBudget::UpdateTaskDayData(timed.first);
    AsyncCreateTaskByType({timed.first});
    return true;
  });
  if (taskTypesQueue_.empty()) return false;
  const Kinds kinds = std::move(taskTypesQueue_.front());
  taskTypesQueue_.pop_front();
  CreateTaskByTypes(kinds);
  if (!taskTypesQueue_.empty()) return false;
  Publish(UpDataTaskButtonInfo());
  return pushNewTaskInfo_.has_value();
}

// --- The list ---

bool TaskHints::TaskTypeIsContains(TaskType type, const Kinds& kinds) {
  return std::ranges::any_of(kinds, [type](TaskType kind) { return kind == type || kind == KindOf(type); });
}

void TaskHints::CreateTaskByTypes(const Kinds& kinds) {
  using enum TaskType;
  if (!IsIslandBuilt() || !pushNewTaskInfo_) return;
  const std::vector<TaskCondition> named = TaskConditionInfos;
  std::erase_if(TaskConditionInfos,
                [&](const TaskCondition& hint) { return TaskTypeIsContains(TypeOf(hint), kinds); });
  HintMakers makers(*this, named);
  for (const TaskType kind : kinds) {
    if (removed_.contains(kind)) continue;
    Guard([&] { makers.CreateTaskByType(kind); },
          [&](const Failure& failure) { LogError("任务{}异常：{}", int(kind), failure); });
  }

  const NeededItems needed = NeededItems::OfAll();
  const bool isBeginner = GameManager::PlayerData().Level() <= kLastLevelWithoutWorkshopHints;
  // A player who can deliver something should do that before making more, but for what several workshops wait
  // for.
  const bool delivers = std::ranges::any_of(
      TaskConditionInfos, [](const TaskCondition& hint) { return KindOf(TypeOf(hint)) == NewOrderComplete; });
  std::erase_if(TaskConditionInfos, [&](const TaskCondition& hint) {
    return TypeOf(hint) == OnlyProduct &&
           (isBeginner ||
            (delivers && !makers.IsNamed(OnlyProduct, hint.condneedid()) && !TaskTitles::IsBegun(hint) &&
             !needed.HeldUpFor(hint) && OrderPromises::NameFor(hint.condneedid()).empty()));
  });
  // Whoever reads that the cows are hungry needn't be led to make milk, nor to their feed a second time.
  std::set<int> forAnimals;
  for (const TaskCondition& hint : TaskConditionInfos)
    if (TypeOf(hint) == FeedCount) forAnimals.insert(hint.condneedid());
  std::erase_if(TaskConditionInfos, [&](const TaskCondition& hint) {
    return (TypeOf(hint) == OnlyProduct || TypeOf(hint) == OnlyPlant) &&
           forAnimals.contains(hint.condneedid());
  });
  std::multimap<int, TaskCondition> ranked;  // equal ones stay in their order
  for (TaskCondition& hint : TaskConditionInfos) ranked.emplace(RankOf(hint, needed), std::move(hint));
  std::ranges::move(ranked | std::views::values, TaskConditionInfos.begin());
}

void TaskHints::AddNewTask(PushNewTask hint) {
  if (pushNewTaskInfo_ && std::ranges::count(pushNewTaskInfo_->needtasktype(), int(hint.taskType)) > 0)
    TaskConditionInfos.push_back(std::move(hint.taskConditionInfo));
}

void TaskHints::RemoveTask(TaskType kind) {
  removed_.insert(kind);
  std::erase_if(TaskConditionInfos,
                [&](const auto& hint) { return TaskTypeIsContains(TypeOf(hint), {kind}); });
  Publish(UpDataTaskButtonInfo());
}

// --- Budgets ---

void HintBudget::InitTaskDayData() {
  using enum TaskType;
  constexpr std::string_view kDayKey = "TaskDayTime";
  auto& settings = Run::Get<SettingsStore>();
  for (const TaskType kind : {ProductTradingAdd, CropTradingAdd, ProductNpcOrderTask, CropNpcOrderTask})
    settings.SetInt(KeyOf(kind), 3);

  const int day = DateUtil::NewDate() / DateUtil::OneDateTime;
  if (settings.GetInt(kDayKey) == day) return;
  settings.SetInt(kDayKey, day);
  for (const TaskType kind : {JoinGuild, FourLevelRain, ThreeLevelSendGift}) settings.SetInt(KeyOf(kind), 1);
}

bool HintBudget::GetIsCreatByTaskType(TaskType kind) {
  return Run::Get<SettingsStore>().GetInt(KeyOf(kind)) > 0;
}

void HintBudget::UpdateTaskDayData(TaskType kind) {
  auto& settings = Run::Get<SettingsStore>();
  settings.SetInt(KeyOf(kind), settings.GetInt(KeyOf(kind)) - 1);
}

}  // namespace game
