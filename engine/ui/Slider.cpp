/*
 * Turns presses and drags into a value between min and max, and paints it as a share of the skin.
 * Pointer events go through Follow to Set, which raises onChanged.
 */
#include "engine/ui/Slider.h"

#include "engine/core/Run.h"
#include "engine/render/Painter.h"
#include "engine/render/Palette.h"
#include "engine/ui/Skin.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(Slider)

void Slider::Set(float newValue) {
  // The inner max keeps the bounds in order, which std::clamp needs: a max below min gives min.
  newValue = std::clamp(whole ? std::round(newValue) : newValue, min, std::max(min, max));
  if (newValue == value) return;
  value = newValue;
  onChanged.Raise(value);
}

void Slider::Follow(const PointerEvent& event) {
  if (!interactable) return;
  const Rect area = GetBox().Local();
  // With min 0 and max 10, a touch at 50 of 200 is share 0.25 and value 2.5.
  const float share = (object->ToLocal({event.position, 0}).x - area.x) / std::max(area.width, 1.f);
  Set(min + std::clamp(share, 0.f, 1.f) * (max - min));
}

void Slider::Paint(Painter& painter) {
  const Skin& look = Run::Get<Skin>();
  const SkinState state{.amount = Share()};
  const Rect area = GetBox().Local();
  look.Draw(painter, skin, area, state);
  constexpr float kLine = 4;
  for (int i = 1; i < shares; ++i)
    painter.Box({area.x + area.width * float(i) / float(shares) - kLine / 2, area.y, kLine, area.height}, 0,
                palette::IdleEdge);
  label_.Paint(painter, text, font, area, look.TextOn(skin, state));
}

Visual::Hit Slider::Test(Vec2 point) const {
  return interactable && GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
}

}  // namespace engine
