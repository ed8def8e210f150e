// The panel of the fishing game over the home scene.
#pragma once

namespace game {

// Pending
struct GoFishPanel {
  static bool GetGoFishIsActive() { return false; }
  static void ShowGoFishedButton() {}
};

}  // namespace game
