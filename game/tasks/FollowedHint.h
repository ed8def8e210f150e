// When the player has last let a hint or a task's "Go" lead them somewhere. They are on their way to what
// they have chosen then, and nothing else calls them away.
#pragma once
#include "game/shell/RecentMoment.h"

namespace game {

struct FollowedHint : RecentMoment {
  FollowedHint() : RecentMoment(15) {}  // to get there, look, and tap
};

}  // namespace game
