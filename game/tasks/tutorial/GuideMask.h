// The dark veil between two steps of a tutorial. While it is shown the camera stays.
#pragma once
#include "engine/core/Signal.h"
#include "engine/scene/Object.h"

namespace game {

class GuideMask : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override { camera_.End(); }

 private:
  Subscriptions camera_;  // its hold
};

}  // namespace game
