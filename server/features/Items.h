// How many a player has of everything that is counted by an item id: goods, coins, experience, levels.
#pragma once
#include <map>

#include "server/Realm.h"

namespace server {

using ItemCounts = std::map<int, int>;  // by item id

int CountItem(Player& player, int item);
// Both tell the game what changed. Whoever can't pay all of it is refused, and pays nothing.
void GiveItems(Player& player, const ItemCounts& gains);
void PayItems(Player& player, const ItemCounts& cost);

void AddItems(Player& player, ws::GetUserAssetResp& state);

}  // namespace server
