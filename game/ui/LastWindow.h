// When a window was last open. As the player closes one they have finished something, and look for what comes
// next.
#pragma once
#include "game/shell/RecentMoment.h"

namespace game {

struct LastWindow : RecentMoment {
  LastWindow() : RecentMoment(0.5) {}
};

}  // namespace game
