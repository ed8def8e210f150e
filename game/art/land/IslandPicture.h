// Fills its box with a picture of a flourishing island. It is drawn once, when it is first seen.
#pragma once
#include "engine/render/Gl.h"
#include "engine/ui/Visual.h"

namespace game {

class IslandPicture : public engine::Visual {
 public:
  IslandPicture() = default;
  IslandPicture(const IslandPicture& other) : Visual(other) {}

  void Paint(engine::Painter& painter) override;

 private:
  engine::gl::Framebuffer picture_;
};

}  // namespace game
