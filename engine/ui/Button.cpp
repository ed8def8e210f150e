#include "engine/ui/Button.h"

#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "engine/ui/PictureAndWords.h"
#include "engine/ui/Question.h"
#include "engine/ui/Seen.h"
#include "engine/ui/Skin.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"

namespace engine {

WIDGET(Button)

namespace {

// The last one that was pressed, until a picture has shown that.
struct UnseenPress {
  Ref<const Button> button;
};
bool IsPressUnseen(const Button& button) { return Run::Get<UnseenPress>().button.Get() == &button; }

// Each row of a list has such a button, or each card.
bool IsOneOfMany(const Object& button) {
  for (const Object* part = &button; part->Parent(); part = part->Parent()) {
    const View* view = part->Get<View>();
    if (!view) continue;
    for (const Object* other : part->Parent()->Children()) {
      const View* beside = other != part && other->ActiveSelf() ? other->Get<View>() : nullptr;
      if (beside && &beside->Type() == &view->Type()) return true;
    }
  }
  return false;
}

// Green is for the one thing to do next. Where there are many to choose from, all are quiet.
std::string_view SkinOf(const Button& button) {
  if (button.skin == "button/green" && IsOneOfMany(*button.object)) return "button/teal";
  return button.skin;
}

}  // namespace

void Button::Paint(Painter& painter) {
  const Skin& look = Run::Get<Skin>();
  const std::string_view skin = SkinOf(*this);
  const Rect area = GetBox().Local();
  const bool looksPressed = pressed_ || IsPressUnseen(*this);
  if (looksPressed) Run::Get<UnseenPress>().button = nullptr;
  const SkinState state{.hover = hovered_, .pressed = looksPressed, .disabled = !interactable || grey};
  const Painter::Scope keep(painter);
  // It gets its colour back as a whole: half of it grey would look broken.
  constexpr float kPale = 0.45f;
  if (interactable) painter.Fade(kPale + (1 - kPale) * Run::Get<Seen>().Waited(*this));
  Rect inside = area;
  if (!skin.empty()) {
    look.Draw(painter, skin, area, state);
    inside = look.ContentOf(skin, area, state);
  }
  if (IsBusy()) return PaintWaiting(painter, inside);
  if (!sprite.empty()) {
    const PictureAndWords places(inside, !text.empty());
    PaintIcon(painter, places.picture, state);
    inside = places.words;
  }
  label_.Paint(painter, text, font, inside, look.TextOn(skin, state));
}

void Button::PaintWaiting(Painter& painter, const Rect& area) const {
  const auto turned = static_cast<float>(std::fmod(Run::Get<Clock>().UnscaledTime(), 1.0));
  const float radius = area.height * 0.4f;
  painter.Ring(area.Center(), radius, radius * 0.3f, palette::White, turned, 0.7f);
}

void Button::PaintIcon(Painter& painter, const Rect& area, const SkinState& state) const {
  const Skin& look = Run::Get<Skin>();
  if (sprite.starts_with("stroke/"))
    look.Draw(painter, sprite, area, {.color = look.TextOn(skin, state).color});
  else
    painter.Picture(Run::Get<Pictures>().Find(sprite), area, {.grey = state.disabled ? 1.f : 0.f});
}

Visual::Hit Button::Test(Vec2 point) const {
  // A pressed button shrinks, and mustn't slip away from a finger at its edge.
  if (pressed_ && clickAnim) point *= object->LocalScale().x / restScale_.x;
  bool isMet = GetBox().Local().Contains(point);
  for (const Object* child : object->Children()) {
    // What is written below it belongs to it.
    isMet |= child->ActiveSelf() && child->Get<Text>() &&
             Box::Of(child)->Local().Contains(child->ToLocal(object->ToWorld({point, 0})));
  }
  return isMet ? Hit::Caught : Hit::Through;
}

void Button::OnPointerDown(const PointerEvent&) {
  onPointDown.Raise();
  if (!interactable) return;
  if (!std::exchange(pressed_, true)) Spring(true);
  Run::Get<UnseenPress>().button = this;
  Run::Get<ButtonPresses>().onDown.Raise(*this);
}

void Button::OnPointerUp(const PointerEvent& event) {
  onPointUp.Raise();
  if (!std::exchange(pressed_, false)) return;
  Spring(false);
  if (interactable && !event.dragging && !IsBlocked(event.time)) Run::Get<ButtonPresses>().onUp.Raise(*this);
}

void Button::OnPointerClick(const PointerEvent& event) {
  if (!interactable || IsBlocked(event.time) || IsBusy()) return;
  Block(event.time + (quickClick ? 0.1 : costs ? 0.5 : 0.3));
  const auto* question = object->Get<Question>();
  const auto ask = question ? question->ask : nullptr;  // a copy, for the tap may change it
  if (!ask) return Click();
  // Until the answer the button may have gone on to something else.
  ask([self = Ref(this), about = GetBox().about] {
    if (self && self->GetBox().about == about) self->Click();
  });
}

void Button::OnDisable() {
  const bool squashed = std::exchange(pressed_, false) && clickAnim;
  hovered_ = false;
  if (!squashed && !spring_.Running()) return;
  spring_.Kill();
  object->SetLocalScale(restScale_);
}

void Button::Spring(bool down) {
  if (!clickAnim) return;
  // While it springs or pulses it doesn't have its own size.
  const auto& tweens = Run::Get<Tweens>();
  if (down && !tweens.Move(object) && !tweens.Move(this)) restScale_ = object->LocalScale();
  spring_.Kill();
  constexpr float kStep = 1 / 15.f;
  const auto size = [&](float share) { return restScale_ * (1 + share * overshoot); };
  const auto scale = [&](float share, float seconds, Ease ease) {
    return Tween::Scale(object, size(share), seconds, {.ease = ease, .unscaled = true});
  };
  constexpr float kDown = -0.1f;
  if (down) {
    spring_ = scale(kDown, kStep, Ease::InOutSine);
    return;
  }
  // A tap that came and went between two pictures is seen in the next one.
  const bool isUnseen = IsPressUnseen(*this);
  if (isUnseen) object->SetLocalScale(size(kDown));
  spring_ = Tween::Chain(object,
                         {Tween::Pause(isUnseen ? kStep / 2 : 0), scale(0.12f, kStep, Ease::InSine),
                          scale(0, 2 * kStep, Ease::OutSine)},
                         {.unscaled = true});
}

}  // namespace engine
