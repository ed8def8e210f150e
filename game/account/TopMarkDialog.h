// Tells that the account was signed in on another device.
#pragma once

namespace game {

// Pending
class TopMarkDialog {
 public:
  static void ShowDialog() {}
};

}  // namespace game
