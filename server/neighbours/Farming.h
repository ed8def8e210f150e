// A neighbour's round over their fields, pens and workshops.
#pragma once
#include "engine/core/Random.h"
#include "server/Service.h"

namespace server {

// Harvests what is ripe and begins something everywhere, by a player's requests. Most of the fields are ripe
// afterwards: the round is reckoned as done a while ago.
void TendFarm(Service& game, Player& neighbour, engine::Random& dice);

}  // namespace server
