/*
 * Keeps the day's tasks, offers and chests in step with the server's messages, and counts what the
 * player accepts or claims before it tells the server. A full list empties the task maps and
 * refills them through InitTask, while a change message is merged into them by task id. An
 * accepted task lies in TypeAcceptedTask or, as long as its visitor hasn't shown the request, in
 * npcTask_. UpdateTaskByNpc moves it from the second to the first. Chest states aren't stored as
 * they change, but worked out from TaskPoints on each request.
 */
#include "game/tasks/DailyTasks.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/config/ConfigModule.h"
#include "game/config/records/ActivityConfig.h"
#include "game/items/CloverChestAnimDialog.h"
#include "game/net/WebsocketClient.h"
#include "game/player/CommonItems.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/UpDataTaskButtonInfo.h"

namespace game {

namespace {

constexpr int kAnimalGoods[] = {kMilk, kEgg, kWool, kDuckDown, kPork};

// "An order needs it" becomes what the player has to do for it.
void UpdateTaskInfo(TaskCondition& condition) {
  using enum TaskType;
  // Other types pass through untouched, so a condition that was already translated stays as it is.
  if (TypeOf(condition) != ForPlaneNeed && TypeOf(condition) != ForTrainNeed) return;
  const bool isFed = std::ranges::count(kAnimalGoods, condition.condneedid()) > 0;
  // The plot is tested first: with unitid kPlowland the result is Plant whatever the item is. From
  // any other unit, kEgg gives FeedCount, and an item that isn't in kAnimalGoods gives
  // ProduceCount.
  condition.set_condtype(int(condition.unitid() == kPlowland ? Plant : isFed ? FeedCount : ProduceCount));
}

}  // namespace

// --- The server's word ---

void DailyTasks::GetUserTaskResp(const ws::PushUserDailyTask& message) {
  // The maps are emptied before InitTask, because UpdateAcceptedTask looks in TypeAcceptedTask to
  // tell which tasks it knows. NewTaskId and shownNpcTasks_ survive, so a request that was shown
  // before this message doesn't hold its task back again.
  TypeAcceptedTask.clear();
  TypeAccessibleTask.clear();
  npcTask_.clear();
  InitTask(message.list(), true);

  chestInfoDic_.clear();
  for (const ws::ChestInfo& chest : message.chestlist()) chestInfoDic_[ChestType(chest.chestid())] = chest;
  emptyTipCount_ = message.emptytipcount();
  TaskPoints = message.score();
  OpenHall(message);
  Publish(TaskDialogUpdate());
}

void DailyTasks::GetPushDailyTaskChange(const ws::PushDailyTaskChange& message) {
  InitTask(message.list(), false);
  Publish(TaskDialogUpdate());
}

void DailyTasks::InitTask(const Repeated<ws::TaskCommonInfo>& tasks, bool isInit) {
  for (const ws::TaskCommonInfo& task : tasks) {
    // UpdateAcceptedTask takes condition 0 without a check, so a task with an empty list has to be
    // dropped here.
    if (task.taskcondinfo().empty()) {
      LogWarning("task {} has no condition", task.taskid());
    } else if (TaskMainType(task.taskmaintype()) == TaskMainType::Miss) {
      // GetOffer is asked before the update, so that an offer that is already held doesn't count
      // as new.
      if (!isInit && !GetOffer(task.taskid())) NewTaskId.insert(task.taskid());
      UpdateMissTask(task);
    } else if (TaskMainType(task.taskmaintype()) == TaskMainType::Accepted) {
      UpdateAcceptedTask(task, isInit);
    }
  }
}

// The task is taken by value, since its first condition is rewritten before it is moved into one
// of the two maps.
void DailyTasks::UpdateAcceptedTask(ws::TaskCommonInfo task, bool isInit) {
  UpdateTaskInfo(*task.mutable_taskcondinfo(0));
  const int id = task.taskid();
  const bool isKnown = TypeAcceptedTask.contains(id);
  // A visitor who was served shows nothing any more, so only open tasks wait for them.
  const bool waits = TypeOf(ConditionOf(task)) == TaskType::NpcOrder && !isKnown &&
                     StateOf(task) == TaskState::UnCompleted &&
                     !shownNpcTasks_.contains(ConditionOf(task).condneedid());
  if (!isInit && !isKnown && !waits) NewTaskId.insert(id);
  // An id is in one map at most. A held task that arrives again as completed no longer waits: it
  // leaves npcTask_ here and goes to TypeAcceptedTask.
  npcTask_.erase(id);
  (waits ? npcTask_ : TypeAcceptedTask)[id] = std::move(task);
}

void DailyTasks::GetTaskRecordGet() { WebsocketClient::SendEvent("task.record.get", ws::GetTaskRecordReq()); }

void DailyTasks::GetGetTaskRecordResp(const ws::GetTaskRecordResp& message) {
  TaskRecordInfos.assign(message.taskrecordlist().begin(), message.taskrecordlist().end());
  std::erase_if(TaskRecordInfos,
                [](const auto& record) { return record.taskcommoninfo().taskcondinfo().empty(); });
}

// --- Tasks ---

void DailyTasks::UpdateTaskAction(int taskId, ws::TaskActionType action) {
  std::optional<ws::TaskCommonInfo> task = TakeOffer(taskId);
  if (!task) return;
  if (action == ws::Accept) {
    task->set_refreshtime(DateUtil::NewDate());
    // The task is copied, since the record below needs it too. It goes in directly, not through
    // UpdateAcceptedTask, so it is neither held back for a visitor nor marked as new.
    TypeAcceptedTask[taskId] = *task;
  }

  WebsocketClient::SendEvent("task.action", ws::TaskActionReq({.taskid = taskId, .actiontype = action}));

  // Inserted at the front to keep the newest first. The next GetGetTaskRecordResp replaces the
  // whole list, this entry included.
  ws::TaskRecordInfo& record = *TaskRecordInfos.emplace(TaskRecordInfos.begin());
  record.set_actiontype(action);
  record.set_actiontime(DateUtil::NewDate());
  *record.mutable_taskcommoninfo() = std::move(*task);
}

void DailyTasks::UpdateTaskByNpc(int npcTaskId) {
  // Remembered even if no task is held for it, so that one that comes later is shown at once.
  shownNpcTasks_.insert(npcTaskId);
  const auto isAboutIt = [&](const auto& held) { return ConditionOf(held.second).condneedid() == npcTaskId; };
  if (std::ranges::none_of(npcTask_, isAboutIt)) return;
  // One match releases all held tasks, and std::exchange leaves npcTask_ empty.
  for (auto& [id, task] : std::exchange(npcTask_, {})) TypeAcceptedTask[id] = std::move(task);
  Publish(UpDataTaskButtonInfo());
}

void DailyTasks::GetDailyTaskReward(int taskId, Object& start) {
  const auto found = TypeAcceptedTask.find(taskId);
  if (found == TypeAcceptedTask.end() || StateOf(found->second) != TaskState::Completed) return;
  ws::TaskCommonInfo& task = found->second;
  // Marked before anything is paid or sent; no answer is awaited.
  task.mutable_taskinfo()->set_medaltaskstatus(int(TaskState::Claimed));

  const std::vector<ItemConf> rewards = ToItemConfs(task.taskrewardlist());
  // Points are counted here so that chests can open with this claim: a reward of 20 points turns
  // 40 into 60 before the update is published.
  for (const ItemConf& reward : rewards)
    if (reward.id == kTaskPointsKey) TaskPoints += reward.num;
  GameManager::PlayerData().AddPlayerResources({.itemList = rewards, .startObject = &start});
  ws::GetDailyTaskRwdReq request;
  request.add_taskids(taskId);
  WebsocketClient::SendEvent("task.daily.reward", request);
  Publish(TaskDialogUpdate());
}

int DailyTasks::GetCompletedTaskCount() const {
  return int(std::ranges::count_if(
      TypeAcceptedTask, [](const auto& task) { return StateOf(task.second) == TaskState::Completed; }));
}

bool DailyTasks::GetTaskListIsAllClaimed() const {
  const auto isLeft = [](const auto& task) { return StateOf(task.second) != TaskState::Claimed; };
  // With an emptyTipCount_ of 2, two unclaimed tasks give true and three give false. Tasks held
  // back in npcTask_ aren't counted.
  return std::ranges::count_if(TypeAcceptedTask, isLeft) <= emptyTipCount_;
}

const ws::TaskCommonInfo* DailyTasks::GetTopCompleteTaskIndex() const {
  // The map is sorted by id, so the lowest id wins. The pointer leads into TypeAcceptedTask and
  // dies when GetUserTaskResp clears it.
  for (const auto& [id, task] : TypeAcceptedTask) {
    if (TaskChecks::IsTaskComplete(task)) return &task;
  }
  return nullptr;
}

// --- Chests ---

int DailyTasks::GetTaskPointsByChestType(ChestType type) {
  const auto& rows =
      GameManager::ConfigModule().newConfigTable.activityConfigData->dailyTaskConfig.detailList;
  const ChestConfig* chest =
      rows.empty() ? nullptr : FindRow(rows.front().detail.chestConfig, &ChestConfig::chestId, int(type));
  return chest ? chest->needPoints : 0;
}

ChestStatus DailyTasks::GetChestStatus(ChestType type) const {
  const auto chest = chestInfoDic_.find(type);
  if (chest == chestInfoDic_.end()) return ChestStatus::UnCompleted;
  // Of the server's states only Claimed is used. For the rest the points decide: a chest that
  // needs 60 is UnCompleted at 59 and Completed at 60, without a new message.
  if (ChestStatus(chest->second.cheststatus()) == ChestStatus::Claimed) return ChestStatus::Claimed;
  return TaskPoints >= GetTaskPointsByChestType(type) ? ChestStatus::Completed : ChestStatus::UnCompleted;
}

int DailyTasks::GetCompletedChestCount() const {
  return int(std::ranges::count_if(kChestTypes, [this](ChestType type) { return GetChestIsGet(type); }));
}

std::vector<ItemConf> DailyTasks::GetChestRewardByChestType(ChestType type) const {
  const auto chest = chestInfoDic_.find(type);
  return chest == chestInfoDic_.end() ? std::vector<ItemConf>() : ToItemConfs(chest->second.rewards());
}

std::string DailyTasks::GetChestIcon(ChestType type) { return fmt::format("Chest_{}", int(type)); }

void DailyTasks::GetDailyTaskChestReward(ChestType type) {
  if (!GetChestIsGet(type)) return;
  CloverChestAnimDialogContext chests{.boxIcon = GetChestIcon(type)};
  for (const ChestType waiting : kChestTypes) {
    if (!GetChestIsGet(waiting)) continue;
    // The callback runs after this loop has moved on, so it captures its chest type by value.
    chests.claims.push_back({GetChestRewardByChestType(waiting), [waiting] {
                               WebsocketClient::SendEvent(
                                   "task.daily.box", ws::GetDailyTaskChestRwdReq({.chestid = int(waiting)}));
                             }});
    // Set at once, though the request goes out only with the callback: another tap in the meantime
    // finds nothing to open. GetChestIsGet was true, so the entry exists and the brackets don't
    // create one.
    chestInfoDic_[waiting].set_cheststatus(int(ChestStatus::Claimed));
  }
  Publish(TaskDialogUpdate());
  CloverChestAnimDialog::ShowDialog(chests);
}

}  // namespace game
