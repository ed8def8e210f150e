/*
 * Keeps the player's to-do list on the island: the configured line of tasks, the materials the
 * present goal still lacks, a hint at power, and a separate map of daily tasks filled by server
 * messages. TaskModuleStart waits for the island's state, then BeginLine works out the undone ids
 * and makes the first one the main task. From then on Follow takes the operation events: it
 * strikes out finished subtasks, moves the line on and publishes UpIslandTask. TaskJump and
 * JumpByItemGoodId turn a task or an item into a camera move, an arrow or a message that there is
 * no source. Until hasStarted_ is set, Follow and TakeBack change nothing.
 */
#include "game/minigames/hub/island/IslandTasks.h"

#include "engine/core/EventBus.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/ProgDataModule.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/GameManager.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr float kTaskDistance = 40;

const std::vector<IsLandTaskConfData>& TasksHere() {
  // A reference is returned, so the empty fallback has to outlive the call.
  static const std::vector<IsLandTaskConfData> none;
  const IslandConfData* island = IslandConfig::GetIsland(IslandGame().GetCurrentIslandId());
  return island ? island->tasks : none;
}

bool Has(const std::vector<ItemConf>& items) { return GameManager::PlayerData().CheckItemsIsEnough(items); }

Phrase Wanted(ItemConf item) {
  return LanguageHelper::Format("Collect_", item.num, ItemInfo::GetNameByUnitId(item.id));
}

// Whether what a task asks for at that place is done. Where it is only to be cleared away, another one of its
// kind does as well: they look the same.
bool IsDone(int place) {
  const IslandGoodsData* asked = IslandConfig::TryGetIslandGoodsById(place);
  const bool mayBeAnother = asked && asked->type == IslandGoodsType::Common;
  // If places 12 and 30 both have goodId 7 and 30 is Common, finishing 12 counts for 30 as well.
  // For other types, or a place the configuration doesn't know, the id itself has to match.
  return std::ranges::any_of(IslandGame().islandVModel.model.goods, [&](const IslandGoodInfo& done) {
    if (done.id == place) return true;
    const IslandGoodsData* other = mayBeAnother ? IslandConfig::TryGetIslandGoodsById(done.id) : nullptr;
    return other && other->goodId == asked->goodId;
  });
}

// A task about items lies behind the player when the tasks about places around it do.
std::vector<int> UndoneTasks() {
  std::vector<int> places, items;
  for (const IsLandTaskConfData& task : TasksHere()) {
    if (!task.obtainItem.empty()) {
      if (!Has(task.obtainItem)) items.push_back(task.taskId);
    } else if (task.unlockItem != 0 && !IsDone(task.unlockItem)) {
      places.push_back(task.taskId);
    }
  }
  // With no place left the line is over, even if some task about items still lacks them.
  if (places.empty()) return {};
  // Places {8, 5} and lacking items {3, 6} give first = 5: task 3 is dropped, 6 stays, and the
  // sorted line is {5, 6, 8}.
  const int first = std::ranges::min(places);
  std::ranges::copy_if(items, std::back_inserter(places), [&](int id) { return id > first; });
  std::ranges::sort(places);
  return places;
}

// The player may have been faster than the line of tasks. The items that a task asks for are needed at the
// next place that the line names.
bool IsBehind(int taskId) {
  // The search starts at the task's own row, so a task with a place tests itself, and one without
  // tests the next row that has one. This goes by the order of the rows, not by ids. An unknown id
  // leaves an empty range and gives false.
  const auto& line = TasksHere();
  const auto task = std::ranges::find(line, taskId, &IsLandTaskConfData::taskId);
  const auto place = std::find_if(task, line.end(), [](const auto& each) { return each.unlockItem != 0; });
  return place != line.end() && IsDone(place->unlockItem);
}

// Whether the task is done, now that something was done at that place.
bool IsDoneBy(int id, const TaskData& task) {
  // An id of 0 can't match a place, so such an event tests the items alone. They are tested
  // whatever the id is, because clearing one place may yield what another task wants.
  return (task.itemBuildId != 0 && task.itemBuildId == id) || (!task.rewards.empty() && Has(task.rewards));
}

// Whether the thing is still to be cleared away or repaired, and the player can get there.
bool IsAtHand(const IslandConstruction& thing) {
  return thing.state == 0 && IslandGame().IfUnlocked(thing.id, false);
}

// Whoever repairs something wants more than that.
bool Yields(const IslandGoodsData& goods, int item) {
  return goods.costs.empty() && std::ranges::count(goods.rewards, item, &ItemConf::id) > 0;
}
bool Makes(const IslandGoodsData& goods, int item) {
  return goods.type == IslandGoodsType::ProductBuilding &&
         std::ranges::count(BuildingInfo::GetProductIdList(goods.buildingId), item) > 0;
}

// The nearest to the player's figure. One that is hemmed in comes after all others.
IslandConstruction* NearestSource(int item) {
  const RoleController* figure = IslandController::IsLandRole();
  // Without a figure, distances are measured from the origin.
  const Vec3 from = figure ? figure->object->Position() : Vec3(0);
  std::vector<IslandConstruction*> sources = IslandGame().islandVModel.GetConstructions();
  std::erase_if(sources, [item](const IslandConstruction* thing) {
    const IslandGoodsData& goods = thing->Goods();
    // Things in areas that are still closed are inactive, so the player isn't led below a cloud.
    return thing->state != 0 || !thing->object->Active() || (!Makes(goods, item) && !Yields(goods, item));
  });
  // Pairs compare their first part first, and false sorts before true: a reachable thing 50 away
  // beats a hemmed-in one 3 away. Distance decides within each group.
  const auto nearest = std::ranges::min_element(sources, {}, [from](const IslandConstruction* thing) {
    return std::pair(!IsAtHand(*thing), glm::distance(thing->object->Position(), from));
  });
  return nearest == sources.end() ? nullptr : *nearest;
}

void TellOfNone(int item) {
  const Phrase name = item ? ItemInfo::GetNameByUnitId(item) : Phrase("?");
  EventTipMessage::ShowTipMessage(LanguageHelper::Format("no_productive_collection", name));
}

// The lesson goes on where the figure shall go first.
void PointAtTask() {
  GuideModule& guide = GameManager::GuideModule();
  // Asked anew, because this runs when a camera move ends and the lesson may be over by then.
  if (!guide.IsInGuide()) return;
  guide.PlayNextGuide();
  const std::optional<TaskData>& task = IslandGame().GetMainTask();
  if (Object* target = task ? IslandGame().GetConstruction(task->itemBuildId) : nullptr)
    guide.AddPlay3DFocusAnim(*target);
}

}  // namespace

Phrase TaskData::Progress() const {
  // The power hint does have a reward entry, but that serves TaskJump to find a source and isn't
  // an amount to count up to.
  if (isLandTaskType == IsLandTaskType::Power || rewards.empty()) return taskDesc;
  // The first item alone is counted: with 3 of 5 in hand the text ends in " (3/5)".
  const ItemConf& item = rewards.front();
  return taskDesc + fmt::format(" ({}/{})", GameManager::PlayerData().GetItemNum(item.id), item.num);
}

// --- The line of the island ---

Task<> IslandTasks::TaskModuleStart(std::stop_token stop) {
  while (!IslandGame().islandVModel.getPushIsLandInfo) co_await NextFrame(stop);
  // Set after the wait, since before it the server's goods may be missing and finished places
  // would look undone.
  hasStarted_ = true;
  BeginLine();
}

void IslandTasks::BeginLine() {
  // Everything is derived from the island's goods again, so the same steps serve the start of a
  // visit and the way back in TakeBack. The subtasks are cleared here because CreateTask leaves
  // them alone for a task without a place.
  undone_ = UndoneTasks();
  subTasks_.clear();
  PlayNextTask();
  Publish(UpIslandTask());
}

void IslandTasks::TakeBack() {
  // A task is lost when it has a place, is neither waiting nor the main one, and its place isn't
  // done. With tasks 1, 2 and 3 and 3 as the main task, taking back the place of 2 restarts the
  // line at 2. Tasks without a place don't count, as their items may have been spent.
  const auto isLost = [this](const IsLandTaskConfData& task) {
    const bool isAhead =
        std::ranges::count(undone_, task.taskId) > 0 || (mainTask_ && mainTaskId_ == task.taskId);
    return task.unlockItem != 0 && !isAhead && !IsDone(task.unlockItem);
  };
  if (hasStarted_ && std::ranges::any_of(TasksHere(), isLost)) BeginLine();
}

// The handler captures this object, so the subscriptions must not outlive it.
void IslandTasks::Listen(Subscriptions& subscriptions) {
  subscriptions +=
      Subscribe<PushIsLandOperationEvent>([this](const PushIsLandOperationEvent& event) { Follow(event); });
}

void IslandTasks::PlayNextTask() {
  // Drops what the player did in advance. With {4, 5, 6}, where 4 asks for items and 5 for a place
  // that is done already, both go and 6 comes next.
  std::erase_if(undone_, IsBehind);
  if (undone_.empty()) {
    subTasks_.clear();
    // The old mainTaskId_ stays behind, which is why TakeBack looks at mainTask_ before it
    // compares the id.
    return mainTask_.reset();
  }
  mainTaskId_ = undone_.front();
  // The main task's id leaves the waiting ones, so the next call moves on instead of choosing it
  // again.
  undone_.erase(undone_.begin());
  if (const auto* task = FindRow(TasksHere(), &IsLandTaskConfData::taskId, mainTaskId_)) CreateTask(*task);
}

void IslandTasks::CreateTask(const IsLandTaskConfData& task) {
  mainTask_ = TaskData{.rewards = task.obtainItem,
                       .itemBuildId = task.unlockItem,
                       .taskTitle = LanguageHelper::Text(task.taskTitle),
                       .taskDesc = task.obtainItem.empty() ? LanguageHelper::Text(task.taskDesc)
                                                           : Wanted(task.obtainItem.front())};
  // A task without a place has no costs to list. The subtasks and the power hint stay as they are,
  // and Follow removes the subtasks once they are fulfilled.
  if (task.unlockItem < 1) return;
  subTasks_.clear();
  if (const IslandGoodsData* goods = IslandConfig::TryGetIslandGoodsById(task.unlockItem)) {
    for (const ItemConf& cost : goods->costs) {
      // Each cost is tested by itself. If 5 of one item and 3 of another are needed and the player
      // has 8 and 1, the second alone becomes a subtask.
      if (!Has({cost}))
        subTasks_.push_back({.rewards = {cost},
                             .taskTitle = LanguageHelper::Text("Collect_Items"),
                             .taskDesc = Wanted(cost)});
    }
  }
  CreatePowerTask();
}

void IslandTasks::CreatePowerTask() {
  powerTasks_.clear();
  const auto givesPower = [](const IslandConstruction* thing) {
    const IslandGoodsData* goods = IslandConfig::TryGetIslandGoods(thing->goodId);
    return goods && Yields(*goods, kIsLandPowerKey) && IsAtHand(*thing);
  };
  // The hint needs at least one thing within reach that yields power; one behind an obstacle isn't
  // enough.
  if (std::ranges::none_of(IslandGame().islandVModel.GetConstructions(), givesPower)) return;
  const Phrase text = LanguageHelper::Text("collect_power");
  // With place 0, TaskJump goes by the item, and the amount of 1 passes its test for amounts.
  powerTasks_.push_back({{{kIsLandPowerKey, 1}}, 0, text, text, IsLandTaskType::Power});
}

void IslandTasks::Follow(const PushIsLandOperationEvent& event) {
  if (!hasStarted_) return;
  // Subtasks have no place, so they go as soon as the player has enough of their item.
  std::erase_if(subTasks_, std::bind_front(IsDoneBy, event.itemBuildId));
  // Made anew after each event: clearing a thing may use up the last source of power or open the
  // way to another.
  CreatePowerTask();
  // A tree that still falls is in the island's state already.
  const bool isOver = event.itemBuildId != 0 && IsBehind(mainTaskId_);
  // The line also moves on when the player lacks the items of the main task but has already
  // finished the next place, for which they were meant.
  if (mainTask_ && (IsDoneBy(event.itemBuildId, *mainTask_) || isOver)) PlayNextTask();
  Publish(UpIslandTask{.isAhead = true});
}

// The tasks are copied, so the caller's list stays intact when the line moves on.
std::vector<TaskData> IslandTasks::GetCurTasks() const {
  std::vector<TaskData> tasks;
  if (mainTask_) tasks.push_back(*mainTask_);
  tasks.insert(tasks.end(), subTasks_.begin(), subTasks_.end());
  tasks.insert(tasks.end(), powerTasks_.begin(), powerTasks_.end());
  return tasks;
}

// --- The way there ---

void IslandTasks::TaskJump(const TaskData& task) {
  // The place comes first; the items are looked for when nothing stands there, as for tasks
  // without a place.
  if (Object* target = IslandGame().GetConstruction(task.itemBuildId)) {
    if (IslandGame().ShowInTheWayOf(task.itemBuildId)) return;
    GuideModule& guide = GameManager::GuideModule();
    CameraFocus focus{.distance = kTaskDistance};
    if (guide.IsInGuide()) {
      guide.PlayNextGuide();
      focus.seconds = IslandModule::kGuideJumpTime;
      // In the lesson the camera shows the goal, then GuideJumpNpc waits and brings it back to the
      // figure, and PointAtTask starts the next step there. Each stage is started by the end of
      // the one before.
      focus.onComplete = [this] { Forget(GuideJumpNpc(lesson_.Token())); };
    }
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(target->Position(), focus);
    return AddArrow(*target);
  }
  // The items are tried in their order, and the first that leads somewhere ends the search. If
  // none does, the message names the first item.
  const auto leads = [this](ItemConf item) { return item.num >= 1 && LeadToSource(item.id); };
  if (std::ranges::none_of(task.rewards, leads))
    TellOfNone(task.rewards.empty() ? 0 : task.rewards.front().id);
}

void IslandTasks::JumpByItemGoodId(int itemId) {
  if (!LeadToSource(itemId)) TellOfNone(itemId);
}

bool IslandTasks::LeadToSource(int itemId) {
  IslandConstruction* source = NearestSource(itemId);
  if (!source) return false;
  // Reachable sources sort first, so if this one isn't at hand, none is. What blocks the way is
  // shown instead.
  if (!IsAtHand(*source)) return IslandGame().ShowInTheWayOf(source->id);
  const IslandGoodsData* goods = IslandConfig::TryGetIslandGoods(source->goodId);
  CameraFocus focus;
  if (Makes(*goods, itemId)) {
    // The ids are captured rather than the pointer, since the thing may be gone when the camera
    // arrives.
    focus.onComplete = [itemId, id = source->id] {
      GameManager::TaskModule().LeadTo(itemId);
      IslandGame().OnOpenProductAction.Raise(id);
    };
  } else {
    AddArrow(*source->object);
  }
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(source->object->Position(), focus);
  return true;
}

void IslandTasks::AddArrow(Object& target) { IslandController::AddArrow(target); }

// --- The first lesson ---

Task<> IslandTasks::PlayGuide(std::stop_token stop) {
  GuideModule& guide = GameManager::GuideModule();
  // An open area 1 counts as being past the lesson, even if the guide is still noted as undone.
  if (!guide.IsGuideUnDo(GuideTypeIsland) || IslandGame().islandVModel.IsUnlocked(1)) co_return;
  while (!IslandController::IsReadyForGuide()) co_await NextFrame(stop);
  guide.PlayGuide(GuideTypeIsland, true);
}

Task<> IslandTasks::GuideJumpNpc(std::stop_token stop) {
  co_await Delay(0.5, stop);
  // The figure is fetched after the delay, so that the camera goes to where it stands by then.
  const RoleController* figure = IslandController::IsLandRole();
  if (!figure) co_return;
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(
      figure->object->Position(), {.seconds = IslandModule::kGuideJumpTime, .onComplete = PointAtTask});
}

// --- The tasks of the day ---

void IslandTasks::OnPushGameIslandTask(const ws::PushIslandDailyTask& message) {
  // An empty message keeps the known tasks instead of wiping them.
  if (message.list().empty()) return;
  dailyTasks_.clear();
  OnPushGameIslandTaskChange(message);
}

void IslandTasks::OnPushGameIslandTaskChange(const ws::PushIslandDailyTask& message) {
  if (message.list().empty()) return;
  // Merges by id: with tasks 1, 2 and 3 known, a message with 2 replaces that one and keeps the
  // others. OnPushGameIslandTask clears the map first and so replaces the whole set.
  for (const ws::TaskCommonInfo& task : message.list()) dailyTasks_[task.taskid()] = task;
  OnTaskChange.Raise();
}

void IslandTasks::GetDailyTaskReward(int taskId, Object& from) {
  const auto task = dailyTasks_.find(taskId);
  // A second tap ends here, because the status is changed below without waiting for the server's
  // answer.
  if (task == dailyTasks_.end() || task->second.taskinfo().medaltaskstatus() != ws::Status_CanGet) return;
  ResourcesAddEvent rewards{.startObject = &from};
  ProgDataModule& tracks = GameManager::ProgDataModule();
  for (const ws::ItemInfo& reward : task->second.taskrewardlist()) {
    rewards.itemList.push_back({int(reward.itemid()), int(reward.itemnum())});
    // Points count twice over: as an item of the player, and as progress towards the chests.
    // Listeners hear of the progress once, at the end.
    if (reward.itemid() == kIslandTaskScoreKey) tracks.AddProg(ProgKey::islandtask, int(reward.itemnum()));
  }
  task->second.mutable_taskinfo()->set_medaltaskstatus(ws::Status_AlGet);
  GameManager::PlayerData().AddPlayerResources(rewards);
  ws::GetDailyTaskRwdReq request;
  request.add_taskids(taskId);
  WebsocketClient::SendEvent("task.island.reward", request);
  tracks.OnProgChange.Raise();
}

int IslandTasks::GetCompletedTaskCount() const {
  return int(std::ranges::count_if(dailyTasks_, [](const auto& task) {
    // Tasks whose reward was already taken have another status and don't count.
    return task.second.taskinfo().medaltaskstatus() == ws::Status_CanGet;
  }));
}

int IslandTasks::GetCompletedChestCount() const {
  const ProgDataItem& track = GameManager::ProgDataModule().GetProgDataItem(ProgKey::islandtask);
  return int(std::ranges::count_if(track.status,
                                   [](const auto& stage) { return stage.second == ProgState::Claimable; }));
}

}  // namespace game
