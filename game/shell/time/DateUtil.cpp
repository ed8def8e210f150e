/*
 * Answers questions about dates with the chrono calendar, which works in UTC. For the player's own
 * day or hour, ToLocal first shifts the time by the device's offset, and the same UTC arithmetic
 * then gives local results. NewDate and GetNewDateTime read ServerTimeManager, while DeviceNow
 * reads the device's clock. Durations and deadlines go through Split, which cuts seconds into
 * days, hours, minutes and seconds.
 */
#include "game/shell/time/DateUtil.h"

#include <ctime>
#include <utility>

#include <fmt/chrono.h>

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"

namespace game {

using namespace std::chrono;

namespace {

// Where the device is. It may travel, and looking for that asks the disk: once a second is enough.
struct TimeZone {
  // Starts at a second that the clock doesn't show, so the first call looks.
  int64_t lookedAt = -1;
  void Look() {
    const auto now = static_cast<int64_t>(Run::Get<Clock>().Utc());
    // localtime_r need not read the zone again by itself, so a change of zone shows only after
    // tzset.
    if (std::exchange(lookedAt, now) != now) tzset();
  }
};

// The wall clock where the device is, as if it were UTC.
DateTime ToLocal(DateTime date) {
  const std::time_t seconds = system_clock::to_time_t(date);
  std::tm local{};
  Run::Get<TimeZone>().Look();
  localtime_r(&seconds, &local);
  // At two hours ahead of UTC, 16:05 becomes 18:05. The offset includes summer time. The result is
  // for reading off fields: shifting it again would count the offset twice.
  return date + std::chrono::seconds(local.tm_gmtoff);
}

DateTime DeviceNow() { return DateTime(milliseconds(static_cast<int64_t>(Run::Get<Clock>().Utc() * 1000))); }

// Since the last midnight.
seconds TimeOfDay(DateTime date) { return floor<seconds>(date - floor<days>(date)); }

std::string HourAndMinute(DateTime date) {
  const hh_mm_ss time(TimeOfDay(date));
  return fmt::format("{:02}:{:02}", time.hours().count(), time.minutes().count());
}

std::array<int, 4> Split(int seconds) {
  constexpr int kDay = DateUtil::OneDateTime, kHour = DateUtil::OneHour;
  // 93784 gives 1, 2, 3, 4. Division rounds towards zero, so a negative number has no positive
  // part: -90 gives 0, 0, -1, -30.
  return {seconds / kDay, seconds % kDay / kHour, seconds % kHour / 60, seconds % 60};
}

}  // namespace

int DateUtil::NewDate() { return Run::Get<ServerTimeManager>().GetServerTimestamp(); }
DateTime DateUtil::GetNewDateTime() { return Run::Get<ServerTimeManager>().GetServerTime(); }
// The zone's offset is in it, so it can't be compared with Unix milliseconds.
int64_t DateUtil::GetCurrentMillisecond() { return ToLocal(DeviceNow()).time_since_epoch().count(); }

int DateUtil::GetDateTime(DateTime date) { return Low32(floor<seconds>(date).time_since_epoch().count()); }

// This is 23:59:59.000; a time in the milliseconds after it still belongs to the day but compares
// as later.
DateTime DateUtil::EndTimeOfDay(DateTime date) { return StartTimeOfDay(date) + days(1) - seconds(1); }

DateTime DateUtil::GetFirstDayOfMonth(DateTime date) {
  const year_month_day day(floor<days>(date));
  return sys_days(day.year() / day.month() / 1);
}

DateTime DateUtil::GetWeekFirstDayMon(DateTime date) {
  const sys_days day = floor<days>(date);
  // Subtracting weekdays gives 0 to 6 days whatever their order: Wednesday goes back 2 and Sunday
  // 6, to the Monday before it.
  return day - (weekday(day) - Monday);
}

DateTime DateUtil::GetWeekLastDaySun(DateTime date) { return GetWeekFirstDayMon(date) + days(6); }

bool DateUtil::IsWeekend(DateTime date) {
  const weekday day(floor<days>(date));
  return day == Saturday || day == Sunday;
}

// Both sides are shifted, and today comes from the device's clock, not the server's.
bool DateUtil::IsToday(DateTime date) { return IsDateEqual(ToLocal(date), ToLocal(DeviceNow())); }

int DateUtil::GetSecondsSinceMidnight(int timestamp) {
  return static_cast<int>(TimeOfDay(ToLocal(GetDateTime(timestamp))).count());
}

std::string DateUtil::ToLocalHHmmFormat(int timestamp) {
  return HourAndMinute(ToLocal(GetDateTime(timestamp)));
}

std::string DateUtil::ToCommonFormat(DateTime date) {
  const auto millisecond = (date - floor<seconds>(date)).count();
  // The broken-down time holds whole seconds, so the milliseconds are added by hand, padded to
  // three digits.
  return fmt::format("{:%Y-%m-%d %H:%M:%S}.{:03}", fmt::gmtime(system_clock::to_time_t(date)), millisecond);
}

std::string DateUtil::ToHHmmFormat(int timestamp) { return HourAndMinute(GetDateTime(timestamp)); }

std::array<int, 4> DateUtil::GetDeadlineDateTimeInfoString(int deadline) {
  return Split(deadline - NewDate());
}

Phrase DateUtil::Duration(int seconds) {
  static constexpr const char* kUnits[] = {"time_d", "time_h", "time_m", "time_s"};
  const std::array<int, 4> left = Split(std::max(seconds, 0));
  // Stops at the seconds at the latest, so a duration of 0 still shows a unit.
  size_t first = 0;
  while (first < 3 && left[first] == 0) ++first;
  Phrase text = LanguageHelper::Format(kUnits[first], left[first]);
  // 7265 seconds show 2 hours and 1 minute and drop the 5 seconds; 86405 show 1 day and 0 hours.
  // Below a minute there is no smaller unit to add.
  if (first < 3) text += LanguageHelper::Format(kUnits[first + 1], left[first + 1]);
  // The larger units bring a space for what follows them, which would push a centred text aside.
  return Phrase::Of([text] { return text.Str().substr(0, text.Str().find_last_not_of(' ') + 1); });
}

}  // namespace game
