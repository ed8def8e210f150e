// Where an object of the home map stands.
#pragma once
#include "engine/core/Math.h"
#include "engine/scene/Component.h"

namespace game {

class BuildInfo : public engine::Component {
 public:
  engine::IVec3 cellIndex{0};
  int dir = 0;  // quarter turns, 0 to 3
};

}  // namespace game
