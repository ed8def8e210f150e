// Blurs a picture: the island behind a window, the glow round what is bright.
#pragma once
#include <vector>

#include "engine/render/Gl.h"
#include "engine/render/Shaders.h"

namespace engine {

class Blur {
 public:
  // Each pass doubles how far the blur reaches. The result has half the source's size and is good until the
  // next call.
  const gl::Texture& Apply(Shaders& shaders, const gl::Texture& source, int passes = 4, float radius = 1);
  // The last one.
  const gl::Texture& Result() const { return levels_[0].Color(); }

 private:
  std::vector<gl::Framebuffer> levels_;
  gl::VertexArray none_;
};

}  // namespace engine
