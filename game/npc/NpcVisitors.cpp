/*
 * Keeps the visitors' orders in visitors_ and brings the figures on the island into line with
 * them. A message from the server goes through Keep, which checks and stores the order, and then
 * InitLockNpcTask, which places whoever has an order but no figure waiting or walking to a spot.
 * Finishing or refusing sends the request, drops the entry and lets the figure walk off. A figure
 * that is leaving therefore has no order here any more.
 */
#include "game/npc/NpcVisitors.h"

#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/net/WebsocketClient.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/npc/talk/NpcMsgController.h"
#include "game/rules/IslandPlaces.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// Where visitors wait.
std::vector<IVec3> PosList() {
  // The spots come from the client configuration as JSON. If the text is missing or yields no
  // spots, the two built-in ones are used, so the result is never empty and GetDestination may
  // take front().
  std::vector<IVec3> spots;
  const std::string& text = Run::Get<GameManager>().ClientExCfg("npcTaskPos");
  if (const std::string error = text.empty() ? "" : FromJson(text, spots, "npcTaskPos"); !error.empty())
    LogError("{}", error);
  return spots.empty() ? std::vector<IVec3>{{42, 0, 62}, {42, 0, 77}} : spots;
}

template <class Request>
void Send(std::string_view event, int taskId) {
  Request request;
  request.set_taskid(taskId);
  WebsocketClient::SendEvent(event, request);
}

}  // namespace

// The pointer leads into visitors_: it dies with the entry, and Keep may overwrite what it points
// to.
const ws::TaskCommonInfo* NpcVisitors::GetTaskForNpcTask(std::string_view npcId) const {
  const auto found = visitors_.find(npcId);
  return found == visitors_.end() ? nullptr : &found->second.task;
}

std::string NpcVisitors::GetNpcDialogTitle(int taskId) const {
  const auto found = visitors_.find(GetNpcByTaskId(taskId));
  return found == visitors_.end() ? "" : found->second.titleKey;
}

Object* NpcVisitors::GetNpcTaskBubble(std::string_view npcId) const {
  const NpcActionController* npc = GameManager::NPCModule().GetEntityMovement(npcId);
  return npc && visitors_.contains(npcId) ? npc->Msg().NpcTaskBubble() : nullptr;
}

std::vector<ws::TaskCommonInfo> NpcVisitors::GetNpcTasks() const {
  std::vector<ws::TaskCommonInfo> tasks;
  for (const auto& [npcId, visitor] : visitors_) tasks.push_back(visitor.task);
  return tasks;
}

// --- Coming ---

void NpcVisitors::Keep(const ws::TaskCommonInfo& task, Arrival arrival) {
  // Adding kBaseTaskId has to give an id of at most 9999, the end of the range in
  // CheckNpcIsTaskPlan: task 8999 becomes "9999" and is kept, 9000 is refused.
  if (task.taskcondinfo().empty() || task.taskrewardlist().empty() || task.taskid() < 0 ||
      task.taskid() > 9999 - kBaseTaskId)
    return LogWarning("visitor {} has no order that could be filled", task.taskid());
  const auto [entry, isNew] = visitors_.try_emplace(GetNpcByTaskId(task.taskid()));
  entry->second.task = task;
  // For somebody known only the order is replaced; their words, spot and way of arriving stay.
  if (isNew) entry->second.titleKey = NewTitle(), entry->second.arrival = arrival;
}

std::string NpcVisitors::NewTitle() const {
  std::vector<std::string> titles;
  for (int i = 1; i <= 4; ++i) titles.push_back(fmt::format("npc_order_a{}", i));
  std::ranges::shuffle(titles, Run::Get<Random>());
  const auto isFree = [this](const std::string& title) {
    return std::ranges::none_of(visitors_, [&](const auto& other) { return other.second.titleKey == title; });
  };
  // There are four titles, so a fifth visitor repeats one, picked by the shuffle.
  const auto free = std::ranges::find_if(titles, isFree);
  return free == titles.end() ? titles.front() : *free;
}

// Starts with everybody as gone and strikes out whoever is in the push. The ids are copied because
// ClearTaskNpc erases from visitors_, which couldn't be done while walking through it.
void NpcVisitors::InitNpcTaskData(const ws::PushNpcTaskInfo& push) {
  std::set<std::string> gone;
  for (const auto& [npcId, visitor] : visitors_) gone.insert(npcId);
  for (const auto& [key, task] : push.npctaskinfos()) {
    Keep(task, Arrival::StandsThere);  // the walk takes a minute, and they have waited all the time
    // An order that Keep refused still counts as present here, so a known visitor stays with the
    // former one. The range is checked before the id is made, which keeps the addition from
    // overflowing.
    if (task.taskid() >= 0 && task.taskid() <= 9999) gone.erase(GetNpcByTaskId(task.taskid()));
  }
  for (const std::string& npcId : gone) ClearTaskNpc(npcId);
  InitLockNpcTask();
}

void NpcVisitors::UpdateNpcTaskData(const ws::TaskCommonInfo& task) {
  Keep(task, Arrival::WalksIn);
  InitLockNpcTask();
}

// A spot once taken is kept until the entry goes. When all are taken the visitor shares the first
// without claiming it: with two spots, the third visitor stands at the first one, and can claim a
// free spot when placed anew.
IVec3 NpcVisitors::GetDestination(Visitor& visitor) {
  const std::vector<IVec3> spots = PosList();
  for (const IVec3 spot : spots) {
    const auto standsThere = [&](const auto& other) { return other.second.spot == spot; };
    if (!visitor.spot && std::ranges::none_of(visitors_, standsThere)) visitor.spot = spot;
  }
  return visitor.spot.value_or(spots.front());
}

void NpcVisitors::InitLockNpcTask() {
  NpcModule& people = GameManager::NPCModule();
  // Until the people are placed, orders just wait in visitors_; a later call brings their owners.
  if (!people.isPlaced_) return;
  for (auto& [npcId, visitor] : visitors_) {
    NpcActionController* npc = people.GetEntityMovement(npcId);
    if (npc && npc->State() == NpcActionStateType::NpcTaskToPos) {
      // A bubble shows that they have arrived. It is made again since Keep may have changed the
      // order; who is still walking gets none yet.
      if (npc->Msg().NpcTaskBubble()) npc->Msg().CreateNpcTaskBubble();
      continue;
    }
    people.ClearNpcPrefabByNpcId(npcId);  // on their way out, but the server still has their order
    const IVec3 spot = GetDestination(visitor);
    // The walk is used up by the first placing. If the figure has to be placed again, it appears
    // at its spot.
    const Arrival arrival = std::exchange(visitor.arrival, Arrival::StandsThere);
    const IVec3 from =
        arrival == Arrival::WalksIn ? places::kTaskWorkerSpots[Run::Get<Random>().Range(0, 2)] : spot;
    npc = people.Place(ws::Npc({.id = npcId,
                                .avatarid = visitor.task.taskid() + kBaseTaskId,
                                .borngridpos = GridUtil::GetPosStr(from)}),
                       "NormalTask");
    npc->StartNpcAction();
    npc->StateChange({npc->avatarId, NpcActionStateType::NpcTaskToPos,
                      NpcMoveData{GridUtil::GetCellPositionFromGridCellIndex(spot)}});
  }
}

// --- Going ---

void NpcVisitors::CompleteNpcTask(const std::string& npcId) {
  // The request goes first, because the next call erases the entry that task points into.
  if (const auto* task = GetTaskForNpcTask(npcId))
    Send<ws::FinishNpcTaskReq>("npc.task.finish", task->taskid());
  CreateNpcTaskOverAction(npcId);
}

void NpcVisitors::RefreshNpcTask(const std::string& npcId) {
  if (const auto* task = GetTaskForNpcTask(npcId))
    Send<ws::RefreshNpcTaskReq>("npc.task.refresh", task->taskid());
  CreateNpcTaskOverAction(npcId);
}

// Without an entry nothing happens, so a second call for the same visitor doesn't send them off
// twice. Without a figure only the order is dropped.
void NpcVisitors::CreateNpcTaskOverAction(const std::string& npcId) {
  NpcActionController* npc = GameManager::NPCModule().GetEntityMovement(npcId);
  if (!visitors_.erase(npcId) || !npc) return;
  npc->Msg().ClearNpcTaskBubble();
  // They leave for some house; if there is none, the state gets no place to go to.
  StateData leave{npc->avatarId, NpcActionStateType::NpcTaskBackPos, {}, NpcModule::AnyHouse()};
  if (leave.targetConstruction)
    leave.move = {NpcMoveUtil::GetBuildPosition(*leave.targetConstruction).front()};
  npc->StateChange(leave);
}

void NpcVisitors::ClearTaskNpc(const std::string& npcId) {
  GameManager::NPCModule().ClearNpcPrefabByNpcId(npcId);
  visitors_.erase(npcId);
}

}  // namespace game
