// What a view of the shop is about.
#pragma once
#include "game/rules/ItemIds.h"

namespace game {

enum class ShopItemType { Gem = 1, Gold, Crystal, NpcDevelop, IslandPower, Default = 9 };

constexpr ShopItemType ShopItemTypeOf(int itemId) {
  switch (itemId) {
    case kDiamondKey:
      return ShopItemType::Gem;
    case kCoinKey:
      return ShopItemType::Gold;
    case kCrystalKey:
      return ShopItemType::Crystal;
    case kIsLandPowerKey:
      return ShopItemType::IslandPower;
  }
  return ShopItemType::Default;
}

}  // namespace game
