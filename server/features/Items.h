// How many a player has of everything that is counted by an item id: goods, coins, experience, levels.
#pragma once
#include <map>

#include "game/config/records/ItemConf.h"
#include "server/Realm.h"

namespace server {

using ItemCounts = std::map<int, int>;  // by item id

int CountItem(Player& player, int item);
const ItemCounts& AllItems(Player& player);
// The rule for every price and every reward: refuses what is below 0 or above game::kMostCount. Whatever is
// multiplied by a number from a request goes through here, reckoned in 64 bits.
int ValidCount(int64_t count);
// What somebody pays in gems for so many that they lack. Refuses what isn't sold.
int GemPrice(int item, int count);
// Adds to a list by that rule.
void AddCount(ItemCounts& counts, int item, int64_t count);
// For what only rises, such as scores: at game::kMostCount it stays there.
void CountUp(int& count, int more);
// A list of the content, so many times.
ItemCounts Sum(const std::vector<game::ItemConf>& items, int times = 1);
// Both tell the game what changed. Whoever can't pay all of it is refused, and pays nothing. Experience
// brings levels, and their rewards. GiveItems only counts: what may be anything goes to GiveRewards.
// Both take valid counts only; nobody holds more than the largest.
void GiveItems(Player& player, const ItemCounts& gains);
void PayItems(Player& player, const ItemCounts& cost);

void AddItems(Player& player, ws::GetUserAssetResp& state);

}  // namespace server
