/*
 * Turns catalogue prices and build times into whole coins per hour. OfProduct rates one product,
 * OfBuilding picks the best unlocked one and multiplies it by the places that work at once, and
 * OfHelp scales either rate by what the player owns and by a percentage. Nothing is stored, so
 * each call follows the current unlocks and buildings.
 */
#include "game/player/catalogue/Earnings.h"

#include "game/config/ConfigModule.h"
#include "game/config/records/ProduceConfig.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/level/LevelInfo.h"
#include "game/rules/ItemIds.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

int WorthOf(const std::vector<ItemConf>& items) {
  int coins = 0;
  for (const ItemConf& item : items) coins += ItemInfo::GetSellPrice(item.id) * item.num;
  return coins;
}

int PlacesIn(int unitId) {
  const BuildingConfData* building = BuildingInfo::GetBuildConfById(unitId);
  const auto& slots = GameManager::ConfigModule().newConfigTable.productConfig->slotCost;
  // Plowland has the type Till as well, but each field counts as a single place.
  const bool isPen = building && building->buildingType == BuildingType::Till && unitId != kPlowland;
  return isPen && !slots.empty() ? slots.front().initSlotCount : 1;
}

}  // namespace

int Earnings::OfProduct(int itemId) {
  const int seconds = ItemInfo::GetItemBuildTimeById(itemId);
  const int gain = WorthOf(ItemInfo::GetItemRewardList(itemId)) - WorthOf(ItemInfo::GetItemCostList(itemId));
  // Multiplying first keeps the fraction: a gain of 5 in 120 seconds gives 5 * 3600 / 120 = 150,
  // while 5 / 120 would already be 0. Without a build time there is no rate, and no division by
  // zero.
  return seconds > 0 ? gain * 3600 / seconds : 0;
}

int Earnings::OfBuilding(int unitId) {
  // Starting at 0 means that products made at a loss never give a negative result.
  int most = 0;
  for (const int item : BuildingInfo::GetProductIdList(unitId))
    if (LevelInfo::IsUnLock(item)) most = std::max(most, OfProduct(item));
  return most * PlacesIn(unitId);
}

int Earnings::OfHelp(int targetId, int percent) {
  const bool isCrop = TypeOfItem(targetId) == ItemType::Product;
  // A crop isn't built itself, so the fields are counted for it. With 3 fields, 150 an hour and 20
  // percent the result is 3 * 150 * 20 / 100 = 90.
  const int built = GameManager::UserResourceManager().GetOwnBuildNum(isCrop ? kPlowland : targetId);
  return built * (isCrop ? OfProduct(targetId) : OfBuilding(targetId)) * percent / 100;
}

}  // namespace game
