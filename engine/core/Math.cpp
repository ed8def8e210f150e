/*
 * Converts between quaternions and angles in degrees, and reads colors from hexadecimal text. The
 * angles turn about z first, then x, then y, and ToEuler takes the matrix apart by that same
 * order.
 */
#include "engine/core/Math.h"

#include <charconv>

namespace engine {

Quat FromEuler(Vec3 degrees) {
  const Vec3 angles = glm::radians(degrees);
  return glm::angleAxis(angles.y, Vec3(0, 1, 0)) * glm::angleAxis(angles.x, Vec3(1, 0, 0)) *
         glm::angleAxis(angles.z, Vec3(0, 0, 1));
}

Vec3 ToEuler(Quat rotation) {
  const glm::mat3 m = glm::mat3_cast(rotation);
  // Rounding can lead slightly beyond 1, where asin gives NaN.
  const float sine = glm::clamp(-m[2][1], -1.f, 1.f);
  Vec3 angles(std::asin(sine), 0, 0);
  if (std::abs(sine) < 0.99999f) {
    angles.y = std::atan2(m[2][0], m[2][2]);
    angles.z = std::atan2(m[0][1], m[1][1]);
  } else {  // looking straight up or down, turns about y and z are the same
    angles.y = std::atan2(-m[0][2], m[0][0]);
  }
  angles = glm::degrees(angles);
  for (int i = 0; i < 3; ++i) {
    // Without this, -0.00001 would become almost 360 instead of 0.
    if (std::abs(angles[i]) < 1e-4f) angles[i] = 0;
    if (angles[i] < 0) angles[i] += 360;
  }
  return angles;
}

bool Color::Parse(std::string_view text, Color& out) {
  if (!text.empty() && text.front() == '#') text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return false;
  uint32_t bits = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
  // Parsing stops at the first character that is no digit, so "12x456" is caught by its end. On
  // failure out stays as it was.
  if (error != std::errc() || end != text.data() + text.size()) return false;
  out = text.size() == 6 ? Hex(bits) : Hex(bits >> 8, float(bits & 255) / 255);
  return true;
}

}  // namespace engine
