// The warehouses, barn and silo: how much they hold, and what the player does with their goods. The counts of
// goods are in NewPlayerData; the temporary store for what didn't fit is in TemporaryStore.h.
#pragma once
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/player/warehouse/TemporaryStore.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/StashType.h"
#include "game/shell/BaseModule.h"

namespace game {

class StashModule : public BaseModule, public TemporaryStore {
 public:
  StashModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void Destroy() override { Clear(); }

  static constexpr int kCapacityBuff = 107;  // of the season pass

  // --- Room ---
  // With what the season pass adds; 0 for a level that there isn't.
  int GetCapacityByLevel(int level, StashType type) const;
  int GetCurLevelMaxCapacity(StashType type) const;
  // How many places are free; below 0 when there is more than the warehouse holds.
  int IsStashMargin(StashType type) const;
  bool IsStashHaveItem(StashType type) const;
  bool IsStashCanPlace(int num, StashType type) const { return IsStashMargin(type) >= num; }
  // Whether the goods among them that belong into that warehouse fit, or all of them into theirs.
  bool IsCanMoveProductStash(const std::vector<ItemConf>& items, StashType type) const;
  bool IsCanMoveStash(const std::vector<ItemConf>& items) const;

  // --- Levels ---
  static int GetStageMaxLevel(StashType type);
  // What it takes to reach that level; nothing for one that there isn't.
  static const std::vector<ItemConf>& GetCostList(int level, StashType type);
  // What the next level takes.
  const std::vector<ItemConf>& GetUpgradeCost(StashType type) const;
  // Whether it is at its highest level, however much lies in it. For room, ask IsStashCanPlace.
  bool IsStashFull(StashType type) const;

  // --- What the player does: counts at once, and the server is told ---
  void UpgradeStore(StashType type);
  // False, with nothing sold, when there are fewer. What the player gets for it is the caller's to add.
  bool SellStoreItems(int itemId, int num);
  bool SellStoreItems(const std::vector<ItemConf>& items);
  bool SellTemporarilyItem(ItemConf item);
  static std::vector<ItemConf> PriceOf(ItemConf goods);
  // All of it, and adds the price, which flies from there.
  void SellRotten(Object& store);
  // From the temporary store into the warehouses. Whoever calls it has seen that there is room.
  void BackStash(ItemConf item);
  void BackStashList(const std::vector<ItemConf>& items);

  void ShowStashPanel(StashType type);
  // Leads the player to offer the item on the market.
  void JumpTradSell(int itemId);

  // --- The server's word ---
  void OnPushForUserResourceChange(const ws::UserResourceChange& message);
  void OnPushUnitLockListChange(const ws::PushUnitLockListChange& message);
  void InitTakeInBuildData(const ws::PushForUserUnitStoreChange& message);
  void GetPushTmpStoreInfo(const ws::PushTmpStoreInfo& message);
  void GetPushMaterialInfo(const ws::PushMaterialInfo& message);
  // What a change has brought, and the name of the request that caused it; empty for the server's own doing.
  Signal<const std::vector<ItemConf>&, const std::string&> userResourceChangeAction;

 private:
  int TipOf(StashType type) const;
};

}  // namespace game
