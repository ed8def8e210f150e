// How a UI object looked at some moment, with all that stands out of it. The parts that make it a window are
// kept apart from what is in it, so that they can stay where that goes.
#pragma once
#include "engine/render/Gl.h"
#include "engine/render/Painter.h"
#include "engine/ui/Skin.h"
#include "engine/ui/Visual.h"

namespace engine {

class Portrait {
 public:
  // False when nothing of the thing can be seen.
  bool Take(Object& thing);
  // In the thing's own space, to which the painter has been set.
  void Paint(Painter& painter, const PictureFill& fill = {}) const;
  void PaintContents(Painter& painter) const;

  WindowParts parts;  // in that space, too

 private:
  gl::Framebuffer contents_;
  Rect place_;
};

}  // namespace engine
