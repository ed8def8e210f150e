// The protocol has 32 bits for a moment, and those end in January 2038. So the game's clock never gets there:
// from 15 December 2036 on, client and server are back on 1 January 2024, and go through the same years
// again. That is a whole number of weeks and seasons, and whatever the server has stored moves back with its
// clock: see server/ClockChange.h.
#pragma once
#include <cmath>

namespace game {

constexpr double kFirstYear = 1'704'067'200;          // Monday, 1 January 2024, 00:00 UTC
constexpr double kAllYears = 13. * 13 * 28 * 86'400;  // each of 13 seasons of 28 days

// What the game's clock shows when a machine's shows that, in Unix seconds.
inline double InGameYears(double utc) {
  const double since = utc - kFirstYear;
  return since < kAllYears ? utc : kFirstYear + std::fmod(since, kAllYears);
}

}  // namespace game
