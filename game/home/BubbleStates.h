// What warehouses and orders have to say to the player, from what the player has.
#pragma once
#include "game/player/StashType.h"
#include "game/protocol/GameFwd.h"

namespace game {

struct BubbleStates {
  // 2: it can be upgraded, 3: it is full, 0: nothing.
  static int OfStash(StashType type);
  // The player has all that the order of the trading post asks for.
  static bool IsCanSubmit(const ws::UserOrderInfo& plane);
  // The player can load something on that ship.
  static bool IsCanLoad(const ws::UserOrderInfo& ship);
};

}  // namespace game
