// An arrow over something on the expedition's island. It goes at the player's next tap, wherever that is.
#pragma once
#include "engine/scene/Object.h"

namespace game {

class IsLandTask3DArrow : public Component {
 public:
  static void Create(const Object& target);

  void Awake() override;

 private:
  Subscriptions taps_;
};

}  // namespace game
