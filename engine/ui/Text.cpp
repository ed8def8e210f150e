#include "engine/ui/Text.h"

#include "engine/ui/View.h"

namespace engine {

WIDGET(Text)

void Text::Set(std::string value) {
  if (value == text) return;
  text = std::move(value);
  Fit();
}

const TextLayout& Text::Layout() const {
  const Vec2 size = GetBox().Size();
  const Made now{text, font, minFont, size, align.x, bold, wrap, ellipsis, maxLines};
  if (now == made_) return layout_;
  made_ = now;
  TextStyle style;
  style.size = font;
  style.minSize = minFont;
  style.weight = bold ? FontWeight::ExtraBold : FontWeight::Bold;
  style.align = align.x < 0.25f ? TextAlign::Left : align.x > 0.75f ? TextAlign::Right : TextAlign::Center;
  style.overflow = ellipsis ? TextOverflow::Ellipsis : TextOverflow::Show;
  style.wrap = wrap;
  style.maxLines = maxLines;
  layout_ = TextLayout(text, style, {fitWidth ? 0 : size.x, fitHeight ? 0 : size.y});
  return layout_;
}

void Text::Fit() {
  if (!fitWidth && !fitHeight) return;
  const Vec2 needed = Layout().Size();
  Vec2 size = GetBox().Size();
  if (fitWidth) size.x = std::ceil(needed.x);
  if (fitHeight) size.y = std::ceil(needed.y);
  GetBox().SetSize(size);
}

Vec2 Text::Corner(const TextLayout& layout) const {
  const Rect area = GetBox().Local();
  // With a free width the lines are aligned among themselves, and the box is as wide as they are.
  return {area.x, area.Top() - std::max(0.f, area.height - layout.Size().y) * (1 - align.y)};
}

std::string_view Text::LinkAt(Vec2 windowPoint) const {
  const TextLayout& layout = Layout();
  return layout.LinkAt(Vec2(object->ToLocal({windowPoint, 0})) - Corner(layout));
}

void Text::Paint(Painter& painter) {
  Fit();
  const TextLayout& layout = Layout();
  painter.Text(layout, Corner(layout), {color, outlineColor, outline, outline / 2});
}

}  // namespace engine
