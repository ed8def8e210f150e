// The areas of the map, with their inhabitants.
#pragma once
#include <functional>

#include "game/shell/BaseModule.h"

namespace game {

// Pending
class AreaModule : public BaseModule {
 public:
  AreaModule() : BaseModule(ModuleType::Farm) {}

  void LoadArea(std::function<void()> loaded) { loaded(); }
};

}  // namespace game
