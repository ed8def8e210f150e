// Hands shapes to the graphics card, as many at once as their order allows.
#pragma once
#include <cstdint>
#include <vector>

#include "engine/render/Gl.h"

namespace engine {

// A rounded box filled with a part of a texture, as the shader reads it. Lengths are in pixels.
struct Shape {
  static constexpr float kEverywhere = 1e5f;  // an edge that fills its box, a clip that hides nothing

  Vec2 center, half;
  Vec2 right{1, 0}, up{0, 1};
  Vec4 corners{0};  // radii, clockwise from the upper left
  Vec2 low, high;   // the part of the texture
  Vec2 clipCenter{0}, clipHalf{kEverywhere};
  float clipRadius = 0, edge = kEverywhere, softness = 1, grey = 0;
  Vec4 softEdges{0}, softWithin{0};  // left, lower, right and upper
  Vec4 sides{0};                     // see Slice
  Vec3 cut{kEverywhere, kEverywhere, 1};
  uint8_t top[4], bottom[4];  // colours

  void SetColors(Color top, Color bottom, float alpha);
  // Leaves only what lies between two directions from `pivot`. Angles in turns, clockwise from the top;
  // `stretch` bends them so that the corner of a wide box stays at an eighth of a turn.
  void Slice(Vec2 pivot, float start, float length, Vec2 stretch = Vec2(1));
};

class ShapeBatch {
 public:
  ShapeBatch();

  // What was added before is drawn where it belongs. Null: the last picture is done.
  void PaintOn(const gl::Framebuffer* target);
  // Only what lies in `window` is drawn, in whole pixels.
  void Add(const Shape& shape, const gl::Texture& texture, const Rect& window);
  // Draws what was added so far.
  void Flush();

  int ShapeCount() const { return shapeCount_; }
  int BatchCount() const { return batchCount_; }

 private:
  gl::Program program_;
  gl::Buffer buffer_;
  gl::VertexArray input_;

  const gl::Framebuffer* target_ = nullptr;
  std::vector<Shape> shapes_;  // all with this texture and window
  const gl::Texture* texture_ = nullptr;
  Rect window_;
  int shapeCount_ = 0, batchCount_ = 0;
};

}  // namespace engine
