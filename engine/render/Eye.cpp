/*
 * Converts between places in the world and places in the picture, for a perspective and an
 * orthographic eye. ToPicture and Through are opposite ways of the same geometry, and AreaOf
 * builds on ToPicture, so a change to one must be followed in the others and in ToClip.
 */
#include "engine/render/Eye.h"

#include <glm/gtc/matrix_transform.hpp>

namespace engine {

Mat4 Eye::ToClip(float aspect) const {
  // The inverse of the eye's own placement: first the shift back, then the turn back. The
  // conjugate undoes a rotation only while the quaternion has length 1.
  const Mat4 toEye = glm::translate(glm::mat4_cast(glm::conjugate(rotation)), -position);
  const Mat4 lens = orthographic
                        ? glm::orthoLH_NO(-halfHeight * aspect, halfHeight * aspect, -halfHeight, halfHeight,
                                          nearest, farthest)
                        : glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearest, farthest);
  return lens * toEye;
}

Vec3 Eye::ToPicture(Vec3 world, float aspect) const {
  const Vec3 seen = glm::conjugate(rotation) * (world - position);
  // Half of what is seen from bottom to top at that depth: 60 degrees and a depth of 10 give about
  // 5.77, so a point 5.77 above the axis lands at y = 1. Without the absolute value, points behind
  // the eye would come out mirrored.
  const float height = orthographic ? halfHeight : std::abs(seen.z) * std::tan(glm::radians(fieldOfView) / 2);
  const float scale = 0.5f / std::max(height, 1e-6f);
  return {0.5f + seen.x * scale / aspect, 0.5f + seen.y * scale, seen.z};
}

Ray Eye::Through(Vec2 picture, float aspect) const {
  const Vec2 offset = (picture * 2.f - 1.f) * Vec2(aspect, 1);
  if (orthographic) return {position + rotation * Vec3(offset * halfHeight, 0), Forward()};
  const float slope = std::tan(glm::radians(fieldOfView) / 2);
  return {position, glm::normalize(rotation * Vec3(offset * slope, 1))};
}

float Eye::PartOfHeight(Vec3 place, float size) const {
  if (orthographic) return size / (2 * halfHeight);
  const float distance = std::max(glm::distance(place, position), nearest);
  return size / (2 * distance * std::tan(glm::radians(fieldOfView) / 2));
}

Rect Eye::AreaOf(const Bounds& box, float aspect) const {
  Vec2 low(1), high(0);
  // The three lowest bits of i choose the corner: 5 takes the greatest x, the least y and the
  // greatest z.
  for (int i = 0; i < 8; ++i) {
    const Vec3 corner(i & 1 ? box.max.x : box.min.x, i & 2 ? box.max.y : box.min.y,
                      i & 4 ? box.max.z : box.min.z);
    const Vec3 seen = ToPicture(corner, aspect);
    // A corner this near or behind the eye has no useful place in the picture, so the whole
    // picture is the answer.
    if (seen.z < nearest) return {0, 0, 1, 1};
    low = glm::min(low, Vec2(seen)), high = glm::max(high, Vec2(seen));
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

}  // namespace engine
