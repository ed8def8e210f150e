// Puts a configuration of the test's own, with no more than it needs, in the place of the game's:
//   UseConfig("user_base_config", R"({"growConfig": {"levelConfig": [{"level": 1}]}})");
#pragma once
#include <stdexcept>

#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/shell/GameManager.h"

inline void UseConfig(const std::string& name, const std::string& json) {
  game::ConfigModule& config = game::GameManager::ConfigModule();
  config.Init();
  if (const std::string error = config.newConfigTable.Put(name, json); !error.empty())
    throw std::invalid_argument(error);
}
