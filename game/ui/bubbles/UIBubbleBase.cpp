#include "game/ui/bubbles/UIBubbleBase.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Canvas.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

WIDGET(UIBubbleBase)

// Hides the bubble, unless a cell is being held already: several cells may share one bubble.
void UIBubbleBase::Start() {
  if (itemInfo && itemInfo->IsChildOf(object) && !held_) itemInfo->SetActive(false);
}

// A cell that has gone never hears of the finger again.
void UIBubbleBase::OnDisable() {
  if (held_) Close();
}

void UIBubbleBase::OnPointerDown(const PointerEvent&) {
  if (!itemInfo) return;
  held_ = true;
  if (Run::Get<Situation>().IsInGuide()) itemInfo->GetOrAdd<Canvas>()->order = UILayerConst::GuideLayer;
  GameManager::SoundModule().PlayBubbleSound();
  Tween::KillAll(itemInfo);
  itemInfo->SetLocalScale(0);
  Tween::Scale(itemInfo, 1, 0.5f, {.ease = Ease::OutBack});
  showAction.Raise();
}

void UIBubbleBase::Close() {
  held_ = false;
  if (!itemInfo) return;
  itemInfo->SetActive(false);
  closeAction.Raise();
}

}  // namespace game
