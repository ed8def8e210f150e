/*
 * Holds the hooks to the server's clock, counts days between Unix times, and turns times and
 * durations into text. The hooks and the length of a day live in one ServerClock taken from Run,
 * so a getter has to be installed before GetServerTime can give the server's time. Day arithmetic
 * uses the adjustable TimeOfDay, while the texts use the fixed kDay, so changing the former leaves
 * the texts alone. The duration formatters split their input with Parts, which is also where
 * negative durations become 0.
 */
#include "game/base/kits/TimeKit.h"

#include <chrono>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"

namespace game {

namespace {

constexpr int kDay = 86400;

struct ServerClock {
  int timeOfDay = kDay;
  std::function<int64_t()> getter;
  std::function<void(int64_t)> setter;
  std::function<bool()> isSynced;
};

// A duration as days and what remains below each unit: 90061 gives 1, 1, 1 and 1. Since hours
// stays below 24, a format without a place for days has to use AllHours or it would lose them.
struct Parts {
  int64_t days, hours, minutes, seconds;

  explicit Parts(int64_t duration) {
    duration = std::max<int64_t>(0, duration);
    days = duration / kDay;
    hours = duration / 3600 % 24;
    minutes = duration / 60 % 60;
    seconds = duration % 60;
  }
  int64_t AllHours() const { return days * 24 + hours; }
};

// "1d 2h", or "1d" when the smaller unit is 0.
std::string TwoUnits(int64_t large, char largeUnit, int64_t small, char smallUnit) {
  return small ? fmt::format("{}{} {}{}", large, largeUnit, small, smallUnit)
               : fmt::format("{}{}", large, largeUnit);
}

}  // namespace

int TimeKit::TimeOfDay() { return Run::Get<ServerClock>().timeOfDay; }
// At least 1, because the day methods divide by it.
void TimeKit::SetTimeOfDay(int seconds) { Run::Get<ServerClock>().timeOfDay = std::max(seconds, 1); }

void TimeKit::SetupServerTimeGetter(std::function<int64_t()> serverTimeGetter) {
  Run::Get<ServerClock>().getter = std::move(serverTimeGetter);
}
void TimeKit::SetupServerTimeSetter(std::function<void(int64_t)> serverTimeSetter) {
  Run::Get<ServerClock>().setter = std::move(serverTimeSetter);
}
void TimeKit::SetupIsSyncedTime(std::function<bool()> isSyncedTimeFunc) {
  Run::Get<ServerClock>().isSynced = std::move(isSyncedTimeFunc);
}

int64_t TimeKit::GetServerTime() {
  if (const auto& getter = Run::Get<ServerClock>().getter) return getter();
  LogError("server time getter error, please setup");
  return GetCurrentUnixTimeStamp();
}
void TimeKit::SetServerTime(int64_t timestamp) {
  // Without a setter the call has no effect.
  if (const auto& setter = Run::Get<ServerClock>().setter) setter(timestamp);
}
bool TimeKit::IsSyncedTime() {
  const auto& isSynced = Run::Get<ServerClock>().isSynced;
  // Counts as not synced until a function is installed.
  return isSynced && isSynced();
}

int64_t TimeKit::GetCurrentUnixTimeStamp() { return static_cast<int64_t>(Run::Get<Clock>().Utc()); }
// Multiplied before the cast, so that the fraction of a second survives as milliseconds.
int64_t TimeKit::GetCurrentUnixTimeStampMil() { return static_cast<int64_t>(Run::Get<Clock>().Utc() * 1000); }

int TimeKit::CalculateDailyRemainTime(int64_t currentTime) {
  // 90061 lies 3661 seconds into its day, which leaves 82739 of 86400.
  return TimeOfDay() - static_cast<int>(currentTime % TimeOfDay());
}
bool TimeKit::IsSameDayTimestamp(double unixTimeStamp1, double unixTimeStamp2) {
  return std::trunc(unixTimeStamp1 / TimeOfDay()) == std::trunc(unixTimeStamp2 / TimeOfDay());
}
int64_t TimeKit::CalculateDays(int64_t endTimestamp, int64_t startTimestamp) {
  // Measures the time between the two, wherever midnight falls: from 86399 to 86401 is 2 seconds,
  // so 0 days.
  return std::max<int64_t>(0, endTimestamp - startTimestamp) / TimeOfDay();
}
int64_t TimeKit::CalculateWholeDays(int64_t endTimestamp, int64_t startTimestamp) {
  // Turns each time into the number of its day before subtracting, so 86399 and 86401 are 1 day
  // apart here.
  return std::max<int64_t>(0, endTimestamp / TimeOfDay() - startTimestamp / TimeOfDay());
}

std::string TimeKit::TimeFormatInMinSec(int64_t timeLeft) {
  const Parts t(timeLeft);
  return fmt::format("{:02}:{:02}", t.AllHours() * 60 + t.minutes, t.seconds);
}
std::string TimeKit::TimeFormatInHrsMinSec(int64_t seconds) {
  const Parts t(seconds);
  return fmt::format("{:02}:{:02}:{:02}", t.AllHours(), t.minutes, t.seconds);
}
std::string TimeKit::TimeFormatInHrsMin(int64_t seconds) {
  const Parts t(seconds);
  return fmt::format("{:02}:{:02}", t.AllHours(), t.minutes);
}
std::string TimeKit::TimeFormatInHrsMinString(int64_t seconds) {
  const Parts t(seconds);
  return fmt::format("{}h {}min", t.AllHours(), t.minutes);
}
std::string TimeKit::TimeFormatInDayHrsMinSec(int64_t seconds) {
  const Parts t(seconds);
  // From a day on the seconds are dropped.
  return t.days ? fmt::format("{}d {:02}h:{:02}m", t.days, t.hours, t.minutes)
                : fmt::format("{:02}h:{:02}m:{:02}s", t.hours, t.minutes, t.seconds);
}
std::string TimeKit::TimeLeftFormatInCountDown(int64_t seconds) {
  const Parts t(seconds);
  const std::string time = fmt::format("{:02}:{:02}:{:02}", t.hours, t.minutes, t.seconds);
  return t.days ? fmt::format("{}d {}", t.days, time) : time;
}

std::string TimeKit::TimeLeftFormat(int64_t seconds) {
  const Parts t(seconds);
  // Only the unit directly below the largest is looked at: 86460 seconds give "1d", without the
  // minute.
  if (t.days) return TwoUnits(t.days, 'd', t.hours, 'h');
  if (t.hours) return TwoUnits(t.hours, 'h', t.minutes, 'm');
  if (t.minutes) return TwoUnits(t.minutes, 'm', t.seconds, 's');
  return fmt::format("{}s", t.seconds);
}
std::string TimeKit::TimeLeftFormatSimple(int64_t seconds) {
  // From a day on, seconds alone don't raise the hours.
  const int64_t raised = seconds < kDay ? seconds + 59 : seconds / 60 * 60 + 3540;
  // The addition makes the divisions in Parts round up. 61 seconds become 120, so 2 minutes; 90061
  // is first cut to 90060 and then becomes 93600, which is 26 hours or "1d 2h". From 86341 seconds
  // on, the result is already a full day.
  const Parts t(raised);
  return t.days ? TwoUnits(t.days, 'd', t.hours, 'h') : TwoUnits(t.hours, 'h', t.minutes, 'm');
}

std::string TimeKit::TimeFormationInYearMonthDay(int64_t timestamp) {
  using namespace std::chrono;
  // floor goes down also for times before 1970, where a plain cast would go up towards 1970.
  const year_month_day date(floor<days>(sys_seconds(seconds(timestamp))));
  return fmt::format("{}/{}/{}", int(date.year()), unsigned(date.month()), unsigned(date.day()));
}

std::string TimeKit::TimeFormationInDayHrs(int64_t timestamp) {
  using namespace std::chrono;
  const sys_seconds time{seconds(timestamp)};
  const sys_days day = floor<days>(time);
  // Hours since that day's midnight, so 0 to 23.
  return fmt::format("{}/{}", unsigned(year_month_day(day).day()), floor<hours>(time - day).count());
}

std::optional<std::string> TimeKit::AgoFormat(int64_t lastTime, int64_t currentTime) {
  // The division cuts towards 0, so a lastTime less than a day ahead has 0 days and ends up as
  // "just_now".
  const int64_t seconds = currentTime - lastTime, days = seconds / kDay;
  if (days < 0 || days > 30) return std::nullopt;
  // A week that has begun counts in full: 7 days give 1, 8 give 2 and 30 give 5.
  if (days >= 7) return fmt::format("weeks_ago_format,{}", (days + 6) / 7);
  if (days >= 2) return fmt::format("days_ago_format,{}", days);
  if (days == 1) return "yesterday";
  // The tests run from the longest span down. One hour and one minute have keys without a number,
  // so the counted forms start at two.
  if (seconds >= 7200) return fmt::format("hour_ago_format,{}", seconds / 3600);
  if (seconds >= 3600) return "1_hour_ago";
  if (seconds >= 120) return fmt::format("minutes_ago_format,{}", seconds / 60);
  if (seconds >= 60) return "1_minute_ago";
  return "just_now";
}
std::string TimeKit::AgoFormatII(int64_t lastTime, int64_t currentTime) {
  const int64_t seconds = currentTime - lastTime;
  // Also catches any lastTime ahead of currentTime, however far.
  if (seconds < 3600) return "just_now";
  if (seconds < kDay) return fmt::format("hour_ago_format,{}", seconds / 3600);
  // Ten days show as 7.
  return fmt::format("days_ago_format,{}", std::clamp<int64_t>(seconds / kDay, 1, 7));
}

}  // namespace game
