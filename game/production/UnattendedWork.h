// Work in a production building without its window, as workers do it: sent at once, and the server's word
// brings the counts. What can't be done is told to the log.
#pragma once
#include "game/rules/BuildRecords.h"

namespace game {

// Published on the event bus: somebody other than the player has begun or collected something in a factory.
struct ToggleFactoryProductEvent {
  Uid uid;
};

struct UnattendedWork {
  static void ProductByUidAndItemId(Uid uid, int itemId);
  static void HarvestByUidAndItemId(Uid uid, int itemId);
};

}  // namespace game
