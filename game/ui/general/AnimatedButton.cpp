#include "game/ui/general/AnimatedButton.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/ui/View.h"
#include "game/net/NetworkUtil.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

WIDGET(AnimatedBaseButton)
WIDGET(UGMButton)

void AnimatedBaseButton::OnPointerClick(const PointerEvent& event) {
  if (!interactable && disActiveTipInteract && event.IsPrimary() && !DisActiveTipInteractLabel.empty())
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

void UGMButton::Block(double seconds) {
  Run::Get<SharedBlock>().until = Run::Get<Clock>().UnscaledTime() + seconds;
}
bool UGMButton::IsBlocked() const { return Run::Get<Clock>().UnscaledTime() < Run::Get<SharedBlock>().until; }

void UGMButton::Update() {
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

void ColliderButton::OnPointerClick(const PointerEvent& event) {
  if (!event.IsPrimary()) return;
  OnClick.Raise();
  if (clickSound) GameManager::SoundModule().PlayClick();
}

}  // namespace game
