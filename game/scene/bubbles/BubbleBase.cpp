#include "game/scene/bubbles/BubbleBase.h"

#include "game/shell/GameManager.h"
#include "game/ui/UIUtil.h"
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
  if (UIUtil::IsPressedBeside({object, activeButton.Get()})) TimingCloseBubble();
}

}  // namespace game
