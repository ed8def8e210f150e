// Keeps the configurations of the modules as new as the server says.
#pragma once
#include "game/protocol/GameFwd.h"

namespace game {

class ConfigUpdater {
 public:
  // Starts to fetch what is older than in the server's list; see Configurator for the end.
  static void HandleConfigSync(const Repeated<ws::ConfigItem>& list);
};

}  // namespace game
