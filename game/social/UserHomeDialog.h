// The player's own page: who they are, and what they have achieved.
#pragma once

namespace game {

enum class UserHomeDialogOpenPage { userInfo, achievement };

// Pending
struct UserHomeDialog {
  static void ShowDialog(UserHomeDialogOpenPage openPage, int achievementId = 0) {}
};

}  // namespace game
