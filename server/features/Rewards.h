// Whatever a player wins, buys or is given, of any kind.
#pragma once
#include "server/features/Items.h"

namespace server {

// Goods go to their warehouse or the temporary store, buildings into the island's store, chests are opened
// and buffs begin; a feature adds its own kind by Hooks::Reward, and all else is counted. The game is told.
// Returns what the player has got, with what was in chests in their place.
ItemCounts GiveRewards(Player& player, const ItemCounts& rewards);
inline ItemCounts GiveRewards(Player& player, const std::vector<game::ItemConf>& rewards) {
  return GiveRewards(player, Sum(rewards));
}
inline ItemCounts GiveReward(Player& player, int item, int count) {
  return GiveRewards(player, ItemCounts{{item, count}});
}

// What sheets tell in minutes of work, as it is worth for the player: see game/rules/Worth.h. With the level
// that they had when they began to earn it, as it was then, so that what they have been shown stays; but from
// the last level on, where stars count for nothing, everything is worth what it is there.
std::vector<game::ItemConf> WorthFor(Player& player, const std::vector<game::ItemConf>& rewards,
                                     int levelThen = 0);

// The same list with what is in its treasure chests in their place. Nothing is given yet.
std::vector<game::ItemConf> OpenChests(Player& player, const std::vector<game::ItemConf>& rewards);

}  // namespace server
