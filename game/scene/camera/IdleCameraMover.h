// When the player has played and then leaves the home screen alone for a while, its buttons go and the view
// sways slowly to one side, to the other and back, once. Any sign of life brings the buttons back, and the
// view turns back to where the player had it, but not under a finger.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Object.h"

namespace game {

class IdleCameraMover : public Component {
 public:
  void Update() override;
  void OnDisable() override { StopIdleRotate(); }
  // A player who reads doesn't touch anything either.
  float idleTimeThreshold = 60;

 private:
  static bool IsCanIdleRotate();
  void StopIdleRotate();
  void TurnBack();

  bool hasPlayed_ = false;  // since the scene is there: loading is no idling
  float idleSeconds_ = 0, offset_ = 0;
  std::optional<Vec2> originalRotation_;  // pitch and yaw, until the view is back there
  Subscriptions screen_;
};

}  // namespace game
