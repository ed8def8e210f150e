// The light of all lamps near the view, as a map that every surface looks itself up in: a hundred lamps cost
// no more than one.
#pragma once
#include "engine/render/RenderWorld.h"
#include "engine/render/Shaders.h"

namespace engine {

class LampMap {
 public:
  static constexpr float kAcross = 160;  // units

  // The map's lower corner and one divided by its size, for a view that looks at that place.
  static Vec4 AreaRound(Vec3 focus);
  // The frame's data must be on the card.
  void Draw(Shaders& shaders, const std::vector<Lamp>& lamps);
  const gl::Texture& Map() const { return target_.Color(); }

 private:
  gl::Framebuffer target_;
  gl::Buffer buffer_;
  gl::VertexArray inputs_;
};

}  // namespace engine
