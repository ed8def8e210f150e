// Villagers and all other people of the island: puts them there and takes them away, and knows each by the
// id of their figure. Its bases have their orders, their conversations, their remarks and the angler.
#pragma once
#include <deque>
#include "game/protocol/GameFwd.h"

#include "game/config/records/ItemConf.h"
#include "game/npc/NpcVisitors.h"
#include "game/npc/WalkableGround.h"
#include "game/npc/fishing/FishingNpc.h"
#include "game/npc/fsm/NpcPowerWorkController.h"
#include "game/npc/talk/NpcConversations.h"
#include "game/npc/talk/NpcTips.h"
#include "game/shell/BaseModule.h"

namespace game {

class NpcModule : public BaseModule,
                  public NpcVisitors,
                  public NpcConversations,
                  public NpcTips,
                  public FishingNpc {
 public:
  NpcModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void ModuleUpdate() override;
  void Destroy() override { DestroyNpcOnScene(); }

  // --- Who there is ---
  // The villagers and the chickens, whom nobody has to hire.
  static bool CheckNpcIsDefault(int avatarId) { return avatarId == 1 || avatarId == 10; }
  const ws::NpcConfig& NpcConfig() const { return npcConfig_; }
  // Null, or 0, for who isn't there.
  const ws::Npc* GetNpcConfig(int avatarId) const;
  int GetAvatarIdByNpcId(std::string_view npcId) const;
  NpcActionController* GetEntityMovement(std::string_view npcId) const;
  NpcActionController* GetNpcByAvatarId(int avatarId) const;
  bool IfNpcExist(int avatarId) const { return GetNpcByAvatarId(avatarId); }

  // --- Coming and going ---
  // People come once all three have spoken, in any order, and the player's level allows it.
  enum class Lock { NpcModule, NpcDevelopmentModule, TheGame };
  void UnlockSynchronousLocks(Lock lock);
  void InitNpcConfig(const ws::NpcConfig& config);
  // The player's own, anew; one in each frame. Nothing happens during a visit.
  void InitNpcOnScene();
  // Those of the visited island, at once.
  void InitFriendNpcOnScene(const ws::NpcConfig& config);
  void DestroyNpcOnScene();
  // Who is hired comes, who isn't goes; the others go on with what they do.
  void Reconnect();
  // `isUnlockState`: they have just been hired.
  void CreateNpcPrefab(const ws::Npc& npc, bool isUnlockState);
  // Somebody who stands at a closed area and shows how far it is: 0 can be opened, 1 is being opened, 2 waits
  // for the player, 3 is open. Null for an unknown avatar.
  NpcActionController* CreateAreaNpcPrefab(int areaNpcState, int avatarId, const std::string& npcId);
  // Somebody who isn't of the island, such as another player; they stroll like villagers. Null while nobody
  // comes yet.
  NpcActionController* CreateGuest(const std::string& npcId, std::string_view model, Vec3 place);
  void ClearNpcPrefabByNpcId(std::string_view npcId);

  // --- What they do ---
  // The buildings that the worker speeds up now.
  void UpdateNpcPowerWork(int npcId, const std::vector<Uid>& uids);
  std::optional<StateData> CheckNpcStateAction(int npcId);
  bool HasNpcStateAction(int npcId) const;
  void ResetNpcCollectGuide();
  // Any house, workshop or pen; null when there is none.
  static Construction* AnyHouse();
  // Every five seconds the listeners learn what these workers would do next, and the list is emptied.
  std::vector<int> npcTaskList;
  Signal<const StateData&> onExecuteNpcActionEvent;
  bool isFreshNpcTask = false;  // the buildings have changed since then

  // --- What they have found while the player was away ---
  void OnGetNpcProductInfo(const ws::PushNpcProductInfo& push);
  // Among the popups after signing in. True when it has opened, which it does once at most.
  bool ShowDialog();

 private:
  friend class NpcVisitors;
  bool CheckNpcSynchronousLocks() const;
  bool IsOnIsland(const ws::Npc& npc) const;
  NpcActionController* Place(const ws::Npc& npc, std::string_view model);
  void CalculateNewNpcTask();

  ws::NpcConfig npcConfig_;
  std::set<Lock> released_;
  bool isOnFarm_ = true;  // not in a mini-game
  bool isPlaced_ = false;
  WalkableGround ground_;
  std::map<std::string, Ref<Object>, std::less<>> npcs_;
  std::deque<ws::Npc> queue_;
  std::map<int, NpcPowerWorkController> work_;
  float updateTimer_ = 0;
  std::vector<ItemConf> offlineRewards_;
  bool isFirst_ = true;
};

}  // namespace game
