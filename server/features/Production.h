// What the players' buildings make.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/rules/ProductRecords.h"
#include "server/Realm.h"

namespace server {

// A building that makes something gets its slots, and the game learns of them.
void BeginProduction(Player& player, int64_t building);
// One more place in each building of that kind, up to so many more than can be bought.
void AddPlaces(Player& player, int unit, int more);
// What that building makes, up to now. Refuses when it makes nothing.
game::UserProduct& EditProduct(Player& player, int64_t building);
// Takes the gems that the game offers for the time until then, and refuses when they are too few.
void PayForTime(Player& player, int64_t finish, int gems);
// The same, but a tutorial that is running shows it a few times for one gem.
void PayForTime(Player& player, int64_t finish, const ws::ExchangeTimeReq& request);
// What all buildings make, by their ids, brought up to that moment. It may be one that is over.
std::map<int64_t, game::UserProduct>& EditProducts(Player& player, Moment time);
void AddProduction(Player& player, ws::GetUserAssetResp& state);

}  // namespace server
