/*
 * Registers how the home scene is made and starts it: the interface is brought up first, then a
 * root object is created whose Start calls Init, which starts the initialisation with new scene
 * units.
 */
#include "game/home/TheGame.h"

#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/home/TheData.h"
#include "game/shell/GameManager.h"
#include "game/shell/GameSceneManager.h"
#include "game/shell/HomeSceneUnits.h"
#include "game/shell/InitGameModule.h"
#include "game/shell/ResourceModule.h"

namespace game {

void TheGame::DefineScene() {
  Run::Get<World>().DefineScene(GameSceneManager::kGame, [] {
    Run::Get<TheData>().Init();
    Object::Create("TheGame")->Add<TheGame>();
  });
  GameManager::ResourceModule().Define(
      "SceneBasePrefab", [](Object* parent) { return Object::Create("SceneBasePrefab", parent); });
}

void TheGame::Init() { GameManager::InitGameModule().Start(HomeSceneUnits(nullptr)); }

}  // namespace game
