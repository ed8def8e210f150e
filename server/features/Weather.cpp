/*
 * Adds snow to the game config for the first week of January, in the current year and the next,
 * with times in Unix seconds by UTC.
 */
#include "server/features/Weather.h"

#include <chrono>

#include "game/protocol/game/session.pb.h"
#include "server/Calendar.h"

namespace server {

void PlanWeather(ws::GetGameConfigResp& config) {
  using namespace std::chrono;
  constexpr int kSnow = 5;  // WeatherType
  const year now = year_month_day(floor<days>(sys_seconds(seconds(Now())))).year();
  for (const year planned : {now, now + years(1)}) {
    // The end is the last second included: 7 January, 23:59:59.
    const int64_t start = sys_seconds(sys_days(planned / January / 1)).time_since_epoch().count();
    *config.mutable_gameconfig()->add_weatherconfiglist() =
        ws::WeatherConfig({.weatherid = kSnow, .starttime = start, .endtime = start + 7 * kDay - 1});
  }
}

}  // namespace server
