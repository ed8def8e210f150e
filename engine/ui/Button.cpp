#include "engine/ui/Button.h"

#include "engine/core/Run.h"
#include "engine/ui/Skin.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(Button)

void Button::Paint(Painter& painter) {
  const Skin& look = Run::Get<Skin>();
  const SkinState state{.hover = hovered_, .pressed = pressed_, .disabled = !interactable};
  const Rect area = GetBox().Local();
  Rect inside = area;
  if (!skin.empty()) {
    look.Draw(painter, skin, area, state);
    inside = look.ContentOf(skin, area, state);
  }
  Rect icon{inside.x, inside.y, inside.height, inside.height};
  if (text.empty()) icon.x = inside.Center().x - icon.width / 2;
  if (!sprite.empty()) {
    painter.Picture(Run::Get<Pictures>().Find(sprite), icon, {.grey = interactable ? 0.f : 1.f});
    if (text.empty()) return;
    inside = {icon.Right(), inside.y, inside.width - icon.width, inside.height};
  }
  if (text.empty()) return;
  TextStyle style;
  style.size = font;
  style.minSize = 20;
  style.align = TextAlign::Center;
  style.overflow = TextOverflow::Ellipsis;
  style.maxLines = 1;
  const TextLayout layout(text, style, inside.Size());
  painter.Text(layout, {inside.x, inside.Top() - (inside.height - layout.Size().y) / 2},
               look.TextOn(skin, state));
}

Visual::Hit Button::Test(Vec2 point) const {
  return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
}

void Button::OnPointerClick(const PointerEvent& event) {
  if (interactable && event.IsPrimary()) onClick.Raise();
}

}  // namespace engine
