/*
 * Keeps balls and boxes in one form, a middle and three half axes, and answers from it where a ray
 * enters, which way a surface looks and what touches what. Box also fills toOwn_, which turns a
 * world offset into shares of the half axes. That only works while the axes stand at right angles.
 * A ball is a box with equal axes plus a flag, so GetBounds needs no case of its own.
 */
#include "engine/physics/Volume.h"

#include <limits>

namespace engine {

Volume Volume::Ball(Vec3 center, float radius) {
  Volume ball = Box(center, glm::mat3(std::max(radius, 1e-4f)));
  ball.isBall_ = true;
  return ball;
}

Volume Volume::Box(Vec3 center, const glm::mat3& axes) {
  Volume box;
  box.center_ = center;
  box.axes_ = axes;
  // Dividing by the squared length makes the dot product 1 at the side: the axis (2, 0, 0) gives
  // (0.5, 0, 0), and 2 * 0.5 = 1. The floor avoids a division by zero for a flat box.
  for (int i = 0; i < 3; ++i) box.toOwn_[i] = axes[i] / std::max(glm::dot(axes[i], axes[i]), 1e-12f);
  return box;
}

Volume Volume::Box(const Bounds& box) {
  const Vec3 half = box.Size() / 2.f;
  return Box(box.Center(), {Vec3(half.x, 0, 0), Vec3(0, half.y, 0), Vec3(0, 0, half.z)});
}

Bounds Volume::GetBounds() const {
  const Vec3 reach = glm::abs(axes_[0]) + glm::abs(axes_[1]) + glm::abs(axes_[2]);
  return {center_ - reach, center_ + reach};
}

float Volume::DistanceAlong(const Ray& ray) const {
  const Vec3 from = ray.origin - center_;
  if (isBall_) {
    const float radius = axes_[0].x, along = glm::dot(from, ray.direction);
    // Needs a direction of length 1. From 5 before the middle of a ball of radius 1: along -5,
    // outside 24, inside 1, so it enters at 5 - 1 = 4.
    const float outside = glm::dot(from, from) - radius * radius;
    const float inside = along * along - outside;
    return outside <= 0 || inside < 0 ? -1 : -along - std::sqrt(inside);
  }
  float enters = -1, leaves = std::numeric_limits<float>::max();
  for (int i = 0; i < 3; ++i) {
    const float at = glm::dot(from, toOwn_[i]), speed = glm::dot(ray.direction, toOwn_[i]);
    // A ray along this pair of sides never crosses them: it misses or they don't matter.
    if (std::abs(speed) < 1e-9f) {
      if (std::abs(at) > 1) return -1;
      continue;
    }
    const float middle = -at / speed, half = std::abs(1 / speed);
    enters = std::max(enters, middle - half);
    leaves = std::min(leaves, middle + half);
  }
  return enters <= leaves ? enters : -1;
}

Vec3 Volume::NormalAt(Vec3 point) const {
  const Vec3 from = point - center_;
  if (isBall_) return glm::normalize(from);
  const Vec3 at = from * toOwn_, far = glm::abs(at);
  const int side = far.x >= far.y && far.x >= far.z ? 0 : far.y >= far.z ? 1 : 2;
  return glm::normalize(axes_[side]) * (at[side] < 0 ? -1.f : 1.f);
}

bool Volume::Touches(const Volume& other) const {
  const Vec3 apart = other.center_ - center_;
  if (isBall_ && other.isBall_) return glm::length(apart) <= axes_[0].x + other.axes_[0].x;
  if (isBall_) return other.Touches(*this);
  if (other.isBall_) {
    const Vec3 nearest = axes_ * glm::clamp(apart * toOwn_, -1.f, 1.f);
    return glm::distance(apart, nearest) <= other.axes_[0].x;
  }
  // Two boxes are apart when one of them has the other wholly beyond one of its sides.
  auto hasBeyond = [&](const Volume& one, const Volume& two) {
    for (int i = 0; i < 3; ++i) {
      const Vec3 reach = glm::abs(one.toOwn_[i] * two.axes_);
      // Counted in half axes of `one`: its own side lies at 1, and `reach` is how far `two`
      // stretches that way.
      if (std::abs(glm::dot(apart, one.toOwn_[i])) > 1 + reach.x + reach.y + reach.z) return true;
    }
    return false;
  };
  return !hasBeyond(*this, other) && !hasBeyond(other, *this);
}

}  // namespace engine
