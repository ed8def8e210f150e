// The workers on the island, with their tasks, talks and tips.
#pragma once
#include <vector>

#include "game/protocol/Game.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class NpcModule : public BaseModule {
 public:
  NpcModule() : BaseModule(ModuleType::Farm) {}

  void InitNpcConfig(const ws::NpcConfig& message) {}
  void InitNpcTaskData(const ws::PushNpcTaskInfo& message) {}
  void UpdateNpcTaskData(const ws::TaskCommonInfo& message) {}
  void OnGetNpcProductInfo(const ws::PushNpcProductInfo& message) {}
  void OnReceiveNpcDialogData(const ws::PushNpcDialogData& message) {}
  void AcceptRequestForNpcTips(const ws::GetNpcTipsResp& message) {}
  // The home scene is ready for its people.
  void UnlockSynchronousLocks() {}
  void CreateTipMessageBubble() {}
  // What they have earned while the player was away. Whether there was anything to show.
  bool ShowDialog() { return false; }
  // The buildings that the worker speeds up now.
  void UpdateNpcPowerWork(int npcId, const std::vector<int64_t>& uids) {}
  bool isFreshNpcTask = false;  // the buildings have changed: workers look for new tasks
  void DestroyNpcOnScene() {}
  // The worker who stands by a closed area, in the pose for its state. Null when there is no such avatar.
  Object* CreateAreaNpcPrefab(int areaNpcState, int avatarId, const std::string& npcId) { return nullptr; }
  void ClearNpcPrefabByNpcId(const std::string& npcId) {}
  void InitNpcOnScene() {}
  const ws::NpcConfig& NpcConfig() const { return ws::NpcConfig::default_instance(); }
  void InitFriendNpcOnScene(const ws::NpcConfig& config) {}
};

}  // namespace game
