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
  if (!sprite.empty()) {
    const float size = inside.height;
    if (text.empty()) return PaintIcon(painter, {inside.Center().x - size / 2, inside.y, size, size});
    PaintIcon(painter, {inside.x, inside.y, size, size});
    inside = {inside.x + size, inside.y, inside.width - size, size};
  }
  label_.Paint(painter, text, font, inside, look.TextOn(skin, state));
}

void Button::PaintIcon(Painter& painter, const Rect& area) const {
  if (sprite.starts_with("stroke/"))
    Run::Get<Skin>().Draw(painter, sprite, area);
  else
    painter.Picture(Run::Get<Pictures>().Find(sprite), area, {.grey = interactable ? 0.f : 1.f});
}

Visual::Hit Button::Test(Vec2 point) const {
  return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
}

void Button::OnPointerClick(const PointerEvent& event) {
  if (interactable && event.IsPrimary()) onClick.Raise();
}

}  // namespace engine
