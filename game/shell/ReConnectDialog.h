// Tells that the connection is gone, and connects again when the player wants it.
#pragma once

namespace game {

// Pending
class ReConnectDialog {
 public:
  // With ifGetConfig, and while the splash shows, the game starts over; else it goes on.
  static void ShowDialog(bool ifGetConfig = false) {}
  static void CloseThisDialog() {}
  static bool IsOpen() { return false; }
};

}  // namespace game
