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
  // The thing's box, in its own space.
  const Rect& Frame() const { return frame_; }
  // In that space, too: the frame, and what lies on it of an awning, the title's board and the cross. Nothing
  // when it has no frame, or is on its way.
  const std::vector<SkinPart>& Parts() const { return parts_; }
  // In the thing's own space, to which the painter has been set.
  void Paint(Painter& painter, const PictureFill& fill = {}) const;
  void PaintContents(Painter& painter) const;

 private:
  // Returns the same parts, each in its own space.
  std::vector<SkinPart> TakeParts(Object& thing);

  gl::Framebuffer contents_;
  std::vector<SkinPart> parts_;
  Rect frame_, place_;
};

}  // namespace engine
