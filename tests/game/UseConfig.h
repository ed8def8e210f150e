// Puts a configuration of the test's own in the place of the one that ships with the game, as a download
// would:
//   UseConfig("user_base_config", R"({"growConfig": {"levelConfig": [{"level": 1}]}})");
#pragma once
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/config/Configurator.h"
#include "game/shell/GameManager.h"

inline void UseConfig(const std::string& name, const std::string& json) {
  game::GameManager::ConfigModule().Init();
  auto& configurator = engine::Run::Get<game::Configurator>();
  configurator.onHttpRequestContent = [&json](std::string, const auto& onSuccess) { onSuccess(json); };
  const int version = configurator.NewestVersion(name).value_or(0) + 1;
  configurator.HandleConfigVersions({{{name, version, 0, "http://test/" + name}}});
  configurator.onHttpRequestContent = nullptr;
}
