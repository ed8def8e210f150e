#include "game/scene/bubbles/BubbleBase.h"

#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shell/GameManager.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

WIDGET(BubbleBase)

void BubbleBase::ShowBubble() {
  CancelInvokes();
  if (timeOn <= 0) return TimingOnBubble();
  Invoke(timeOn, [this] { TimingOnBubble(); });
}

void BubbleBase::TimingOnBubble() {
  GameManager::SoundModule().PlayBubbleSound();
  object->SetActive(true);
}

void BubbleBase::TimingCloseBubble() {
  if (timeOff <= 0) return CloseBubble();
  Invoke(timeOff, [this] { CloseBubble(); });
}

void BubbleBase::CloseBubble() {
  CancelInvokes();
  object->SetActive(false);
}

void BubbleBase::LateUpdate() {
  const auto& pointer = Run::Get<PlayerControlsMouse>();
  const auto isTouched = [&](const Object* part) {
    return Box::Of(part) && Box::Of(part)->Contains(pointer.Position());
  };
  if (pointer.WasPressed() && !isTouched(object) && !isTouched(activeButton)) TimingCloseBubble();
}

}  // namespace game
