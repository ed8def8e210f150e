// The island activity, played in a scene of its own.
#pragma once
#include <functional>

#include "engine/core/Signal.h"
#include "engine/scene/Object.h"
#include "game/config/records/ItemConf.h"
#include "game/npc/talk/NpcChatDialogData.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

struct IslandGoodsData;

// Pending
class IslandModule : public BaseModule {
 public:
  IslandModule() : BaseModule(ModuleType::Island) {}

  void EnterIslandGame(int activityId, int islandId) {}
  int GetCruPowerCount() const { return 0; }
  int GetMaxPower() const { return 0; }
  int GetCruRecoverTime() const { return 0; }  // seconds until the next point
  int IslandMultiply() const { return 1; }     // of its rewards, as the player chose
  // The id in its layout of the building that produces under that id, and the building; null for none.
  int GenerateId(int64_t uid) const { return 0; }
  Object* GetConstruction(int layoutId) const { return nullptr; }
  // Of the current island; null for what it doesn't have.
  const IslandGoodsData* TryGetIslandGoods(int goodId) const { return nullptr; }
  bool IsPowerEnough(int needed) const { return GetCruPowerCount() >= needed; }
  // The player has tapped the building of that layout id, which makes something.
  std::function<void(int id)> onOpenProductAction;
  // The cells on which nothing stands there at first.
  std::vector<IVec3> unplacedMapOrigin;

  // The places there that make something.
  std::vector<int64_t> GetIsLandProductUids() const { return {}; }
  // Leads the player to where the item can be had there.
  void JumpByItemGoodId(int itemId) {}
  // The player wants to finish a building there, and has paid gems for these missing materials.
  std::function<void(int goodsId, const std::vector<ItemConf>& bought)> onGoodsStateChangedAction;
  // Its conversations; none, and null, for what isn't there.
  std::optional<NpcChatDialogData> GetFirstDialogData(int chatId) const { return {}; }
  const ws::NpcDialogData* GetDialogData(int chatId, int id) const { return nullptr; }

  // Its tasks have changed. Those that are done, and the chests of their points, wait to be claimed.
  Signal<> OnTaskChange;
  int GetCompletedTaskCount() const { return 0; }
  int GetCompletedChestCount() const { return 0; }

  void OnPushIsLandGenItem(const ws::PushIsLandGenItem& message) {}
  void OnPushGameIslandTask(const ws::PushIslandDailyTask& message) {}
  void OnPushGameIslandTaskChange(const ws::PushIslandDailyTask& message) {}
  void OnGameThemeCardChange(const ws::ThemeCardInfo& message) {}
  void OnGetIslandInfo(const ws::GetIslandInfoResp& message) {}
  // The server refused a collection: `id` is the place, `powerCount` the power that is really left.
  void OnGetPushIsLandCollectError(int id, int powerCount) {}
};

}  // namespace game
