#include "engine/ui/Text.h"

#include "engine/core/Run.h"
#include "engine/ui/Gradient.h"
#include "engine/ui/Skin.h"
#include "engine/ui/View.h"

namespace engine {

// In a template, a title that isn't a part of its view.
struct TitleText final : Text {};

WIDGET(Text)
WIDGET(TitleText)

void Text::Set(Phrase value) {
  const bool differs = value != text;
  text = std::move(value);
  if (differs) Fit();
}

const TextLayout& Text::Layout() const {
  const Vec2 size = Area().Size();
  const Made now{text, font, size, align.x, bold, wrap, ellipsis, maxLines, maxWidth, wordSpace, lineSpace};
  if (now == made_) return layout_;
  made_ = now;
  TextStyle style;
  style.size = font;
  style.minSize = kSmallestText;
  style.weight = bold ? FontWeight::ExtraBold : FontWeight::Bold;
  style.align = align.x < 0.25f ? TextAlign::Left : align.x > 0.75f ? TextAlign::Right : TextAlign::Center;
  style.overflow = ellipsis ? TextOverflow::Ellipsis : TextOverflow::Show;
  style.wrap = wrap;
  style.maxLines = maxLines;
  style.letterSpacing = wordSpace;
  style.lineHeight += lineSpace / std::max(font, 1.f);
  const float height = fitHeight ? 0 : size.y;
  layout_ = TextLayout(text, style, {fitWidth ? 0 : size.x, height});
  if (fitWidth && maxWidth > 0 && layout_.Size().x > maxWidth) {
    // The lines are aligned within the longest of them.
    const float longest = TextLayout(text, style, {maxWidth, height}).Size().x;
    layout_ = TextLayout(text, style, {longest, height});
  }
  return layout_;
}

void Text::Fit() {
  if (!fitWidth && !fitHeight) return;
  const Vec2 needed = Layout().Size();
  Vec2 size = GetBox().Size();
  const Vec2 edges = size - Area().Size();
  if (fitWidth) size.x = std::ceil(needed.x + edges.x);
  if (fitHeight) size.y = std::ceil(needed.y + edges.y);
  GetBox().SetSize(size);
}

Rect Text::Area() const {
  const Rect all = GetBox().Local();
  return skin.empty() ? all : Run::Get<Skin>().ContentOf(skin, all);
}

// The text's own colours where it has any, else those that the skin wants.
TextLook Text::Look() const {
  if (skin.empty() || color != palette::Ink || outline > 0)
    return {color, outlineColor, outline, outline / 2};
  return Run::Get<Skin>().TextOn(skin);
}

Vec2 Text::Corner(const TextLayout& layout) const {
  const Rect area = Area();
  // What is too high begins at the top, with its air outside.
  const float free = std::max(-layout.Air(), area.height - layout.Size().y);
  // With a free width the lines are aligned among themselves, and the box is as wide as they are.
  return {area.x, area.Top() - free * (1 - align.y)};
}

std::string_view Text::LinkAt(Vec2 windowPoint) const {
  const TextLayout& layout = Layout();
  return layout.LinkAt(Vec2(object->ToLocal({windowPoint, 0})) - Corner(layout));
}

void Text::Paint(Painter& painter) {
  Fit();
  if (!skin.empty()) Run::Get<Skin>().Draw(painter, skin, GetBox().Local());
  const TextLayout& layout = Layout();
  const Vec2 corner = Corner(layout), size = layout.Size();
  const Gradient::Scope gradient(*object, painter, {corner.x, corner.y - size.y, size.x, size.y});
  painter.Text(layout, corner, Look());
}

}  // namespace engine
