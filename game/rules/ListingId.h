// The ids of the places in stalls begin with their owner's. The game guesses that of the next place from
// them.
#pragma once

namespace game {

constexpr int kPlacesOfAnOwner = 1000;

}  // namespace game
