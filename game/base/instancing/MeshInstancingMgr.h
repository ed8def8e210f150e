// The objects that carry MeshInstancing. The renderer draws equal meshes together, leaves out what nobody
// sees and chooses how fine each copy is; from SetCamera on the objects' parts are such copies.
#pragma once
#include <unordered_set>

#include "game/base/instancing/MeshInstancing.h"

namespace game {

class MeshInstancingMgr {
 public:
  bool IsAlive() const { return isAlive_; }
  // The home scene has its camera. Objects that were there before are taken over now.
  void SetCamera();
  // Nothing that was taken over is drawn any more; others wait for the next camera.
  void DestroySelf();

  void AddInstance(MeshInstancing& object);
  void RemoveInstance(MeshInstancing& object);

 private:
  std::unordered_set<MeshInstancing*> instancingList_;
  bool isAlive_ = false;
};

}  // namespace game
