/*
 * Thin wrappers around SceneLoader and World that switch to the home island, preload the scene for
 * a worker's clothes and tell which scene is active or loaded.
 */
#include "game/scene/GameSceneManager.h"

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/account/login/SplashPanel.h"
#include "game/npc/skin/NpcInfoShowCtrl.h"
#include "game/shell/SceneLoader.h"

namespace game {

Task<> GameSceneManager::ResumeMainScene(bool destroy) {
  co_await Run::Get<SceneLoader>().SwitchScenes(kGame, destroy);
  Run::Get<SplashPanel>().Hide();
}

Task<> GameSceneManager::LoadNpcShowScene() {
  // Defined first, since the preload is given nothing but the name.
  Run::Get<World>().DefineScene(kNpcInfoShow, [] { NpcInfoShowCtrl::Create(); });
  return Run::Get<SceneLoader>().PreloadScene(kNpcInfoShow, false);
}

bool GameSceneManager::IfSceneLoaded(const std::string& name) { return Run::Get<World>().FindScene(name); }

bool GameSceneManager::IfInMainScene() { return Run::Get<World>().ActiveScene().name == kGame; }

}  // namespace game
