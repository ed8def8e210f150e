// How the neighbours take part in the market: they keep stalls, and buy at those of the players.
#pragma once
#include <map>

#include "server/features/Market.h"

namespace server {

// All of their stalls, with fresh goods every other hour. The world keeps them, so that none of the
// neighbours has to move in before somebody visits them.
const std::map<int, Stall>& NeighbourStalls(Realm& realm);
// The newest that has that place, or else the present one: see Records::Keep.
Stall& EditNeighbourStall(Realm& realm, int neighbour, int place);

// A neighbour comes for it after a while: sooner when it is cheap, and when it is advertised. Friends who are
// there come first.
void AwaitBuyer(Player& seller, const Listing& listing);
void HurryBuyer(Player& seller, const Listing& listing);
void ForgetBuyer(Player& seller, const Listing& listing);

}  // namespace server
