#include "game/shell/AutoUpdateModule.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/shell/GameManager.h"
#include "game/shell/InitGameModule.h"
#include "game/social/VisitHomeModule.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"

namespace game {

bool Guide9AutoUpdate::AutoUpdate() {
  if (count_ < 2) return false;
  count_ = 0;
  if (GameManager::GuideModule().IsGuideUnDo(GuideTypeForHarbor)) {
    GameManager::GuideModule().PlayGuide(GuideTypeForHarbor, true);
    if (!GameManager::VisitHomeModule().IsVisitingFriend())
      GameManager::UIModule().CloseAllUIDialogAndFrame();
  }
  return true;
}

void AutoUpdateModule::Init() {
  RegisterAutoUpdate(GameManager::GuideModule());
  RegisterAutoUpdate(Run::Get<Guide9AutoUpdate>());
}

void AutoUpdateModule::RegisterAutoUpdate(IAutoUpdate& action) {
  if (std::ranges::find(list_, &action) == list_.end())
    list_.push_back(&action);
  else
    LogError("AutoUpdateModule 重复添加");
}

void AutoUpdateModule::ModuleUpdate() {
  if (!Run::Get<GameManager>().IsInGameScene()) return;
  const GuideModule& guide = GameManager::GuideModule();
  const UIModule& ui = GameManager::UIModule();
  if (guide.IsInGuide()) {
    std::ranges::any_of(list_, &IAutoUpdate::AutoUpdateWithoutDialog);
  } else if (!ui.HasDialogOpen() && !ui.HasFrameOpen() && guide.isGetUserAsst &&
             GameManager::InitGameModule().isInitBuild) {
    std::ranges::any_of(list_, &IAutoUpdate::AutoUpdate);
  }
}

}  // namespace game
