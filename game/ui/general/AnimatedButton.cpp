/*
 * Adds to the engine's button a reason for being grey, a pause and long presses, and gives scene
 * objects clicks of their own. A press on a UGMButton starts a timer; lifting the finger stops it
 * and stores how long it was held, by which Click tells a tap from a long click.
 */
#include "game/ui/general/AnimatedButton.h"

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
  // Set for a usable button as well, which does no harm: OnPointerClick looks at interactable
  // first.
  disActiveTipInteract = true;
  DisActiveTipInteractLabel = std::move(whyNot);
}

void AnimatedBaseButton::DisableButtonForSeconds() {
  interactable = false;
  Forget(EnableButtonAfterDelay(Life()));
}

Task<> AnimatedBaseButton::EnableButtonAfterDelay(std::stop_token stop) {
  co_await Delay(2, stop);
  interactable = true;
}

void AnimatedBaseButton::OnPointerClick(const PointerEvent& event) {
  if (!interactable && disActiveTipInteract && !DisActiveTipInteractLabel.empty())
    return EventTipMessage::ShowTipMessage(DisActiveTipInteractLabel);
  Button::OnPointerClick(event);
}

void AnimatedBaseButton::Click() {
  if (!onlyHandleClickOnNetworkOK || NetworkUtil::IsInternetConnected()) Button::Click();
}

namespace {
struct SharedBlock {
  double until = 0;
};
}  // namespace

void UGMButton::Block(double until) { Run::Get<SharedBlock>().until = until; }
bool UGMButton::IsBlocked(double time) const { return time < Run::Get<SharedBlock>().until; }

void UGMButton::OnPointerDown(const PointerEvent& event) {
  // A press that begins on a grey button counts as told already, so TellLongPress stays silent for
  // it.
  isTold_ = !interactable;
  if (interactable) Invoke(interval, [this] { TellLongPress(); });
  AnimatedBaseButton::OnPointerDown(event);
}

void UGMButton::TellLongPress() {
  // The timer and Click may both get here; the exchange lets only the first of them raise the
  // signal.
  if (!std::exchange(isTold_, true)) onLongPress.Raise();
}

void UGMButton::OnPointerUp(const PointerEvent& event) {
  CancelInvokes();
  heldSeconds_ = event.HeldSeconds();
  AnimatedBaseButton::OnPointerUp(event);
}

void UGMButton::OnPointerExit(const PointerEvent& event) {
  CancelInvokes();  // a finger that has slid off means nothing long
  AnimatedBaseButton::OnPointerExit(event);
}

void UGMButton::Click() {
  const bool hearsLong = onLongClick.HasListeners() || onLongPress.HasListeners();
  // Held for 0.7 seconds with an interval of 0.5, it is a long click, but only if somebody listens
  // for one of the long signals; otherwise it remains a plain tap.
  if (heldSeconds_ < interval || !hearsLong) return AnimatedBaseButton::Click();
  TellLongPress();  // its half second may have ended within a slow frame
  onLongClick.Raise();
}

void ColliderButton::OnPointerClick(const PointerEvent&) { Click(); }

// Pointers tells it only of presses beside the interface.
void ColliderButton::Update() {
  if (!IgnoreUIClick) return;
  const auto isOnIt = [this](Vec2 point) { return Run::Get<Pointers>().inScene(point) == object; };
  for (const InputEvent& event : Run::Get<Input>().Events()) {
    if (event.button != MouseButton::Left) continue;
    // Only presses that the interface covers are noted here. The others arrive through
    // OnPointerClick and would otherwise click twice. Each release clears the note, even one
    // beside the object, so that a later release can't click by it.
    if (event.IsPress())
      isPressedThrough_ = Run::Get<Canvases>().Touched(event.position) && isOnIt(event.position);
    else if (event.IsRelease() && std::exchange(isPressedThrough_, false) && isOnIt(event.position))
      Click();
  }
}

void ColliderButton::Click() {
  OnClick.Raise();
  if (clickSound) GameManager::SoundModule().PlayClick();
}

}  // namespace game
