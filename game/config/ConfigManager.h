// The addresses of the servers.
#pragma once
#include <string>

#include "engine/core/Run.h"

namespace game {

struct EnvironmentConfig {
  std::string tag;
  std::string ipWsUrl;
};

// Pending
class ConfigManager {
 public:
  static EnvironmentConfig& CurrentConfig() { return Run::Get<EnvironmentConfig>(); }
};

}  // namespace game
