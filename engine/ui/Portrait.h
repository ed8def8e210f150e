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
  using Move = std::function<Vec2(Vec2)>;

  // False when nothing of the thing can be seen.
  bool Take(Object& thing);
  // In the thing's own space, to which the painter has been set.
  void Paint(Painter& painter) const;
  // Without those parts, in the place that `move` brings it to.
  void PaintContents(Painter& painter, const Move& move) const;
  // Into another space.
  void MoveTo(const Move& move);

  bool HasFrame() const { return !parts[0].style.empty(); }

  WindowParts parts;  // in that space, too

 private:
  gl::Framebuffer contents_;
  Rect place_;
};

}  // namespace engine
