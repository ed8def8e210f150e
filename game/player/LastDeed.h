// When the player has last done some work: sown, harvested, made, built or paid for something. For a moment
// they are at it, or look at what becomes of it, and news that can wait does so.
#pragma once
#include "game/shell/RecentMoment.h"

namespace game {

struct LastDeed : RecentMoment {
  LastDeed() : RecentMoment(10) {}
};

}  // namespace game
