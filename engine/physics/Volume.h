// A ball or a box, however it is turned, somewhere in the world.
#pragma once
#include "engine/core/Math.h"
#include "engine/render/Eye.h"

namespace engine {

class Volume {
 public:
  Volume() = default;
  static Volume Ball(Vec3 center, float radius);
  // `axes` lead from the middle to the middles of three sides.
  static Volume Box(Vec3 center, const glm::mat3& axes);
  static Volume Box(const Bounds& box);

  Bounds GetBounds() const;
  // How far along the ray it enters. Negative when it misses or begins inside.
  float DistanceAlong(const Ray& ray) const;
  // Which way the surface looks at a point on it.
  Vec3 NormalAt(Vec3 point) const;
  // Exact but for two boxes that both lie tilted: those touch a little too early.
  bool Touches(const Volume& other) const;

 private:
  Vec3 center_{0};
  glm::mat3 axes_{1};
  glm::mat3 toOwn_{1};  // each column tells how far along an axis a place lies: -1 to 1 is inside
  bool isBall_ = false;
};

}  // namespace engine
