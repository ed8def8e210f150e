/*
 * Tests a ray against the drawables of an object and those below it, by their meshes or by a loose
 * outline round them all.
 */
#include "engine/stage/MeetShape.h"

#include <array>

#include "engine/render/Mesh.h"
#include "engine/stage/Drawable.h"

namespace engine {

float MeetShape(const Object& seen, const Ray& ray) {
  float nearest = -1;
  seen.ForEach<Drawable>([&](const Drawable* part) {
    const float distance = part->DistanceAlong(ray);
    // The negative start means nothing was met yet, so the first hit counts whatever its distance.
    if (distance >= 0 && (nearest < 0 || distance < nearest)) nearest = distance;
    return true;
  });
  return nearest;
}

// Outside of the line there is a direction in which nothing of it lies.
bool MeetsOutline(const Object& seen, const Ray& ray, float beside) {
  constexpr int kDirections = 16;
  const Vec3 right = glm::normalize(glm::cross(ray.direction, Vec3(0, 1, 0))),
             up = glm::cross(right, ray.direction);
  std::array<Vec3, kDirections> directions;
  for (int i = 0; i < kDirections; ++i) {
    const float angle = glm::two_pi<float>() * float(i) / kDirections;
    // Sixteen directions square to the ray, 22.5 degrees apart; depth along the ray therefore
    // drops out of the products below.
    directions[size_t(i)] = right * std::cos(angle) + up * std::sin(angle);
  }
  std::array<float, kDirections> reach;
  reach.fill(-INFINITY);
  seen.ForEach<Drawable>([&](const Drawable* part) {
    if (!part->GetMesh()) return true;
    const Mat4 place = part->object->WorldMatrix();
    for (const Vec3 corner : part->GetMesh()->Corners()) {
      const Vec3 way = Vec3(place * Vec4(corner, 1)) - ray.origin;
      for (size_t i = 0; i < kDirections; ++i) reach[i] = std::max(reach[i], glm::dot(way, directions[i]));
    }
    return true;
  });
  // A negative reach means that everything lies on the other side of the ray. With a beside of 2,
  // a least reach of -1.5 still meets and -3 misses. Without a mesh it stays at minus infinity and
  // misses.
  return std::ranges::min(reach) >= -beside;
}

}  // namespace engine
