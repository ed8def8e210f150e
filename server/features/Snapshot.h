// The player's whole state, as the game gets it at the sign-in and whenever it asks.
#pragma once
#include "server/Realm.h"

namespace server {

ws::GetUserAssetResp TakeSnapshot(Player& player);

}  // namespace server
