// Keeps the configurations of the modules as new as the server says.
#pragma once
#include "game/protocol/GameFwd.h"

namespace game {

// Pending
class ConfigUpdater {
 public:
  static void HandleConfigSync(const Repeated<ws::ConfigItem>& list) {}
};

}  // namespace game
