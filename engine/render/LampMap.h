// The light of all lamps near the view, as a map that every surface looks itself up in: a hundred lamps cost
// no more than one. Whatever stands still throws shadows in it, from houses down to posts.
#pragma once
#include "engine/render/InstanceDrawer.h"
#include "engine/render/Shaders.h"

namespace engine {

class LampMap {
 public:
  static constexpr float kSmallest = 0.6f;  // the radius of what throws shadows
  static constexpr float kLit = 0.8f;       // the part of a lamp's reach in which its light is seen
  // The map's lower corner and one divided by its size, for a view that looks at that place from so far away.
  static Vec4 AreaRound(Vec3 focus, float distance);
  // The frame's data must be on the card, with that area. `world` is the same in all calls.
  void Draw(Shaders& shaders, const RenderWorld& world, Vec4 area, uint32_t layers);
  const gl::Texture& Map() const { return light_.Color(); }

 private:
  void DrawHeights(Shaders& shaders, const RenderWorld& world, uint32_t layers);

  gl::Framebuffer light_;
  gl::Framebuffer heights_;  // seen from above
  InstanceDrawer walls_;
  gl::Buffer buffer_;
  gl::VertexArray inputs_;
  // What the map shows.
  Vec4 area_{0};
  uint32_t version_ = 0;  // of the world
  std::vector<Lamp> lamps_;
};

}  // namespace engine
