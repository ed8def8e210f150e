// The stages of the island's day and the kinds of weather, and the messages about them.
#pragma once

namespace game {

enum class EnvironmentType { Empty, EarlyMorning, Noon, AtNightfall, Night };
enum class EnvironmentModuleType { Default, Snow };

// Stands also for how hard it rains.
enum class WeatherType { CloseRain = -2, Init, Empty, Spit, ModerateRain, HeavyRain, RainContinue, Snow };

// A stage of the day has begun.
struct PushEnvironment {
  EnvironmentType environmentType;
};
// Asks for this weather.
struct PushWeatherUpdate {
  WeatherType weatherType;
};

}  // namespace game
