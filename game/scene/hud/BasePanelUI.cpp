/*
 * Decides whether a panel may come and fades the dimming picture behind panels. Opening and
 * closing both end in Fade, which replaces whatever fade still runs on the same group.
 */
#include "game/scene/hud/BasePanelUI.h"

#include "engine/animation/Tween.h"
#include "engine/ui/Group.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(BlurUI, View)

bool BasePanelUI::CheckPanelShow() const {
  return GameManager::UnlockControlModule().IfModuleDialogUnlock(Name());
}

BlurUI* BlurUI::Get() { return Run::Get<TheUI>().GetPanel<BlurUI>(); }

void BlurUI::OpenTurntableBlur() {
  // As the first sibling it is drawn beneath the others, so it dims none of them.
  object->SetAsFirstSibling();
  turntableImage->object->SetActive(true);
  Fade(0.15f, 1);
}

// Like a flash, under which the island comes back.
void BlurUI::CloseTurntableBlur() {
  // Starts from full strength even if the opening fade was cut short.
  turntableImage->object->Get<Group>()->alpha = 1;
  Fade(0, 0.15f);
}

void BlurUI::Fade(float alpha, float seconds) {
  Group* group = turntableImage->object->Get<Group>();
  // An older fade has to go first, or its end could switch the picture off under a new opening.
  Tween::KillAll(group);
  Tween::To<&Group::alpha>(group, alpha, seconds,
                           {.onComplete = [group, alpha] { group->object->SetActive(alpha > 0); }});
}

}  // namespace game
