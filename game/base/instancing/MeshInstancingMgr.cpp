/*
 * Keeps the list of MeshInstancing objects and shows or hides them together as the camera comes
 * and goes.
 */
#include "game/base/instancing/MeshInstancingMgr.h"

namespace game {

void MeshInstancingMgr::SetCamera() {
  isAlive_ = true;
  for (MeshInstancing* object : instancingList_) object->Show();
}

void MeshInstancingMgr::DestroySelf() {
  isAlive_ = false;
  for (MeshInstancing* object : instancingList_) object->Hide();
}

void MeshInstancingMgr::AddInstance(MeshInstancing& object) {
  instancingList_.insert(&object);
  // Without a camera the object just waits in the list for SetCamera.
  if (isAlive_) object.Show();
}

void MeshInstancingMgr::RemoveInstance(MeshInstancing& object) {
  object.Hide();
  instancingList_.erase(&object);
}

}  // namespace game
