/*
 * Swaps the home island for a mini-game's scene and back, while current_ holds the game that is
 * played. Entering closes the dialogs, switches the module type and loads the scene. The way back
 * draws the clouds, leaves the game, resumes the island and restarts the modules. Two follow-ups
 * wait meanwhile, wayBack_ from entering and lastOnBackToMainScene_ from leaving, until
 * RunLastOnBackToMainScene runs them.
 */
#include "game/scene/GamePlayScenes.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/Reconnection.h"
#include "game/shell/SceneLoader.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {

namespace {

// A new sign-in ends at home by itself. Nothing may lead elsewhere meanwhile.
bool IsSigningIn() { return Run::Get<Situation>().isLoading; }

}  // namespace

void GamePlayScenes::EnterGamePlayScene(IGamePlayStatus status) {
  if (current_ || IsSigningIn()) return;
  current_ = std::move(status);
  if (current_->beforeEnterScene) current_->beforeEnterScene();
  // Taken while the dialogs are still open, because the next step closes them.
  wayBack_ = GameManager::UIModule().WayBack();
  GameManager::UIModule().CloseAllDialogs();
  GameManager::NewGuideModule().SwitchSceneGuide();
  SetModuleType(current_->moduleType);
  Run::Get<GameManager>().UpdateModule(false);  // all of them see the change
  Forget(SwitchSceneAsync(current_->scenePath));
  backFlag = true;
}

Task<> GamePlayScenes::SwitchSceneAsync(std::string scene) {
  co_await Run::Get<SceneLoader>().LoadScenesWithUnLoad(GameSceneManager::kGame, scene);
  GameManager::UIModule().ResetCanvas();
  Run::Get<TheUI>().Init();
  LogInfo("Match：场景加载完成：{}", scene);
}

void GamePlayScenes::BackMainScene(bool destroyOldScene) { Forget(DelayBackMainScene(destroyOldScene)); }

Task<> GamePlayScenes::DelayBackMainScene(bool destroyOldScene) {
  if (IsSigningIn()) co_return;
  LogInfo("BackMainScene：destroyOldScene: {}", destroyOldScene);
  CloudMaskUI& clouds = Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(true);
  // The scenes change only after the clouds have settled, so the swap happens behind them.
  co_await clouds.Settled({});
  GameManager::UIModule().CloseAll();
  LeaveGamePlay();
  co_await GameSceneManager::ResumeMainScene(destroyOldScene);
  SetModuleType(ModuleType::Farm);
  co_await NextFrame({});  // showing a large island was enough for one
  // Asked a second time, as a sign-in may have begun during the waits above.
  if (IsSigningIn()) co_return;
  Run::Get<GameManager>().RestartModule();
  GameManager::InitGameModule().BackToMainScene();
  Run::Get<TheUI>().Init();
  if (!destroyOldScene) GameManager::UIModule().ResetCanvas();
  // The state's arrival is what lets lessons go on (EventModuleUnlock). They need the island on the screen.
  Run::Get<Reconnection>().ReloadData();
}

void GamePlayScenes::LeaveGamePlay() {
  if (!current_) return;
  const IGamePlayStatus left = std::move(*current_);
  // Emptied before onExit runs, so that onExit already finds no game played and a nested call
  // returns at once.
  current_.reset();
  backFlag = true;
  lastOnBackToMainScene_ = left.onBackToMainScene;
  if (left.onExit) left.onExit();
  Run::Get<ResourceAnimController>().EndFlights();
  Run::Get<DialogUtil>().CloseAll();
}

void GamePlayScenes::LiftClouds() {
  if (std::exchange(backFlag, false)) Run::Get<TheUI>().GetCloudUI().CloudOut();
}

void GamePlayScenes::RunLastOnBackToMainScene() {
  // The lobby comes first, then the game's own action. Each is emptied before it is called, so one
  // that is set anew during the call is kept for the next return.
  for (std::function<void()>* action : {&wayBack_, &lastOnBackToMainScene_})
    if (const auto once = std::exchange(*action, nullptr)) once();
  LiftClouds();
}

}  // namespace game
