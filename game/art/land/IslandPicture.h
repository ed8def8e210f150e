// Fills its box with a picture of an island. It is drawn once, when it is first seen.
#pragma once
#include "engine/render/Gl.h"
#include "engine/ui/Visual.h"
#include "game/art/land/SampleIsland.h"

namespace game {

class IslandPicture : public engine::Visual {
 public:
  explicit IslandPicture(void (*build)(engine::RenderWorld&) = BuildSampleIsland) : build_(build) {}
  IslandPicture(const IslandPicture& other) : Visual(other), build_(other.build_) {}

  void Paint(engine::Painter& painter) override;

 private:
  void (*build_)(engine::RenderWorld& world);
  engine::gl::Framebuffer picture_;
};

}  // namespace game
