// Starts the merge and mushroom games by themselves, without their lobbies: first what their dialogs need,
// then their files, and whatever has come of those, their modules. Only a developers' door uses it. The
// launcher of animal tiles is another one, game/minigames/tilematch/shell/GameLauncher.h.
#pragma once
#include "engine/core/Task.h"

namespace game {

struct GameInitFlow {
  static void BeforeBegin();
  static void InitModeules();
};

struct GameLauncher {
  static Task<> Load();
};

}  // namespace game
