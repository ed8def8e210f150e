// Asks the player to get the newest version of the game.
#pragma once
namespace game {

// Pending
struct UpdateVersionDialog {
  static void ShowDialog(int version) {}
};

}  // namespace game
