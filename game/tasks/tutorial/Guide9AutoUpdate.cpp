/*
 * Two counts allow one run: the counter returns to zero, the harbor guide starts if it is still
 * undone, and the answer is true either way.
 */
#include "game/tasks/tutorial/Guide9AutoUpdate.h"

#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"

namespace game {

bool Guide9AutoUpdate::AutoUpdate() {
  if (count_ < 2) return false;
  count_ = 0;
  if (GameManager::GuideModule().IsGuideUnDo(GuideTypeForHarbor)) {
    GameManager::GuideModule().PlayGuide(GuideTypeForHarbor, true);
    if (!IsVisiting()) GameManager::UIModule().CloseAllUIDialogAndFrame();
  }
  return true;
}

}  // namespace game
