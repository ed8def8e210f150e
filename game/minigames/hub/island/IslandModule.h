// The expedition: for some days the player visits another island, clears away and repairs what stands there
// for power and materials, and collects cards. What they do counts at once and is sent; the server answers
// only when it refuses, and then it is undone here.
#pragma once
#include <optional>
#include <set>

#include "engine/core/Holds.h"
#include "game/minigames/hub/island/IsLandCardModel.h"
#include "game/minigames/hub/island/IsLandPowerModel.h"
#include "game/minigames/hub/island/IslandConfig.h"
#include "game/minigames/hub/island/IslandTasks.h"
#include "game/minigames/hub/island/IslandVModel.h"
#include "game/npc/talk/NpcChatDialogData.h"
#include "game/rules/ExpeditionWorkshops.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Modules.h"

namespace game {

struct ThemeInfo;

class IslandModule : public BaseModule, public IsLandPowerModel, public IslandTasks {
 public:
  static constexpr float kGuideJumpTime = 1.5f;  // the camera's moves in the first lesson

  IslandModule() : BaseModule(ModuleType::Island) {}
  void Init() override;
  void Destroy() override;

  IslandVModel islandVModel;
  IsLandCardModel isLandCardModel;

  // --- What the scene tells, by the places ---
  // The player's figure has cleared it away, working so many times at once.
  Signal<int, int> OnGoodsDestroyAction;
  // The player repairs it, and has paid gems for these missing materials.
  Signal<int, const std::vector<ItemConf>&> OnGoodsStateChangedAction;
  Signal<int, IslandConstruction&> OnGoodsSpawnedAction;
  Signal<int, Object&> OnAreaSpawnedAction;  // the cloud over an area
  Signal<int> OnOpenProductAction;           // the player has tapped a workshop

  // --- What the module tells ---
  Signal<> StopNpcAction;  // the player's figure is to stop

  // --- To the island, through clouds ---
  // Whether there is all that it takes to show it.
  static bool DecorationIsHave(int islandId);
  void EnterIslandGame(int activityId, int islandId);
  int GetCurrentIslandId() const { return islandVModel.model.currentIslandId; }
  // The event for which the player went there is still on. The next one may lead to another island, even
  // while the player is on this one.
  bool IsEventOn() const;
  // Turns to the event that the player has come for. When that is a new one, all of the last is forgotten,
  // and the scene has to be built anew: then it returns true.
  bool IsNeedInitIsland() { return islandVModel.IfInitCurrentIsland(); }
  // What grew again while the player was away; the scene takes them when it is shown.
  std::vector<int> refreshIdList;

  // --- What may be touched ---
  // With showTip the player learns why not.
  bool IfUnlocked(int id, bool showTip) const;
  bool CheckBeforeIds(const IslandLayoutConfData& place, bool showTip) const;
  // All that keeps the player from that place and can be cleared away or repaired now.
  std::set<IslandConstruction*> InTheWayOf(int id) const;
  // Names all of that, and shows it. False when nothing is in the way.
  bool ShowInTheWayOf(int id) const;
  // That point of the ground lies in an open area; else the player is told.
  bool CheckRoleClickEvent(Vec3 position) const;
  static bool CheckPositionWithinRange(IVec3 cell, std::string_view center, std::string_view size);
  static Vec3 MiddleOf(int areaId);

  // --- The frontier: the first area from which the way on isn't open yet ---
  int GetFirstUnlockAreaId();
  Vec3 GetFirstAreaPos() { return MiddleOf(GetFirstUnlockAreaId()); }
  void IsLandMoveCamera();  // shows that area

  // --- Multiples: so many times at once the player works, for as many times the reward ---
  int IslandMultiply() const { return islandVModel.GetMultiply(GetCurrentIslandId()); }
  void SetMultiply(int multiply) { islandVModel.SetMultiply(multiply); }
  std::vector<int> IsLandMultiplys() const { return islandVModel.GetSelectMultiplyList(GetCruPowerCount()); }

  // --- Workshops, which produce under ids of their own ---
  int64_t GenerateBuildingId(int id) const { return WorkshopId(GetCurrentIslandId(), id); }
  static int GenerateId(int64_t uid) { return int(PlaceOfWorkshop(uid)); }
  std::vector<int64_t> GetIsLandProductUids() const;
  // What stands at that place; null for what was cleared away.
  Object* GetConstruction(int id) const;

  // --- Conversations, each once ---
  // The one of that place begins as soon as the player is on the island and has no window open. After it the
  // clouds lift over the area that the place has opened, and who still looks at `from`, where it stands, sees
  // that.
  void CheckConversation(int id, Vec3 from) { Forget(Talk(id, from, session_.Token())); }
  Holds celebrating;  // a repair: the cards that it has brought come later
  // The line that the player is to hear, and any other; none for what isn't written.
  std::optional<NpcChatDialogData> GetFirstDialogData(int chatId);
  const ws::NpcDialogData* GetDialogData(int chatId, int conversationId);

  // --- Cards. The player has new ones until they look at them ---
  int GetNewCardCount(const std::vector<int>& cardIds) const;
  // The player looks at the album's cards now.
  void SetLocalCardInfo(const ThemeInfo& album);
  // Claims the first chest of a season or an album, if it waits.
  void GetThemeReward(int themeId);

  // --- What the server tells ---
  void OnGetIslandInfo(const ws::GetIslandInfoResp& message);
  void OnPushIsLandGenItem(const ws::PushIsLandGenItem& message);
  void OnGameThemeCardChange(const ws::ThemeCardInfo& message);
  // The server has refused what was done at the place `id`. So much power is really left; 0 when the server
  // doesn't tell.
  void OnGetPushIsLandCollectError(int id, int powerCount);

 private:
  Task<> Enter(int activityId, int islandId, std::stop_token stop);
  Task<> Talk(int id, Vec3 from, std::stop_token stop);
  // Shows the cards that were in a chest. Whatever else was in it has flown to its bar.
  Task<> ShowCards(std::vector<ItemConf> found, std::stop_token stop);
  // The player is on the island, and has seen what the last thing that they did has brought.
  bool IsQuiet() const;
  void OnOpenProduct(int id);
  IslandConstruction* NearestBeside(int id) const;
  void SetThemeCards(const Repeated<ws::ThemeCard>& cards);
  static std::map<std::string, int> GetLocalCardInfo();

  // --- In IslandCollection.cpp ---
  static bool IsOnIsland();
  void OnGoodsDestroy(int id, int times);
  void OnGoodsStateChanged(int id, const std::vector<ItemConf>& bought);
  static void ItemDestroyAnim(Object& thing, std::function<void()> done);
  void UnlockProgress(int id);
  // Counts the rewards and tells the server.
  std::vector<ItemConf> Collect(int id, const std::vector<ItemConf>& bought, int times);
  void ShowRewardById(int id, const std::vector<ItemConf>& rewards);
  void SendGetIslandInfo();
  void AskAgain();
  void PutBack(int id);
  void Spawn(const std::vector<int>& ids);

  int openedChest_ = 0;                             // the last that was found
  std::map<const void*, ws::NpcDialogData> lines_;  // by the rows that they were made of
};

inline IslandModule& IslandGame() { return Modules::IslandModule(); }

}  // namespace game
