#include "engine/render/LampMap.h"

#include <epoxy/gl.h>

namespace engine {

Vec4 LampMap::AreaRound(Vec3 focus) {
  // In whole steps, so that the light doesn't flicker when the eye moves.
  const Vec2 corner = glm::floor(Vec2(focus.x, focus.z) / 4.f) * 4.f - kAcross / 2;
  return Vec4(corner, 1 / kAcross, 1 / kAcross);
}

void LampMap::Draw(Shaders& shaders, const std::vector<Lamp>& lamps) {
  if (!target_) target_ = gl::Framebuffer({256, 256}, gl::Format::Rgba16F);
  target_.Bind();
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  if (lamps.empty()) return;
  buffer_.Write(std::span<const Lamp>(lamps));
  using enum gl::Attribute::Type;
  inputs_.Attach(buffer_, sizeof(Lamp),
                 {{0, 4, Float, offsetof(Lamp, position)}, {1, 1, Float, offsetof(Lamp, strength)}}, true);
  shaders.Use("lamp");
  glEnable(GL_BLEND);
  glBlendFunc(GL_ONE, GL_ONE);
  glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(lamps.size()));
  glDisable(GL_BLEND);
}

}  // namespace engine
