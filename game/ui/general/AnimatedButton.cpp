#include "game/ui/general/AnimatedButton.h"

#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "engine/ui/View.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

WIDGET(AnimatedBaseButton)
WIDGET(UGMButton)

void AnimatedBaseButton::SetInteractable(bool can, Phrase whyNot) {
  interactable = can;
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

namespace {
struct SharedBlock {
  double until = 0;
};
}  // namespace

void UGMButton::Block(double until) { Run::Get<SharedBlock>().until = until; }
bool UGMButton::IsBlocked(double time) const { return time < Run::Get<SharedBlock>().until; }

void UGMButton::OnPointerDown(const PointerEvent& event) {
  isTold_ = !interactable;
  if (interactable) Invoke(interval, [this] { TellLongPress(); });
  AnimatedBaseButton::OnPointerDown(event);
}

void UGMButton::TellLongPress() {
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
  if (heldSeconds_ < interval || !hearsLong) return Button::Click();
  TellLongPress();  // its half second may have ended within a slow frame
  onLongClick.Raise();
}

}  // namespace game
