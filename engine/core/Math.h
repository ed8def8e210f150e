// Vectors, colours and rectangles, shared by everything. World: x right, y up, z away; lengths in units.
#pragma once
#include <algorithm>
#include <cstdint>
#include <string_view>

#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>

namespace engine {

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;
using IVec2 = glm::ivec2;
using IVec3 = glm::ivec3;

// A rotation from its angles in degrees: about z, then x, then y, all axes being the parent's.
Quat FromEuler(Vec3 degrees);
// The same angles again, each from 0 up to 360.
Vec3 ToEuler(Quat rotation);

// Red, green, blue and alpha, each 0 to 1, as a painter names them (sRGB, not premultiplied).
struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  // Color::Hex(0xE8694A): the way the palette is written.
  static constexpr Color Hex(uint32_t rgb, float alpha = 1) {
    return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
  }
  // "#RRGGBB", "#RRGGBBAA" or the same without '#'. False, and out unchanged, for anything else.
  static bool Parse(std::string_view text, Color& out);

  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
  friend bool operator==(const Color&, const Color&) = default;
};

constexpr Color Lerp(Color a, Color b, float t) {
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}
constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// An axis-aligned rectangle by its lower corner and size. On screens and in the UI y grows upwards.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  float Right() const { return x + width; }
  float Top() const { return y + height; }
  Vec2 Center() const { return {x + width / 2, y + height / 2}; }
  Vec2 Size() const { return {width, height}; }
  bool Contains(Vec2 p) const { return p.x >= x && p.x < Right() && p.y >= y && p.y < Top(); }
  bool Overlaps(const Rect& o) const { return x < o.Right() && o.x < Right() && y < o.Top() && o.y < Top(); }
  Rect Intersect(const Rect& o) const {
    float left = std::max(x, o.x), low = std::max(y, o.y);
    return {left, low, std::max(0.f, std::min(Right(), o.Right()) - left),
            std::max(0.f, std::min(Top(), o.Top()) - low)};
  }
  // In another space, to which `move` brings its corners.
  template <class Move>
  Rect Moved(const Move& move) const {
    const Vec2 low(move(Vec2(x, y))), high(move(Vec2(Right(), Top())));
    return {low.x, low.y, high.x - low.x, high.y - low.y};
  }
  friend bool operator==(const Rect&, const Rect&) = default;
};

// An axis-aligned box by its corners.
struct Bounds {
  Vec3 min{0}, max{0};

  Vec3 Center() const { return (min + max) * 0.5f; }
  Vec3 Size() const { return max - min; }
  bool Contains(Vec3 p) const {
    return p.x >= min.x && p.y >= min.y && p.z >= min.z && p.x <= max.x && p.y <= max.y && p.z <= max.z;
  }
  bool Overlaps(const Bounds& o) const {
    return min.x <= o.max.x && o.min.x <= max.x && min.y <= o.max.y && o.min.y <= max.y && min.z <= o.max.z &&
           o.min.z <= max.z;
  }
  Bounds With(Vec3 p) const { return {glm::min(min, p), glm::max(max, p)}; }
  Bounds With(const Bounds& o) const { return {glm::min(min, o.min), glm::max(max, o.max)}; }
};

// The one way to cut a 64-bit number to 32 bits on purpose: keeps the low 32 bits.
constexpr int32_t Low32(int64_t value) { return static_cast<int32_t>(value); }

}  // namespace engine
