// Tells the player that a warehouse is full.
#pragma once
#include "game/player/StashType.h"

namespace game {

// Pending
struct StashFullDialog {
  // False when there is something better to do than to tell: then the goods are taken in all the same.
  static bool ShowDialog(StashType type) { return false; }
};

}  // namespace game
