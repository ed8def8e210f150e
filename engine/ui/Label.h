// A line of text on a button or a bar.
#pragma once
#include "engine/render/Painter.h"

namespace engine {

class Label {
 public:
  // In the middle of the area, smaller where it doesn't fit.
  void Paint(Painter& painter, const std::string& text, float size, const Rect& area, const TextLook& look);

 private:
  std::string text_;
  float size_ = 0;
  Vec2 room_{0};
  TextLayout layout_;  // of the three above
};

}  // namespace engine
