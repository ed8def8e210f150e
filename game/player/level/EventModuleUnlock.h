// The player's level, after it has risen or was loaded. Published on the event bus.
#pragma once

namespace game {

struct EventModuleUnlock {
  int level;
};

}  // namespace game
