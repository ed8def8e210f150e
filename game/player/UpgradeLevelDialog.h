// Congratulates on a new level.
#pragma once

namespace game {

// Pending
class UpgradeLevelDialog {
 public:
  static void ShowDialog() {}
};

}  // namespace game
