/*
 * Sorts items into warehouses and gives each warehouse its level item and its text key. These are
 * plain mappings without state: GetItemStashType looks up an item's use and hands it to StashOf,
 * which decides. A new warehouse needs a case in the switches below.
 */
#include "game/player/StashType.h"

#include "game/config/ConfigEnums.h"
#include "game/player/ItemInfo.h"

namespace game {

StashType GetItemStashType(int itemId) { return StashOf(itemId, ItemInfo::GetItemTypeById(itemId)); }

// The item's type decides first and its use counts only for products: an island item goes to the
// island whatever its use, and a currency ends in Other even if its use has a case below.
StashType StashOf(int itemId, ItemUseingType use) {
  const ItemType type = TypeOfItem(itemId);
  if (type == ItemType::IsLand) return StashType::IsLand;
  if (type != ItemType::Product) return StashType::Other;
  switch (use) {
    case ItemUseingType::AgriculturalPdt:
    case ItemUseingType::Collect:
      return StashType::Crop;
    case ItemUseingType::AnimalPdt:
    case ItemUseingType::FactoryPdt:
    case ItemUseingType::BuildingPdt:
    case ItemUseingType::WarehouseUpgradesPdt:
    case ItemUseingType::GraphicLockMaterial:
      return StashType::Product;
    case ItemUseingType::FisheryPdt:
      return StashType::Fish;
    case ItemUseingType::DecorativeMaterial:
      return StashType::SpecialMatStash;
    default:
      return StashType::Other;
  }
}

int GetStashKeyByStashType(StashType type) {
  switch (type) {
    case StashType::Crop:
      return ItemId(LevelType::CropStashLevel);
    case StashType::Product:
      return ItemId(LevelType::ProductStashLevel);
    case StashType::Fish:
      return ItemId(LevelType::FishStashLevel);
    case StashType::IsLand:
      return ItemId(LevelType::IsLandLevel);
    case StashType::SpecialMatStash:
      return ItemId(LevelType::SpecialMatStashLevel);
    // Other and the temporary store have no level item.
    default:
      return 0;
  }
}

std::string_view GetStashLanguageKeyByStashType(StashType type) {
  switch (type) {
    case StashType::Crop:
      return "CropStash";
    case StashType::Product:
      return "productStash";
    case StashType::Fish:
      return "fish_stash";
    case StashType::Other:
      return "Other";
    case StashType::IsLand:
      return "IsLand";
    case StashType::TemporarilyStash:
      return "TemporarilyStash";
    case StashType::SpecialMatStash:
      return "SpecialMatStash";
  }
  // Reached only by a value outside the enum. Without a default above, the compiler can warn when
  // a new warehouse has no key.
  return "";
}

}  // namespace game
