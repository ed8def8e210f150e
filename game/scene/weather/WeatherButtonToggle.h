// For developers: steps through the stages of the day, and through the kinds of rain.
#pragma once
#include "engine/core/EventBus.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/GameManager.h"

namespace game {

class WeatherButtonToggle {
 public:
  void SwitchEnvironment() {
    stage_ = stage_ % int(EnvironmentType::Night) + 1;
    GameManager::WeatherModule().OpenSwitchWeather(EnvironmentType(stage_));
  }
  void SwitchWeather() {
    rain_ = (rain_ + 1) % (int(WeatherType::RainContinue) + 1);
    Publish(PushWeatherUpdate{WeatherType(rain_)});
  }

 private:
  int stage_ = 0, rain_ = 0;
};

}  // namespace game
