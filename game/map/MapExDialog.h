// What the next plot costs, and the button that pays.
#pragma once

namespace game {

// Pending: unlocks the plot when the player has what it takes, without asking
struct MapExDialog {
  static void ShowDialog(int plotId);
};

}  // namespace game
