// Keeps a UI object over a place in the 3D scene, and out of sight while that is behind the camera.
#pragma once
#include "engine/scene/Object.h"

namespace engine {

class Follow : public Component {
 public:
  // `offset` from the target's origin, in the world's directions. Ends with the target.
  void Set(Object& target, Vec3 offset);
  // At a place that doesn't move.
  void Set(Vec3 place);

  void LateUpdate() override { Place(); }

 private:
  void Place();

  Ref<Object> target_;
  Vec3 offset_{0};
  bool hasTarget_ = false;
};

}  // namespace engine
