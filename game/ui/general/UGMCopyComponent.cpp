/*
 * Fades the bubble in or out, together with a mask whose tap closes it.
 */
#include "game/ui/general/UGMCopyComponent.h"

namespace game {

VIEW(UGMCopyComponent, View)

void UGMCopyComponent::Awake() {
  mask->onClick.Add([this] { CloseBubble(); });
}

void UGMCopyComponent::CopyTextToClipboard(const std::function<void()>& copy) {
  if (copy) copy();
  CloseBubble();
}

void UGMCopyComponent::Show(bool show) {
  mask->object->SetActive(show);
  selected->SetActive(show && needSelectedPanel);
  // Must be active before it can be seen fading in; when it closes, it stays active until the fade
  // is complete.
  if (show) copyPart->object->SetActive(true);
  // A fade that still runs is ended first, or its onComplete could switch off a bubble that was
  // just opened again.
  Tween::KillAll(copyPart.Get());
  Tween::To<&Group::alpha>(copyPart.Get(), show ? 1 : 0, 0.3f,
                           {.onComplete = [this, show] { copyPart->object->SetActive(show); }});
}

}  // namespace game
