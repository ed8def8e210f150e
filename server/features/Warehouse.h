// The warehouses: what fits into them, and the temporary store for what doesn't, where it rots.
#pragma once
#include "game/rules/StashType.h"
#include "server/features/Items.h"

namespace server {

// Gives the player what was harvested or made. Crops, products and materials that find no room in their
// warehouse go to the temporary store.
void StoreGoods(Player& player, const ItemCounts& gains);
// What is in the temporary store.
ItemCounts TemporaryGoods(Player& player);
// Refuses when there is less.
void TakeTemporaryGoods(Player& player, const ItemCounts& cost);
// Tells the game all that is in the temporary store. The player's state doesn't hold it.
void TellTemporaryStore(Player& player);

}  // namespace server
