// The steps that bring the player's island up.
#pragma once
#include "game/shell/GameInitUnit.h"

namespace game {

// `setModuleData` hands over what the scene itself brings, before anything else happens.
std::vector<GameInitUnit> HomeSceneUnits(std::function<void()> setModuleData);

}  // namespace game
