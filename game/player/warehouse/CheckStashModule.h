// A copy of the player's goods to plan with: what could still be made, and which orders filled, after
// others.
#pragma once
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/shell/BaseModule.h"
#include "game/shell/GameManager.h"

namespace game {

class CheckStashModule : public BaseModule {
 public:
  CheckStashModule() : BaseModule(ModuleType::Farm) {}

  // Begins anew, with what the player has now.
  void OpenCheckStash() { counts_ = GameManager::PlayerData().Counts(); }

  int GetItemNum(int id) const { return counts_.Get(id); }
  bool CheckItemsIsEnough(const std::vector<ItemConf>& items) const { return counts_.Has(items); }
  std::vector<ItemConf> GetProductList(StashType type) const {
    std::vector<ItemConf> goods;
    for (const auto& [id, num] : counts_) {
      if (num != 0 && GetItemStashType(id) == type) goods.push_back({id, num});
    }
    return goods;
  }
  // False, with nothing taken, when there is too little.
  bool SubItems(const std::vector<ItemConf>& items) { return counts_.Take(items); }
  void SubItem(int id, int num) { counts_.Take({{id, std::max(num, 0)}}); }
  void AddItems(const std::vector<ItemConf>& items) {
    for (const ItemConf& item : items) counts_.Add(item.id, item.num);
  }

 private:
  ItemCounts counts_;
};

}  // namespace game
