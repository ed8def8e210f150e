// For a server that publishes the versions of its configurations as a page instead of pushing them.
// ConfigUpdater is the way that the game takes; to work offline, take neither.
#pragma once
#include <map>

#include "engine/core/Task.h"
#include "game/config/update/Configurator.h"

namespace game {

struct PublishData {
  std::map<std::string, ConfigVersion> metaMap;  // by the names of the models
  int controllerVersion = 0;
  FIELDS(metaMap, controllerVersion)
};

struct PublishConfigResult {
  PublishData data;
  FIELDS(data)

  ConfigVersions ConvertToLocalConfigVersions() const;
};

struct HttpConfigUpdateMode {
  // Hands the page's list to the Configurator, which fetches by `handler`. Throws when the page can't be had.
  static Task<> Initialize(std::string configVersionUrl, Configurator::HttpRequestHandler handler,
                           std::stop_token stop);
};

}  // namespace game
