#include "game/guild/views/TipsBubbleBase.h"

#include "engine/core/Clock.h"
#include "engine/ui/Group.h"

namespace game {

void TipsBubbleBase::Update() {
  constexpr float kFade = 0.3f;
  CommonBaseBubble::Update();
  shown_ += Run::Get<Clock>().UnscaledFrameTime();
  if (shown_ > showTime) object->GetOrAdd<Group>()->alpha = 1 - (shown_ - showTime) / kFade;
  if (shown_ >= showTime + kFade) CloseBubble();
}

void TipsBubbleBase::OnDestroy() {
  CommonBaseBubble::OnDestroy();
  onBubbleClose.Raise();
}

}  // namespace game
