// One step of bringing the home scene up.
#pragma once
#include <functional>
#include <stop_token>
#include <string>
#include <vector>

#include "engine/core/Task.h"

namespace game {

// High ones come before all others. When one of them fails, the game can't be played and signs in again.
enum class LoadPriority { High, Medium, Low };

struct GameInitUnit {
  std::string name;
  LoadPriority priority;
  std::vector<std::string> dependencies;  // by name: these run before it
  std::function<Task<>(std::stop_token)> load;
  int outTime = 0;  // milliseconds after which the others go on without it; 0: they wait
};

// Those that bring the player's island up; see game/app. `setModuleData` hands over what the scene itself
// brings, before anything else happens.
std::vector<GameInitUnit> HomeSceneUnits(std::function<void()> setModuleData);

}  // namespace game
