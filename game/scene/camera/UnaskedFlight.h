// When the view has last begun to fly somewhere without the player's doing. Whoever was about to tap would
// meet something else than they saw. So until they have seen where they are, a press on the island does
// nothing.
#pragma once
#include "game/shell/RecentMoment.h"

namespace game {

struct UnaskedFlight : RecentMoment {
  UnaskedFlight() : RecentMoment(1.7) {}  // a second for the flight, and the time that a finger needs to stop
};

}  // namespace game
