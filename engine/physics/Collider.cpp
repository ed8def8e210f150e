/*
 * Turns a collider's shape and its object's matrix into a volume in the world, and keeps Physics
 * informed while the collider is active.
 */
#include "engine/physics/Collider.h"

#include "engine/core/Run.h"
#include "engine/physics/Physics.h"

namespace engine {

void Collider::OnMoved() {
  if (!ActiveAndEnabled()) return;
  // Must come before Place, which reads the bounds from this volume.
  volume_ = InWorld(object->WorldMatrix());
  Run::Get<Physics>().Place(*this);
}

void Collider::OnDisable() {
  if (Physics* physics = Run::Find<Physics>()) physics->Remove(*this);
}

Volume BoxCollider::InWorld(const Mat4& world) const {
  // The columns become half edges: a size of 2 leaves its column as it is.
  glm::mat3 axes(world);
  // Flat boxes keep a little body, so that their sides have directions.
  for (int i = 0; i < 3; ++i) axes[i] *= std::max(std::abs(size_[i]) / 2, 1e-4f);
  return Volume::Box(Vec3(world * Vec4(center_, 1)), axes);
}

Volume BallCollider::InWorld(const Mat4& world) const {
  // The longest column is the largest scale: scales of 1, 2 and 3 turn a radius of 0.5 into 1.5.
  const float scale = std::sqrt(
      std::max({glm::dot(world[0], world[0]), glm::dot(world[1], world[1]), glm::dot(world[2], world[2])}));
  return Volume::Ball(Vec3(world * Vec4(center_, 1)), radius_ * scale);
}

}  // namespace engine
