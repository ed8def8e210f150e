/*
 * Centers one line of text in an area and lays it out anew only when the text, size or room
 * differs from last time.
 */
#include "engine/ui/Label.h"

namespace engine {

void Label::Paint(Painter& painter, const std::string& text, float size, const Rect& area,
                  const TextLook& look) {
  if (text.empty()) return;
  if (text != text_ || size != size_ || area.Size() != room_) {
    text_ = text;
    size_ = size;
    room_ = area.Size();
    TextStyle style;
    style.size = size;
    style.minSize = kSmallestText;
    style.align = TextAlign::Center;
    style.overflow = TextOverflow::Ellipsis;
    style.maxLines = 1;
    layout_ = TextLayout(text, style, room_);
  }
  // Half of the height left over goes above the line.
  painter.Text(layout_, {area.x, area.Top() - (area.height - layout_.Size().y) / 2}, look);
}

}  // namespace engine
