// The cards that a ship's order brings.
#pragma once
#include <functional>

namespace game {

// Pending
class RewardCardDialog {
 public:
  static void ShowDialog(std::function<void()> onClosed) { onClosed(); }
};

}  // namespace game
