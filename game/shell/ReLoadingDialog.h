// Waits for the connection.
#pragma once

namespace game {

// Pending
class ReLoadingDialog {
 public:
  // With showReconnectIfTimeout it gives up after a while and asks again.
  static void ShowDialog(bool closeAllDialogs, bool showReconnectIfTimeout) {}
  static void CloseThisDialog() {}
};

}  // namespace game
