#include "engine/render/LampMap.h"

#include <epoxy/gl.h>

namespace engine {

namespace {

// From one side to the other: what throws shadows may be as thin as a fence's post, but shadows have soft
// edges.
constexpr int kHeightPixels = 1024, kLightPixels = 512;
constexpr float kHighest = 12;  // units above the ground; lamp.frag knows it as well
constexpr float kWallDetail = 0.1f;

}  // namespace

Vec4 LampMap::AreaRound(Vec3 focus, float distance) {
  // Large enough for the far corners of a wide window. In whole steps, so that the light doesn't flicker when
  // the eye moves, and in wide ones, so that the map serves for a while.
  const float across = 30 * std::clamp(std::ceil(distance / 16), 1.f, 13.f), step = across / 8;
  const Vec2 corner = glm::round(Vec2(focus.x, focus.z) / step) * step - across / 2;
  return Vec4(corner, 1 / across, 1 / across);
}

void LampMap::Draw(Shaders& shaders, const RenderWorld& world, Vec4 area, uint32_t layers) {
  if (!light_) {
    light_ = gl::Framebuffer(IVec2(kLightPixels), gl::Format::Rgba16F);
    heights_ = gl::Framebuffer(IVec2(kHeightPixels), {}, gl::Format::Depth);
  }
  const bool moved = area != area_ || world.version_ != version_;
  if (!moved && std::ranges::equal(lamps_, world.lamps, &Lamp::ShinesLike)) return;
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
  glEnable(GL_SCISSOR_TEST);  // the outermost pixels stay dark, as all places beyond the map look like them
  glScissor(1, 1, kLightPixels - 2, kLightPixels - 2);
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(lamps_.size()));
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_BLEND);
  glEnable(GL_DEPTH_TEST);
  glEnable(GL_CULL_FACE);
}

void LampMap::DrawHeights(Shaders& shaders, const RenderWorld& world, uint32_t layers) {
  const float half = 0.5f / area_.z;
  const Eye above{.position = Vec3(area_.x + half, kHighest, area_.y + half),
                  .rotation = glm::angleAxis(glm::radians(90.f), Vec3(1, 0, 0)),
                  .orthographic = true,
                  .halfHeight = half,
                  .nearest = 0,
                  .farthest = kHighest};
  walls_.Gather(world, above.ToClip(1), above,
                {.layers = layers, .detail = kWallDetail, .shadowsOnly = true, .smallest = kSmallest});
  heights_.Bind();
  glClear(GL_DEPTH_BUFFER_BIT);
  shaders.Use("shadow", "#define SOLID\n").Set("toMap", above.ToClip(1));
  walls_.DrawOpaque();
}

}  // namespace engine
