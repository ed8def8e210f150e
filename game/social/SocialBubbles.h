// Bubbles over things of the island that have to do with other players.
#pragma once
#include "engine/scene/Object.h"
#include "game/protocol/GameFwd.h"

namespace game {

class Plant;

// Offers to send a worker to a ripe crop of somebody else.
// Pending
struct BubbleCropStealDispatch {
  static void SetDispatchNpcData(Plant& crop) {}
};

}  // namespace game
