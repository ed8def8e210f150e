// What the player has of everything: goods, currencies, level, experience, warehouse levels, buildings in
// store. Each is the count of an item; game/rules/ItemIds.h names those that the game itself deals with.
//   auto& player = GameManager::PlayerData();
//   if (player.SubItem(kDiamondKey, price)) …
//
// What the player gains and spends counts at once, and belongs to the request that follows. The server's
// balances are right, but for the requests that it hasn't done yet: see game/net/Underway.h.
#pragma once
#include <map>
#include <unordered_map>
#include <vector>

#include "game/player/ItemCounts.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/ItemIds.h"
#include "game/rules/StashType.h"
#include "game/shell/BaseModule.h"

namespace game {

struct ResourcesAddEvent;

class NewPlayerData : public BaseModule {
 public:
  NewPlayerData() : BaseModule(ModuleType::Common) {}
  void Init() override;

  // --- Counts ---
  int GetItemNum(int id) const { return counts_.Get(id); }
  const ItemCounts& Counts() const { return counts_; }
  int Level() const { return GetItemNum(kLevelKey); }
  int Exp() const { return GetItemNum(kExpKey); }
  int Coin() const { return GetItemNum(kCoinKey); }
  int Diamond() const { return GetItemNum(kDiamondKey); }
  int Crystal() const { return GetItemNum(kCrystalKey); }
  int Clover() const { return GetItemNum(kCloverKey); }
  int CurrencyTypeMaterialCoin() const { return GetItemNum(kMaterialCoinKey); }
  int Vitality() const { return GetItemNum(kVitalityKey); }
  int Population() const { return GetItemNum(kPopulationKey); }
  int PopulationCeil() const { return GetItemNum(kPopulationCeilingKey); }
  int GoldenPassScore() const { return GetItemNum(kGoldenPassScoreKey); }
  // How many are missing to `num`; below 0 when there are more.
  int DifferNumByIdAndNum(int id, int num) const { return num - GetItemNum(id); }
  bool IfDiamondEnough(int num) const { return Diamond() >= num; }
  bool CheckItemsIsEnough(const std::vector<ItemConf>& items) const { return counts_.Has(items); }

  // --- Goods in a warehouse ---
  int GetStashLevelByStashType(StashType type) const { return GetItemNum(GetStashKeyByStashType(type)); }
  // Each kind that is there, by its id, and how many goods that is together.
  std::vector<ItemConf> GetProductList(StashType type) const;
  int GetNewProductNum(StashType type) const;

  // --- What the player gains and spends ---
  void AddPlayerResources(const ResourcesAddEvent& event);
  // Only the count: nothing is shown, and nobody is told.
  void AddItemNpAnim(int id, int num);
  // False, with nothing spent, when there is too little.
  bool SubItem(int id, int num);
  bool SubItems(const std::vector<ItemConf>& items);

  // --- Buildings in store: taken in, or won and not placed yet ---
  const std::map<int, int>& TakeInBuildData() const { return takeInBuildData_; }
  int GetBuildTakeInNum(int unitId) const;
  int GetTakeAllCount() const;
  void AddBuildTakeInNum(int unitId, int num);
  void RemoveBuildTakeInNum(int unitId);
  void SetTakeInBuildData(int unitId, int num) { takeInBuildData_[unitId] = num; }
  // What the player gets back for one that is taken in: that share of a decoration's price, and so much gold
  // for each of an item that it cost.
  float decorationDiscount = 0;
  int GetItemToGoldRate(int itemId) const;
  void SetTakeInConfig(int decorationDiscount, const Repeated<ws::ItemToGold>& itemToGolds);

  // --- The server's word ---
  void InitServerData(const ws::GetUserAssetResp& userAssetResp);
  // What there is of these items now. Everybody is told.
  void SetItems(const std::vector<ItemConf>& balance);
  void SetItem(int id, int value);

 private:
  ItemCounts counts_;
  std::map<int, int> takeInBuildData_;
  std::unordered_map<int, int> itemToGold_;
};

}  // namespace game
