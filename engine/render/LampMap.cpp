#include "engine/render/LampMap.h"

#include <epoxy/gl.h>

namespace engine {

namespace {

constexpr float kAcross = 160;  // units
constexpr int kPixels = 512;    // from one side to the other
constexpr float kHighest = 12;  // units above the ground; lamp.frag knows it as well
constexpr float kSmallest = 2;  // the radius of what throws shadows
constexpr float kWallDetail = 0.1f;

}  // namespace

Vec4 LampMap::AreaRound(Vec3 focus) {
  // In whole steps, so that the light doesn't flicker when the eye moves, and in wide ones, so that the map
  // serves for a while.
  constexpr float kStep = 20;
  const Vec2 corner = glm::round(Vec2(focus.x, focus.z) / kStep) * kStep - kAcross / 2;
  return Vec4(corner, 1 / kAcross, 1 / kAcross);
}

void LampMap::Draw(Shaders& shaders, const RenderWorld& world, Vec4 area, uint32_t layers) {
  if (!light_) {
    light_ = gl::Framebuffer(IVec2(kPixels), gl::Format::Rgba16F);
    heights_ = gl::Framebuffer(IVec2(kPixels), {}, gl::Format::Depth);
  }
  const bool moved = area != area_ || world.version_ != version_;
  if (!moved && lamps_ == world.lamps) return;
  area_ = area;
  version_ = world.version_;
  lamps_ = world.lamps;
  if (moved) DrawHeights(shaders, world, layers);

  light_.Clear();
  if (lamps_.empty()) return;
  buffer_.Write(std::span<const Lamp>(lamps_));
  using enum gl::Attribute::Type;
  inputs_.Attach(buffer_, sizeof(Lamp),
                 {{0, 4, Float, offsetof(Lamp, position)}, {1, 1, Float, offsetof(Lamp, strength)}}, true);
  heights_.Depth().Bind(Shaders::Own);
  shaders.Use("lamp").Set("heightMap", Shaders::Own);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE);
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(lamps_.size()));
  glDisable(GL_BLEND);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
}

void LampMap::DrawHeights(Shaders& shaders, const RenderWorld& world, uint32_t layers) {
  const Eye above{.position = Vec3(area_.x + kAcross / 2, kHighest, area_.y + kAcross / 2),
                  .rotation = glm::angleAxis(glm::radians(90.f), Vec3(1, 0, 0)),
                  .orthographic = true,
                  .halfHeight = kAcross / 2,
                  .nearest = 0,
                  .farthest = kHighest};
  walls_.Gather(world, above.ToClip(1), above,
                {.layers = layers, .detail = kWallDetail, .shadowsOnly = true, .smallest = kSmallest});
  heights_.Bind();
  glClear(GL_DEPTH_BUFFER_BIT);
  shaders.Use("shadow").Set("toMap", above.ToClip(1));
  walls_.DrawOpaque();
}

}  // namespace engine
