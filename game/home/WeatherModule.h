// Day and night, and the rain.
#pragma once
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class WeatherModule : public BaseModule {
 public:
  WeatherModule() : BaseModule(ModuleType::Farm) {}

  void SetWeatherList(const Repeated<ws::WeatherConfig>& list) {}
  // Rolls for rain, when it is time for that.
  void TriggerWeather() {}
  // Once a frame: the time of day and the rain.
  void WeatherSystemDetection() {}
};

}  // namespace game
