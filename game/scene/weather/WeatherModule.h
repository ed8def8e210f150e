// Day and night on the home island, which pass much faster than outside, and the chance of rain. How rain
// looks is WeatherController's.
#pragma once
#include <optional>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/render/Ambience.h"
#include "game/protocol/GameFwd.h"
#include "game/scene/weather/Environment.h"
#include "game/scene/weather/StageMaterials.h"
#include "game/shell/BaseModule.h"

namespace game {

struct EnvironmentData;

class WeatherModule : public BaseModule {
 public:
  WeatherModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;

  void SetWeatherList(const Repeated<ws::WeatherConfig>& list);
  // The id of the weather that the server has planned for now, or 0.
  int GetCurrentWeather() const;

  // Once a frame: the day goes on, while nothing holds it.
  void WeatherSystemDetection();
  // Seconds of the island's day decide on the stage, and on where the sun stands.
  void SwitchEnvironment(int second);
  void SwitchLightAngle(int second);
  // The day stays at that stage until CloseSwitchWeather.
  void OpenSwitchWeather(EnvironmentType type);
  void CloseSwitchWeather() { followsClock_ = true; }

  // Rolls for rain, when it is time for that.
  void TriggerWeather();
  void HeavyRain();
  void SwitchWeatherButton(WeatherType type);

  EnvironmentType GetEnvironmentType() const { return environmentType_; }
  bool IsSnowing() const { return environmentModuleType_ == EnvironmentModuleType::Snow; }
  // The light of this moment, without clouds.
  Ambience Look() const;
  StageMaterials materials;

 private:
  struct Planned {
    int id;
    int64_t startTime, endTime;
  };
  // When the morning begins, when noon does, and when night falls.
  struct Times {
    float morning, noon, night;
  };
  Times GetTimes() const;
  int GetShowTime() const;
  void SwitchSnow(bool on);
  EnvironmentType GetEnvironmentIdByTime(int second) const;
  // How it looks then, with snow or without. Null when the configuration doesn't say.
  const EnvironmentData* GetEnvironment(EnvironmentType type) const;
  void SetEnvironmentMode(EnvironmentType type);

  std::vector<Planned> weatherList_;
  bool followsClock_ = true;
  int accRate_ = 60;
  EnvironmentModuleType environmentModuleType_ = EnvironmentModuleType::Default;
  EnvironmentType environmentType_ = EnvironmentType::Empty;
  Ambience look_ = Ambience::Noon();  // of the stage
  Tween blend_;
  // Hours of the island's day since the sun rose, or until it sets. None while the day stands still.
  std::optional<float> daylight_;
};

}  // namespace game
