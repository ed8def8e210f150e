// The scenes of the game, and the way back to the home island.
#pragma once
#include "engine/core/Task.h"

namespace game {

struct GameSceneManager {
  static constexpr const char* kGame = "VarnelScene";  // the home island
  static constexpr const char* kNpcInfoShow = "NpcInfoShow";
  static constexpr const char* kIsland = "Island";
  static constexpr const char* kMatch = "Functions/AnimalMatch/Scenes/Battle";
  static constexpr const char* kMatchLaunch = "Functions/AnimalMatch/Scenes/Launch";

  // Leaves the scene that is shown, and unloads it with `destroy`.
  static Task<> ResumeMainScene(bool destroy);
  // Has the scene that shows a worker's clothes at hand, out of sight.
  static Task<> LoadNpcShowScene();

  static bool IfInMainScene();
  static bool IfSceneLoaded(const std::string& name);
};

}  // namespace game
