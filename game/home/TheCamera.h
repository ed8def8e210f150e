// The camera of the home scene.
#pragma once

namespace game {

// Pending
class TheCamera {
 public:
  // The player can't move it.
  void SetCameraStatic(bool isStatic) {}
};

}  // namespace game
