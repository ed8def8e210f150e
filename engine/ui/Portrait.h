// How a UI object looked at some moment, with all that stands out of it.
#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/ui/Visual.h"

namespace engine {

class Portrait {
 public:
  // False when nothing of the thing can be seen.
  bool Take(Object& thing);
  // In the thing's own space: as it was, or that part of its size, with `about` in its place.
  void Paint(Painter& painter, float part = 1, Vec2 about = Vec2(0), const PictureFill& fill = {}) const;

 private:
  gl::Framebuffer picture_;
  Rect place_;
};

}  // namespace engine
