// Fills its box with a picture of a scene that is nowhere else. It is drawn when it is first seen, and again
// when it is told that something has changed.
#pragma once
#include "engine/render/Gl.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Visual.h"

namespace game {

class StillPicture : public engine::Visual {
 public:
  StillPicture() = default;
  StillPicture(const StillPicture& other) : Visual(other) {}

  void Paint(engine::Painter& painter) override;

 protected:
  // Fills an empty world, and says how it is seen.
  virtual engine::Shot Arrange(engine::RenderWorld& world) = 0;
  void DrawAnew() { picture_ = {}, scene_ = {}; }

 private:
  struct Scene {
    engine::RenderWorld world;
    engine::Shot shot;
  };
  std::unique_ptr<Scene> scene_;  // until it is drawn
  engine::gl::Framebuffer picture_;
};

}  // namespace game
