// The tasks that the server gives the player for the day, and the chests that their points open. The server
// alone counts progress; what the player decides or claims counts here at once, and is sent afterwards.
#pragma once
#include <map>
#include <set>
#include <vector>

#include "engine/scene/Object.h"
#include "game/config/records/ItemConf.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/tasks/TaskDialogUpdate.h"
#include "game/tasks/TaskHall.h"

namespace game {

enum class ChestType { Novice = 1, Intermediate, Advanced };
constexpr ChestType kChestTypes[] = {ChestType::Novice, ChestType::Intermediate, ChestType::Advanced};
using ChestStatus = TaskState;

class DailyTasks : public TaskHall {
 public:
  // Here, as everywhere in this class, each task has a condition.
  std::map<int, ws::TaskCommonInfo> TypeAcceptedTask;  // by id
  std::set<int> NewTaskId;                             // came during the day, and weren't looked at
  std::vector<ws::TaskRecordInfo> TaskRecordInfos;     // of offers, the newest first
  int TaskPoints = 0;

  // --- The server's word ---
  // In place of all that was there.
  void GetUserTaskResp(const ws::PushUserDailyTask& message);
  void GetPushDailyTaskChange(const ws::PushDailyTaskChange& message);
  void GetGetTaskRecordResp(const ws::GetTaskRecordResp& message);
  static void GetTaskRecordGet();

  // --- Tasks ---
  // Accepts or refuses an offer. Nothing happens for another id.
  void UpdateTaskAction(int taskId, ws::TaskActionType action);
  // A visitor shows that request of theirs. Tasks about visitors are held back until then.
  void UpdateTaskByNpc(int npcTaskId);
  // Claims a completed task; its rewards fly from `start`.
  void GetDailyTaskReward(int taskId, Object& start);
  int GetCompletedTaskCount() const;
  // So few are left that the player should look into the hall.
  bool GetTaskListIsAllClaimed() const;
  // The first that the player can do something about right now, or null.
  const ws::TaskCommonInfo* GetTopCompleteTaskIndex() const;

  // --- Chests ---
  static int GetTaskPointsByChestType(ChestType type);
  ChestStatus GetChestStatus(ChestType type) const;
  bool GetChestIsGet(ChestType type) const { return GetChestStatus(type) == ChestStatus::Completed; }
  bool GetChestIsClaimed(ChestType type) const { return GetChestStatus(type) == ChestStatus::Claimed; }
  int GetCompletedChestCount() const;
  std::vector<ItemConf> GetChestRewardByChestType(ChestType type) const;
  static std::string GetChestIcon(ChestType type);
  // Opens one that waits, and with it all others that do. They are claimed when their window closes, in
  // whichever way.
  void GetDailyTaskChestReward(ChestType type);

 private:
  void InitTask(const Repeated<ws::TaskCommonInfo>& tasks, bool isInit);
  void UpdateAcceptedTask(ws::TaskCommonInfo task, bool isInit);

  std::map<int, ws::TaskCommonInfo> npcTask_;  // held back
  std::set<int> shownNpcTasks_;
  std::map<ChestType, ws::ChestInfo> chestInfoDic_;
  int emptyTipCount_ = 0;
};

}  // namespace game
