/*
 * Shows and hides a popup, at once or after a delay. Showing registers it with OpenThings, whose
 * callbacks for the back key and for presses lead to CloseBubble.
 */
#include "game/scene/bubbles/BubbleBase.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/shell/GameManager.h"
#include "game/ui/OpenThings.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

WIDGET(BubbleBase)

void BubbleBase::OpenBy(Button& button) {
  activeButton = button.object;
  // While a delayed opening is pending the popup is still inactive, so another click starts the
  // wait anew.
  button.onClick.Add([this] { object->ActiveSelf() ? CloseBubble() : ShowBubble(); });
}

void BubbleBase::ShowBubble() {
  // Drops a pending hide as well, which would otherwise close the popup that is being opened.
  CancelInvokes();
  if (timeOn <= 0) return TimingOnBubble();
  Invoke(timeOn, [this] { TimingOnBubble(); });
}

void BubbleBase::TimingOnBubble() {
  GameManager::SoundModule().PlayBubbleSound();
  Appear();
}

void BubbleBase::Appear() {
  object->SetActive(true);
  Run::Get<OpenThings>().Add(
      *object, {.onBack = [this] { CloseBubble(); }, .onPress = [this](Vec2 at) { OnPress(at); }});
}

void BubbleBase::TimingCloseBubble() {
  if (timeOff <= 0) return CloseBubble();
  Invoke(timeOff, [this] { CloseBubble(); });
}

void BubbleBase::CloseBubble() {
  CancelInvokes();
  object->SetActive(false);
}

void BubbleBase::OnPress(Vec2 windowPoint) {
  const auto isTouched = [&](const Object* part) {
    return Box::Of(part) && Box::Of(part)->Contains(windowPoint);
  };
  // A press on the button is left to its click: if it closed the popup here, the click would open
  // it again.
  if (!isTouched(object) && !isTouched(activeButton)) TimingCloseBubble();
}

}  // namespace game
