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
  // The thing's box, in its own space.
  const Rect& Frame() const { return frame_; }
  // Stretched until that box lies there.
  void Paint(Painter& painter, const Rect& frame, const PictureFill& fill = {}) const;

 private:
  gl::Framebuffer picture_;
  Rect frame_, place_;
};

}  // namespace engine
