// Rain and snow over the home island, and the light as they leave it. Hears PushWeatherUpdate.
#pragma once
#include "engine/core/Signal.h"
#include "engine/stage/Particles.h"
#include "game/scene/weather/Environment.h"
#include "game/shell/MonoSingleton.h"

namespace game {

class WeatherController : public MonoSingleton<WeatherController> {
 public:
  // As it is asked for: rain, snow, or the end of them.
  void SwitchWeather(WeatherType type);
  WeatherType GetWeatherType() const { return weatherType_; }

  void Init() override;
  void Update() override;
  void OnDisable() override;

 private:
  void PlayRain(WeatherType type);
  void CloseRainWeather();
  void PlayRainSound();
  engine::Particles* Fall(std::string_view name, const engine::Spray& spray);

  WeatherType weatherType_ = WeatherType::Empty;
  engine::Ref<engine::Particles> rain_, splashes_, rainAegis_, snow_;
  float cover_ = 0, wantedCover_ = 0;  // how much of the sun is behind clouds
  float wet_ = 0;
  engine::Subscriptions subscriptions_;
};

}  // namespace game
