/*
 * Counts unscaled time, fades the bubble out after showTime and closes it; onBubbleClose is raised
 * on destruction, whatever caused it.
 */
#include "game/guild/views/TipsBubbleBase.h"

#include "engine/core/Clock.h"
#include "engine/ui/Group.h"

namespace game {

void TipsBubbleBase::Update() {
  constexpr float kFade = 0.3f;
  CommonBaseBubble::Update();
  shownSeconds_ += Run::Get<Clock>().UnscaledFrameTime();
  // With a showTime of 2, alpha is 0.5 at 2.15 seconds.
  if (shownSeconds_ > showTime) object->GetOrAdd<Group>()->alpha = 1 - (shownSeconds_ - showTime) / kFade;
  if (shownSeconds_ >= showTime + kFade) CloseBubble();
}

void TipsBubbleBase::OnDestroy() {
  CommonBaseBubble::OnDestroy();
  onBubbleClose.Raise();
}

}  // namespace game
