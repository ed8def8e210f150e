// When the player leaves the home screen alone for a while, its buttons go and the view sways slowly from
// side to side. Any sign of life brings them back.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Object.h"

namespace game {

class IdleCameraMover : public Component {
 public:
  void Update() override;
  void OnDisable() override { StopIdleRotate(); }

 private:
  static bool IsCanIdleRotate();
  void StopIdleRotate();

  float idleSeconds_ = 0;
  std::optional<Vec2> originalRotation_;  // pitch and yaw, while it sways
  Subscriptions screen_;
};

}  // namespace game
