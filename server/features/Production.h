// What the players' buildings make.
#pragma once
#include "game/rules/ProductRecords.h"
#include "server/Realm.h"

namespace server {

// A building that makes something gets its slots, and the game learns of them.
void BeginProduction(Player& player, int64_t building);
// What that building makes, up to now. Refuses when it makes nothing.
game::UserProduct& EditProduct(Player& player, int64_t building);
void AddProduction(Player& player, ws::GetUserAssetResp& state);

}  // namespace server
