/*
 * Turns the building catalogue round into two lookups by item, its makers and its users, by
 * walking each building's products with their rewards and costs. Both lookups answer from what the
 * last InitItemData gathered, so they find nothing before it has run.
 */
#include "game/player/catalogue/ItemSources.h"

#include "game/base/kits/CollectionKit.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"

namespace game {

void ItemSources::InitItemData() {
  sources_.clear();
  users_.clear();
  for (const BuildingConfData& building : BuildingInfo::GetAllBuildConf()) {
    for (const int productId : building.productIdList) {
      for (const ItemConf& made : ItemInfo::GetItemRewardList(productId))
        CollectionKit::AddNoContains(sources_[made.id], building.id);
      for (const ItemConf& used : ItemInfo::GetItemCostList(productId))
        CollectionKit::AddNoContains(users_[used.id], building.id);
    }
  }
}

// The shared empty list lets an unknown item return a reference without adding a key to the map.
const std::vector<int>& ItemSources::Of(const Buildings& buildings, int itemId) {
  static const std::vector<int> none;
  const auto found = buildings.find(itemId);
  return found == buildings.end() ? none : found->second;
}

}  // namespace game
