// Which buildings and goods are open to a player, and which buildings they haven't looked at yet, of
// those and of what they have won.
#pragma once
#include "server/Realm.h"

namespace server {

// The player has just reached that level: the game learns what it opens.
void TellUnlocks(Player& player, int level);
// The player has won that building, which waits in their store.
void TellPrize(Player& player, int unit);
void AddUnlocks(Player& player, ws::GetUserAssetResp& state);
// Whether the player makes and trades those goods: their level has opened them, or they come with a workshop
// that the player has, or the player has made some. So nobody loses what a sheet has moved to a later level.
bool Knows(Player& player, int item);

}  // namespace server
