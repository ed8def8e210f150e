/*
 * Turns window pixels into rays and places in the world, and back. Both ways go through Pixels and
 * GetEye, so they agree on viewport and aspect. Enabled cameras stand in the stage's list, which
 * it draws from front to back of the list.
 */
#include "engine/stage/Camera.h"

#include "engine/core/Run.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Canvas.h"

namespace engine {

void Camera::OnEnable() {
  std::vector<Camera*>& cameras = Run::Get<Stage>().cameras_;
  // Keeps the list sorted by order_; among equals the newcomer goes last and is drawn over the
  // others.
  cameras.insert(std::ranges::upper_bound(cameras, order_, {}, &Camera::order_), this);
}

void Camera::OnDisable() {
  if (Stage* stage = Run::Find<Stage>()) std::erase(stage->cameras_, this);
}

Eye Camera::GetEye() const {
  return {.position = object->Position(),
          .rotation = object->Rotation(),
          .orthographic = orthographic,
          .fieldOfView = fieldOfView,
          .halfHeight = halfHeight,
          .nearest = nearest,
          .farthest = farthest};
}

Rect Camera::Pixels() const {
  const Vec2 window = Run::Get<Canvases>().Window();
  return {viewport.x * window.x, viewport.y * window.y, viewport.width * window.x,
          viewport.height * window.y};
}

Ray Camera::RayThrough(Vec2 windowPoint) const {
  // With a viewport from 500 to 1000 pixels across, a window x of 750 becomes 0.5.
  const Rect pixels = Pixels();
  return GetEye().Through((windowPoint - Vec2(pixels.x, pixels.y)) / pixels.Size(),
                          pixels.width / pixels.height);
}

Vec3 Camera::ToWindow(Vec3 world) const {
  const Rect pixels = Pixels();
  const Vec3 seen = GetEye().ToPicture(world, pixels.width / pixels.height);
  return {Vec2(pixels.x, pixels.y) + Vec2(seen) * pixels.Size(), seen.z};
}

Vec3 Camera::ToWorld(Vec3 windowPointAndDistance) const {
  const Ray ray = RayThrough(Vec2(windowPointAndDistance));
  const Vec3 from = ray.origin - object->Position();
  const Vec3 forward = object->Forward();
  // The distance is measured along the view, not along the ray: where the two directions have a
  // dot product of 0.5, a depth of 10 from the camera needs 20 along the ray. The lower limit
  // keeps the divisor from being zero.
  return ray.origin + ray.direction * ((windowPointAndDistance.z - glm::dot(from, forward)) /
                                       std::max(glm::dot(ray.direction, forward), 1e-6f));
}

}  // namespace engine
