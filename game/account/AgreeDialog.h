// The terms. Whoever accepts them goes on to the sign-in.
#pragma once

namespace game {

// Pending
class AgreeDialog {
 public:
  static void ShowDialog() {}
};

}  // namespace game
