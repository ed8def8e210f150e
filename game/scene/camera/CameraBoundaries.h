// The ground that a camera may look at.
#pragma once
#include <vector>

#include "engine/core/Math.h"

namespace game {

struct CameraBoundaries {
  enum class Type { Rectangle, Circle };
  // What has to stay inside: the middle of the view, or its corners too.
  enum class Mode { CameraCenter, CameraEdges };

  Bounds bounds;  // a circle is as wide as they are along x
  Type type = Type::Rectangle;
  Mode mode = Mode::CameraEdges;
  float edgeElasticity = 0.9f;  // how slowly the corners come back inside
  // The corners of an island, by x and z. Then the middle comes back, too, from where it is out of sight.
  std::vector<Vec2> coast = {};
  float offshore = 9;  // units

  // The nearest point inside, at its own height.
  Vec3 ClampPointsXZ(Vec3 point) const {
    Vec3 inside = glm::clamp(point, bounds.min, bounds.max);
    if (type == Type::Circle) {
      const Vec3 out = (point - bounds.Center()) * Vec3(1, 0, 1);
      const float radius = bounds.Size().x / 2, length = glm::length(out);
      inside = length > radius ? bounds.Center() + out * (radius / length) : point;
    }
    return {inside.x, point.y, inside.z};
  }
};

}  // namespace game
