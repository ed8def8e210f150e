// How many a player has of everything that is counted by an item id: goods, coins, experience, levels.
#pragma once
#include <map>

#include "game/config/records/ItemConf.h"
#include "server/Realm.h"

namespace server {

using ItemCounts = std::map<int, int>;  // by item id

int CountItem(Player& player, int item);
const ItemCounts& AllItems(Player& player);
// A list of the content, so many times.
ItemCounts Sum(const std::vector<game::ItemConf>& items, int times = 1);
// Both tell the game what changed. Whoever can't pay all of it is refused, and pays nothing. Experience
// brings levels, and their rewards. GiveItems only counts: what may be anything goes to GiveRewards.
void GiveItems(Player& player, const ItemCounts& gains);
void PayItems(Player& player, const ItemCounts& cost);

void AddItems(Player& player, ws::GetUserAssetResp& state);

}  // namespace server
