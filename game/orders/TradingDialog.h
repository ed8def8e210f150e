// The player's stalls on the market.
#pragma once
#include "game/rules/StashType.h"

namespace game {

// Pending
class TradingDialog {
 public:
  static void ShowDialog() {}
  // Offers goods of that warehouse.
  static void ShowAddDialog(StashType type) {}
};

}  // namespace game
