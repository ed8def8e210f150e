#include "game/ui/general/AnimatedButton.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/View.h"
#include "game/net/NetworkUtil.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

WIDGET(AnimatedBaseButton)
WIDGET(UGMButton)

void AnimatedBaseButton::SetInteractable(bool can, Phrase whyNot) {
  interactable = can;
  disActiveTipInteract = true;
  DisActiveTipInteractLabel = std::move(whyNot);
}

void AnimatedBaseButton::OnPointerClick(const PointerEvent& event) {
  if (!interactable && disActiveTipInteract && !DisActiveTipInteractLabel.empty())
    return EventTipMessage::ShowTipMessage(DisActiveTipInteractLabel);
  Button::OnPointerClick(event);
}

void AnimatedBaseButton::Click() {
  if (!onlyHandleClickOnNetworkOK || NetworkUtil::IsInternetConnected()) Button::Click();
}

void AnimatedBaseButton::DisableButtonForSeconds() {
  interactable = false;
  Invoke(2, [this] { interactable = true; });
}

namespace {
struct SharedBlock {
  double until = 0;
};
}  // namespace

void UGMButton::Block(double until) { Run::Get<SharedBlock>().until = until; }
bool UGMButton::IsBlocked(double time) const { return time < Run::Get<SharedBlock>().until; }

void UGMButton::Update() {
  AnimatedBaseButton::Update();
  if (!held_) return;
  heldSeconds_ = Run::Get<Clock>().UnscaledTime() - pressTime_;
  if (heldSeconds_ >= interval && !std::exchange(told_, true)) onLongPress.Raise();
}

void UGMButton::OnPointerDown(const PointerEvent& event) {
  held_ = true;
  told_ = !Answers(event);
  pressTime_ = event.pressTime;
  AnimatedBaseButton::OnPointerDown(event);
}

void UGMButton::OnPointerUp(const PointerEvent& event) {
  held_ = false;
  heldSeconds_ = event.HeldSeconds();
  AnimatedBaseButton::OnPointerUp(event);
}

void UGMButton::OnPointerExit(const PointerEvent& event) {
  told_ = true;  // a finger that has slid off means nothing long
  AnimatedBaseButton::OnPointerExit(event);
}

void UGMButton::Click() {
  const bool hearsLong = onLongClick.HasListeners() || onLongPress.HasListeners();
  if (heldSeconds_ >= interval && hearsLong)
    onLongClick.Raise();
  else
    AnimatedBaseButton::Click();
}

void ColliderButton::OnPointerClick(const PointerEvent&) { Click(); }

// Pointers tells it only of presses beside the interface.
void ColliderButton::Update() {
  if (!IgnoreUIClick) return;
  using enum InputEvent::Kind;
  const auto isOnIt = [this](Vec2 point) { return Run::Get<Pointers>().inScene(point) == object; };
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    if (event.button != MouseButton::Left) continue;
    if (event.kind == MouseDown || event.kind == FingerDown)
      isPressedThrough_ = Run::Get<Canvases>().Touched(event.position) && isOnIt(event.position);
    else if ((event.kind == MouseUp || event.kind == FingerUp) && std::exchange(isPressedThrough_, false) &&
             isOnIt(event.position))
      Click();
  }
}

void ColliderButton::Click() {
  OnClick.Raise();
  if (clickSound) GameManager::SoundModule().PlayClick();
}

}  // namespace game
