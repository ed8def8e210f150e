// Which buildings and goods a player's level has opened, and which buildings they haven't looked at yet, of
// those and of what they have won.
#pragma once
#include "server/Realm.h"

namespace server {

// The player has just reached that level: the game learns what it opens.
void TellUnlocks(Player& player, int level);
// The player has won that building, which waits in their store.
void TellPrize(Player& player, int unit);
void AddUnlocks(Player& player, ws::GetUserAssetResp& state);

}  // namespace server
