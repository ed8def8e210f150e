/*
 * Offers each frame to the registered actions in order of registration, and any_of ends the round
 * at the first that reports having done something.
 */
#include "game/shell/AutoUpdateModule.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

// Only the address is kept, so the action must live as long as the module may call it.
void AutoUpdateModule::RegisterAutoUpdate(IAutoUpdate& action) {
  if (std::ranges::find(list_, &action) == list_.end())
    list_.push_back(&action);
  else
    LogError("AutoUpdateModule 重复添加");
}

void AutoUpdateModule::ModuleUpdate() {
  if (!Run::Get<GameManager>().IsInGameScene()) return;
  const Situation& situation = Run::Get<Situation>();
  if (situation.IsInGuide()) {
    std::ranges::any_of(list_, &IAutoUpdate::AutoUpdateWithoutDialog);
  } else if (GameManager::UIModule().IsIslandInFront() && situation.areLessonsKnown &&
             situation.isInitBuild) {
    std::ranges::any_of(list_, &IAutoUpdate::AutoUpdate);
  }
}

}  // namespace game
