/*
 * Turns moments into text and back, in an ISO form with milliseconds and a month-first form with
 * whole seconds, and measures how long ago one was. Both readers take the text apart with sscanf
 * and leave it to Compose to refuse dates and times that don't exist. Everything is written in
 * UTC, and text without an offset is read as UTC.
 */
#include "game/minigames/merge/merge/MergeTime.h"

#include <cmath>
#include <cstdio>

namespace game {
namespace {

using std::chrono::milliseconds;

// The pieces of a date; nothing for a day that there isn't.
std::optional<DateTime> Compose(int year, int month, int day, int hour, int minute, double second) {
  const std::chrono::year_month_day date{std::chrono::year(year), std::chrono::month(unsigned(month)),
                                         std::chrono::day(unsigned(day))};
  // The seconds are tested this way round so that NaN, which sscanf can read, is refused too.
  if (!date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || !(second >= 0 && second < 60))
    return std::nullopt;
  // Rounding may reach a full minute: 59.9996 becomes 60000 milliseconds, which simply carries
  // over.
  return std::chrono::sys_days(date) + std::chrono::hours(hour) + std::chrono::minutes(minute) +
         milliseconds(std::llround(second * 1000));
}

}  // namespace

DateTime MergeTime::Now() { return DateUtil::GetNewDateTime(); }

double MergeTime::SecondsSince(DateTime time) { return std::chrono::duration<double>(Now() - time).count(); }

std::string MergeTime::ToIso(DateTime time) {
  // Rounds down before 1970 as well, so the time of day is never negative.
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss clock(time - day);
  return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:03}Z", int(date.year()), unsigned(date.month()),
                     unsigned(date.day()), clock.hours().count(), clock.minutes().count(),
                     clock.seconds().count(), clock.subseconds().count());
}

std::optional<DateTime> MergeTime::FromIso(const std::string& text) {
  int year, month, day, hour, minute, used = 0;
  double second;
  // The %n isn't counted in the result, so 6 means that all parts were read, and used then tells
  // where the offset begins.
  if (std::sscanf(text.c_str(), "%4d-%2d-%2dT%2d:%2d:%lf%n", &year, &month, &day, &hour, &minute, &second,
                  &used) != 6)
    return std::nullopt;
  std::optional<DateTime> time = Compose(year, month, day, hour, minute, second);
  // Other devices write how far their clock is from UTC.
  int hours = 0, minutes = 0;
  // 12:00+05:30 becomes 06:30, and 12:00-03:30 becomes 15:30. The sign is read with the hours
  // only, so the minutes need it from the text, where -00:30 keeps it too. A Z doesn't match and
  // changes nothing.
  if (time && std::sscanf(text.c_str() + used, "%3d:%2d", &hours, &minutes) == 2) {
    const bool west = text[size_t(used)] == '-';
    *time -= std::chrono::hours(hours) + std::chrono::minutes(west ? -minutes : minutes);
  }
  return time;
}

std::string MergeTime::ToGeneral(DateTime time) {
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  // Fractions are cut off, not rounded: 59.9 seconds are written as 59.
  const std::chrono::hh_mm_ss clock(std::chrono::floor<std::chrono::seconds>(time - day));
  return fmt::format("{:02}/{:02}/{:04} {:02}:{:02}:{:02}", unsigned(date.month()), unsigned(date.day()),
                     int(date.year()), clock.hours().count(), clock.minutes().count(),
                     clock.seconds().count());
}

std::optional<DateTime> MergeTime::FromGeneral(const std::string& text) {
  int year, month, day, hour, minute, second;
  // The month comes first: 03/04 is the fourth of March. Whatever follows the seconds is ignored.
  if (std::sscanf(text.c_str(), "%2d/%2d/%4d %2d:%2d:%2d", &month, &day, &year, &hour, &minute, &second) != 6)
    return std::nullopt;
  return Compose(year, month, day, hour, minute, second);
}

}  // namespace game
