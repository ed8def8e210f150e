// Draws what lies over the scene without being part of it: marks on the ground, lines and dots.
#pragma once
#include "engine/render/Eye.h"
#include "engine/render/RenderWorld.h"
#include "engine/render/Shaders.h"

namespace engine {

class AccentDrawer {
 public:
  // Blending and the depth test must be on. `defines` choose the programs.
  void DrawMarks(Shaders& shaders, const std::vector<Mark>& marks, std::string_view defines);
  void DrawLines(Shaders& shaders, const std::vector<Line>& lines, const Eye& eye, std::string_view defines);
  void DrawDots(Shaders& shaders, const RenderWorld& world, const Eye& eye, std::string_view defines);

 private:
  struct Shelf {
    gl::Buffer buffer;
    gl::VertexArray inputs;
  };
  Shelf marks_, lines_, dots_;
};

}  // namespace engine
