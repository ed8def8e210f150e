// On a place where the fairy is wanted. She flies in once she may speak there, and off when the place is
// given up or moves. The next place waits until she is gone: to the player there is only one of her.
#pragma once
#include "engine/scene/Object.h"

namespace game {

class FairyFlight : public Component {
 public:
  void Awake() override;
  void Update() override;
  void OnMoved() override;
  void OnDisable() override { FlyOff(); }

 private:
  void FlyOff();

  Ref<Object> body_;
  Vec3 place_{0};
  bool isHere_ = false;
  double comesFrom_ = 0;  // not before that moment
};

}  // namespace game
