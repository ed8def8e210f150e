// Asks whether the player really wants to leave.
#pragma once

namespace game {

// Pending
class QuitGameDialog {
 public:
  static void ShowDialog() {}
};

}  // namespace game
