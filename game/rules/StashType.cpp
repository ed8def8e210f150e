/*
 * Sorts items into warehouses and tells what belongs to each warehouse. StashOf decides by the
 * item's type and, for products, by their use; the getters read one table through Of, so a new
 * warehouse needs a row there.
 */
#include "game/rules/StashType.h"

#include <algorithm>

#include "game/config/records/ConfigEnums.h"
#include "game/config/records/ItemConfig.h"

namespace game {

namespace {

struct Stash {
  StashType type;
  int levelItem;
  std::string_view nameKey, icon;
};
// Other has to stay first, since Of falls back on the first row. The order of the remaining rows
// is free, because they are found by type. A level item of 0 means that the warehouse has no
// levels.
constexpr Stash kStashes[] = {
    {StashType::Other, 0, "Other", "crate"},
    {StashType::Crop, ItemId(LevelType::CropStashLevel), "CropStash", "barn"},
    {StashType::Product, ItemId(LevelType::ProductStashLevel), "productStash", "warehouse"},
    {StashType::Fish, ItemId(LevelType::FishStashLevel), "fish_stash", "fish_carp"},
    {StashType::IsLand, ItemId(LevelType::IsLandLevel), "IsLand", "crate"},
    {StashType::TemporarilyStash, 0, "TemporarilyStash", "silo"},
    {StashType::SpecialMatStash, ItemId(LevelType::SpecialMatStashLevel), "SpecialMatStash", "bricks"},
};

// A number that is no warehouse counts as Other.
const Stash& Of(StashType type) {
  const Stash* found = std::ranges::find(kStashes, type, &Stash::type);
  return found == std::end(kStashes) ? kStashes[0] : *found;
}

}  // namespace

// The use matters only for items of type Product; IsLand items have their own warehouse, and the
// other types go to Other whatever their use. TemporarilyStash is never the answer.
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

int GetStashKeyByStashType(StashType type) { return Of(type).levelItem; }
std::string_view GetStashIcon(StashType type) { return Of(type).icon; }
std::string_view GetStashLanguageKeyByStashType(StashType type) { return Of(type).nameKey; }

}  // namespace game
