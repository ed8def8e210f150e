// Day and night, and the rain.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class WeatherModule : public BaseModule {
 public:
  WeatherModule() : BaseModule(ModuleType::Farm) {}
};

}  // namespace game
