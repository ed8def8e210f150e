// Draws many things of one shape at once.
#pragma once

namespace game {

// Pending
class MeshInstancingMgr {
 public:
  // Ready for the home scene.
  void SetCamera() {}
  // Nothing is drawn any more.
  void DestroySelf() {}
};

}  // namespace game
