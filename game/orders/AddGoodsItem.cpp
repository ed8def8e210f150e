/*
 * Fills one cell with the picture of the goods and their number.
 */
#include "game/orders/AddGoodsItem.h"

#include "game/player/catalogue/ItemArt.h"

namespace game {

VIEW(AddGoodsItem, View)

void AddGoodsItem::RefreshGoodItemShow(ItemConf good) {
  icon->sprite = ItemArt::GetItemSprite(good.id);
  count->Set(std::to_string(good.num));
}

}  // namespace game
