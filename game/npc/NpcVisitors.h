// Visitors: each walks up with one order, waits until the player fills or refuses it, and leaves. A part of
// NpcModule.
#pragma once
#include "engine/scene/Object.h"
#include "game/protocol/GameFwd.h"

namespace game {

class NpcActionController;

class NpcVisitors {
 public:
  // A visitor's id, as a text, and their avatar's, are that of their task plus this.
  static constexpr int kBaseTaskId = 1000;
  static std::string GetNpcByTaskId(int taskId) { return std::to_string(taskId + kBaseTaskId); }
  static bool CheckNpcIsTaskPlan(int id) { return id >= kBaseTaskId && id <= 9999; }

  // Null, or "", when there is none.
  const ws::TaskCommonInfo* GetTaskForNpcTask(std::string_view npcId) const;
  std::string GetNpcDialogTitle(int taskId) const;
  // Over a visitor who has arrived.
  Object* GetNpcTaskBubble(std::string_view npcId) const;
  std::vector<ws::TaskCommonInfo> GetNpcTasks() const;

  // Both tell the server, and the visitor leaves.
  void CompleteNpcTask(const std::string& npcId);
  void RefreshNpcTask(const std::string& npcId);
  // The visitor vanishes, with their order.
  void ClearTaskNpc(const std::string& npcId);

  // --- The server's word ---
  // All orders. Whoever's is still among them stays where they are.
  void InitNpcTaskData(const ws::PushNpcTaskInfo& push);
  void UpdateNpcTaskData(const ws::TaskCommonInfo& task);

 protected:
  // Everybody who has an order and isn't on the island comes.
  void InitLockNpcTask();

 private:
  enum class Arrival { WalksIn, StandsThere };  // of somebody who has had no order here until now
  struct Visitor {
    ws::TaskCommonInfo task;
    std::string titleKey;
    std::optional<IVec3> spot;
    Arrival arrival = Arrival::StandsThere;
  };
  void Keep(const ws::TaskCommonInfo& task, Arrival arrival);
  // Not what somebody beside them says, as long as there are other words.
  std::string NewTitle() const;
  IVec3 GetDestination(Visitor& visitor);
  void CreateNpcTaskOverAction(const std::string& npcId);

  std::map<std::string, Visitor, std::less<>> visitors_;
};

}  // namespace game
