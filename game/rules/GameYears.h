// The game's clock counts seconds in 32 bits, which end in January 2038. So it never gets there: from 15
// December 2036 on, client and server are back on 1 January 2024, and go through the same years again. That
// is a whole number of weeks and seasons, and the moments that the server has stored move back with its
// clock: see server/ClockChange.h. Numbers of seasons stay, so thirteen years later a league's board still
// has who was on it then and hasn't played since.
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
