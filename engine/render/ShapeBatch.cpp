/*
 * Collects shapes and paints them with as few draw calls as their order allows. Add gathers shapes
 * while texture and window stay the same, and Flush paints them all as instances of one
 * four-cornered strip. PaintOn has to name a target before shapes are added, and calling it again
 * paints what is still waiting on the old one. Target and textures are kept as pointers, so they
 * must live until then.
 */
#include "engine/render/ShapeBatch.h"

#include <epoxy/gl.h>

#include <glm/gtc/constants.hpp>

#include "engine/render/PainterShader.h"

namespace engine {

void Shape::SetColors(Color topColor, Color bottomColor, float alpha) {
  const auto store = [&](uint8_t out[4], Color color) {
    // The added half rounds to the nearest byte: 0.5 becomes 128, and 1 becomes 255.5, which is
    // cut to 255.
    const Vec4 bytes = glm::clamp(Vec4(color.r, color.g, color.b, color.a * alpha), 0.f, 1.f) * 255.f + 0.5f;
    for (int i = 0; i < 4; ++i) out[i] = static_cast<uint8_t>(bytes[i]);
  };
  store(top, topColor);
  store(bottom, bottomColor);
}

void Shape::Slice(Vec2 pivot, float start, float length, Vec2 stretch) {
  if (length >= 1) return;
  const auto direction = [&](float turns) {
    const float angle = turns * glm::two_pi<float>();
    return glm::normalize(Vec2(std::sin(angle), std::cos(angle)) * stretch);
  };
  const Vec2 from = direction(start), to = direction(start + length);
  const Vec2 before(-from.y, from.x), behind(to.y, -to.x);
  sides = Vec4(before, behind);
  // Both normals point out of the slice. From 0 to a quarter turn they are (-1, 0) and (0, -1),
  // which leaves the corner where x and y are positive. Up to half a turn, a point must lie within
  // both edges; in a longer slice one is enough, and the last number tells which.
  cut = {glm::dot(pivot, before), glm::dot(pivot, behind), length <= 0.5f ? 1 : 0};
}

ShapeBatch::ShapeBatch() : program_("painter", kPainterVertex, kPainterFragment) {
  using Type = gl::Attribute::Type;
  buffer_.WriteBytes(nullptr, 0);
  input_.Attach(buffer_, sizeof(Shape),
                {{0, 4, Type::Float, offsetof(Shape, center)},
                 {1, 4, Type::Float, offsetof(Shape, right)},
                 {2, 4, Type::Float, offsetof(Shape, corners)},
                 {3, 4, Type::Float, offsetof(Shape, low)},
                 {4, 4, Type::Float, offsetof(Shape, clipCenter)},
                 {5, 4, Type::Float, offsetof(Shape, clipRadius)},
                 {6, 4, Type::Float, offsetof(Shape, sides)},
                 {7, 3, Type::Float, offsetof(Shape, cut)},
                 {8, 4, Type::Fraction, offsetof(Shape, top)},
                 {9, 4, Type::Fraction, offsetof(Shape, bottom)},
                 {10, 4, Type::Float, offsetof(Shape, softEdges)},
                 {11, 4, Type::Float, offsetof(Shape, softWithin)}},
                true);
}

void ShapeBatch::PaintOn(const gl::Framebuffer* target) {
  Flush();
  // Counting starts anew only when there was no target before, so a change from one target to
  // another adds up.
  if (!target_) shapeCount_ = batchCount_ = 0;
  target_ = target;
}

void ShapeBatch::Add(const Shape& shape, const gl::Texture& texture, const Rect& window) {
  if (&texture != texture_ || window != window_) {
    // Must come before the new texture and window are stored, as the waiting shapes need the old
    // ones.
    Flush();
    texture_ = &texture;
    window_ = window;
  }
  shapes_.push_back(shape);
  ++shapeCount_;
}

void ShapeBatch::Flush() {
  if (shapes_.empty()) return;
  target_->Bind();
  const Vec2 size(target_->Size());
  // Rounds the edges and not the width, so that windows side by side neither overlap nor leave a
  // gap.
  const IVec2 low(glm::round(Vec2(window_.x, window_.y))),
      high(glm::round(Vec2(window_.Right(), window_.Top())));
  glEnable(GL_SCISSOR_TEST);
  glScissor(low.x, low.y, high.x - low.x, high.y - low.y);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  // Takes the shader's colours as already multiplied by their alpha.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  texture_->Bind(0);
  program_.Use();
  program_.Set("screen", size);
  buffer_.Write(std::span<const Shape>(shapes_));
  input_.Bind();
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, static_cast<GLsizei>(shapes_.size()));
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_BLEND);
  ++batchCount_;
  shapes_.clear();
}

}  // namespace engine
