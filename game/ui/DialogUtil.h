// The second kind of dialogs, which are stacked by scene.
#pragma once
#include <string>

namespace game {

// Pending
class DialogUtil {
 public:
  // Dialogs that open from now on belong to that scene.
  static void SetActiveScene(const std::string& scene) {}
};

}  // namespace game
