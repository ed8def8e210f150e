/*
 * Load runs three steps in a fixed order: the dialog pipeline, the files of the merge game, then
 * the modules. It is a coroutine, so the modules may start long after the caller has gone on.
 */
#include "game/devtools/GameLauncher.h"

#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/framework/LogRelays.h"
#include "game/minigames/merge/framework/Timer.h"
#include "game/minigames/merge/mushroom/GameLogicController.h"
#include "game/shell/GameManager.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

void GameInitFlow::BeforeBegin() { Run::Get<DialogUtil>().Startup(std::make_unique<DialogPipeline>()); }

void GameInitFlow::InitModeules() {
  GameManager::CollectModule().InitModeules();
  // Called only so that the instance exists; its result isn't needed.
  TimerManager::Instance();
  VantorLogHandler::Instance().InitModule();
  MushRoomVantorLogHandler::Instance().InitData();
  Run::Get<GameLogicController>().Init(GameManager::CollectModule());
}

Task<> GameLauncher::Load() {
  GameInitFlow::BeforeBegin();
  co_await GameManager::CollectModule().OnDownloadConf(GameModuleId::Merge);
  GameInitFlow::InitModeules();
}

}  // namespace game
