// Which buildings and goods a player's level has opened, and which of the buildings they haven't looked at
// yet.
#pragma once
#include "server/Realm.h"

namespace server {

// The player has just reached that level: the game learns what it opens.
void TellUnlocks(Player& player, int level);
void AddUnlocks(Player& player, ws::GetUserAssetResp& state);

}  // namespace server
