// The player's stalls on the market.
#pragma once
#include "game/rules/StashType.h"

namespace game {

enum class TradingType { TraingSelf, TraingOther };

// Pending
class TradingDialog {
 public:
  static void ShowDialog() {}
  // Offers goods of that warehouse.
  static void ShowAddDialog(StashType type) {}
  static void ShowDialog(TradingType type) {}
};

}  // namespace game
