// Lets a drag move the camera along a board that is deeper than the window, and lets it glide to a stop. It
// does nothing while there is no room.
#pragma once
#include "engine/stage/Camera.h"

namespace game::AnimalMatch {

class CameraViewController : public Component {
 public:
  Ref<Camera> camera;
  float minZ = 0, maxZ = 0;
  bool blocked = false;

  void Update() override;
  float Speed() const { return speed_; }  // along z, a second

 private:
  void Move(float distance);
  std::optional<float> finger_;  // how high it was in the last frame
  float speed_ = 0;
};

}  // namespace game::AnimalMatch
