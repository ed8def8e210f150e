// Places on circles.
#pragma once
#include "engine/core/Math.h"

namespace game {

// At `angle` (in radians) and `out` from the middle.
inline engine::Vec3 Round(float angle, float out, float y) {
  return {std::cos(angle) * out, y, std::sin(angle) * out};
}

}  // namespace game
