/*
 * Writes an item's picture, amount and chance into one cell; `percent` is printed as it comes, so
 * 12.5 reads "12.5%".
 */
#include "game/items/ItemInfoSlot.h"

#include "game/player/catalogue/ItemArt.h"

namespace game {

VIEW(ItemInfoSlot, View)

void ItemInfoSlot::SetItemInfo(ItemConf reward, double percent) {
  itemIcon->sprite = ItemArt::GetItemSprite(reward.id);
  itemNum->Set(fmt::format("x{}", reward.num));
  probilityText->Set(fmt::format("{}%", percent));
}

}  // namespace game
