/*
 * Prepares the merge game in a fixed order: the dialog pipeline, then the module's configuration,
 * which is awaited, and last the modules, timers and vibration.
 */
#include "game/minigames/merge/framework/GameLauncher.h"

#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/framework/Timer.h"
#include "game/minigames/merge/framework/VibrationSystem.h"
#include "game/shell/GameManager.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

void GameInitFlow::BeforeBegin() { Run::Get<DialogUtil>().Startup(std::make_unique<DialogPipeline>()); }

// Pending: the mushroom game's modules.
void GameInitFlow::InitModeules() {
  GameManager::CollectModule().InitModeules();
  // Called for its effect alone: the timer object is made now if there is none.
  TimerManager::Instance();
  Vibration::Init();
}

Task<> GameLauncher::Load() {
  GameInitFlow::BeforeBegin();
  co_await GameManager::CollectModule().OnDownloadConf(GameModuleId::Merge);
  GameInitFlow::InitModeules();
}

}  // namespace game
