/*
 * Switches a value on and off by tap or by code, and lets a group keep to one choice. Set asks the
 * group first, which turns the others off, so their listeners hear of it before those of the new
 * one.
 */
#include "engine/ui/Toggle.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/render/Pictures.h"
#include "engine/ui/PictureAndWords.h"
#include "engine/ui/Skin.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(Toggle)
WIDGET(ToggleGroup)

void Toggle::OnEnable() { group_ = object->GetInParent<ToggleGroup>(); }

void Toggle::Set(bool on) {
  // The equality test comes first because asking the group already turns others off.
  if (on == isOn || (group_ && !group_->Changing(*this, on))) return;
  isOn = on;
  onChanged.Raise(on);
}

void Toggle::Choose() {
  // Without this, Set would return early for a toggle that is on. No "off" is told.
  isOn = false;
  Set(true);
}

void Toggle::Paint(Painter& painter) {
  const Skin& look = Run::Get<Skin>();
  const SkinState state{.disabled = !interactable, .selected = isOn};
  const Rect area = GetBox().Local();
  look.Draw(painter, skin, area, state);
  Rect room = look.ContentOf(skin, area, state);
  if (!sprite.empty()) {
    const PictureAndWords places(room, !text.empty());
    painter.Picture(Run::Get<Pictures>().Find(sprite), places.picture, {.grey = state.disabled ? 1.f : 0.f});
    room = places.words;
  }
  label_.Paint(painter, text, font, room, look.TextOn(skin, state));
}

Visual::Hit Toggle::Test(Vec2 point) const {
  return GetBox().Local().Contains(point) ? Hit::Caught : Hit::Through;
}

void Toggle::OnPointerUp(const PointerEvent& event) {
  if (!interactable || event.dragging) return;
  Tween::PunchScale(object, {0.08f, 0.08f, 0}, 0.2f, 1, {.unscaled = true});
  Run::Get<ToggleTaps>().onTap.Raise(*this);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (interactable) Set(!isOn);
}

bool ToggleGroup::Changing(Toggle& toggle, bool on) {
  if (!on) return mayBeNone;
  object->ForEach<Toggle>(
      [&](Toggle* other) {
        // Cleared directly, since Set would ask this group again and be refused unless mayBeNone.
        // Only those that were on tell it.
        if (other != &toggle && std::exchange(other->isOn, false)) other->onChanged.Raise(false);
        return true;
      },
      true);
  return true;
}

}  // namespace engine
