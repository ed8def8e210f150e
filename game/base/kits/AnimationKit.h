// Paths for things that fly in a curve: five points, the last of which is the end.
#pragma once
#include <array>

#include "engine/core/Math.h"

namespace game {

struct AnimationKit {
  using Path = std::array<engine::Vec3, 5>;

  // From the start towards the control point and on to the end.
  static Path Bezier2Path(engine::Vec3 start, engine::Vec3 control, engine::Vec3 end) {
    return Bezier3Path(start, glm::mix(start, control, 2 / 3.f), glm::mix(end, control, 2 / 3.f), end);
  }
  static Path Bezier3Path(engine::Vec3 start, engine::Vec3 control1, engine::Vec3 control2,
                          engine::Vec3 end) {
    Path path;
    for (size_t i = 0; i < path.size(); ++i) {
      const float t = float(i + 1) / float(path.size());
      const engine::Vec3 a = glm::mix(start, control1, t), b = glm::mix(control1, control2, t);
      const engine::Vec3 c = glm::mix(control2, end, t);
      path[i] = glm::mix(glm::mix(a, b, t), glm::mix(b, c, t), t);
    }
    return path;
  }
};

}  // namespace game
