// The server's time, days on it, and durations as texts. Times are Unix seconds; std::chrono turns them into
// dates. A day is a UTC day, and a duration below 0 shows as 0.
#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace game {

struct TimeKit {
  // The seconds of a day as "Days" below counts them; a developer may make days pass faster.
  static int TimeOfDay();
  static void SetTimeOfDay(int seconds);

  // --- The server's clock, as whoever knows it installs it ---
  static void SetupServerTimeGetter(std::function<int64_t()> serverTimeGetter);
  static void SetupServerTimeSetter(std::function<void(int64_t)> serverTimeSetter);
  static void SetupIsSyncedTime(std::function<bool()> isSyncedTimeFunc);
  // Without a getter: the device's time, and an error in the log.
  static int64_t GetServerTime();
  static void SetServerTime(int64_t timestamp);
  static bool IsSyncedTime();

  // The device's clock.
  static int64_t GetCurrentUnixTimeStamp();
  static int64_t GetCurrentUnixTimeStampMil();

  // --- Days ---
  // Seconds to the next midnight: a whole day at midnight itself.
  static int CalculateDailyRemainTime(int64_t currentTime);
  static bool IsSameDayTimestamp(double unixTimeStamp1, double unixTimeStamp2);
  // Whole days between the two, and midnights between them; 0 when the start isn't before the end.
  static int64_t CalculateDays(int64_t endTimestamp, int64_t startTimestamp);
  static int64_t CalculateWholeDays(int64_t endTimestamp, int64_t startTimestamp);

  // --- Clocks that run, each with 90061 seconds (a day, an hour, a minute and a second) as the example. How
  // long something takes is told by DateUtil::Duration ---
  static std::string TimeFormatInMinSec(int64_t timeLeft);        // 1501:01
  static std::string TimeFormatInHrsMinSec(int64_t seconds);      // 25:01:01
  static std::string TimeFormatInHrsMin(int64_t seconds);         // 25:01
  static std::string TimeFormatInHrsMinString(int64_t seconds);   // 25h 1min
  static std::string TimeFormatInDayHrsMinSec(int64_t seconds);   // 1d 01h:01m, and 01h:01m:01s below a day
  static std::string TimeLeftFormatInCountDown(int64_t seconds);  // 1d 01:01:01, and 01:01:01 below a day
  // The two largest units, without those that are 0. Simple raises what is left to the next hour or minute.
  static std::string TimeLeftFormat(int64_t seconds);        // 1d 1h
  static std::string TimeLeftFormatSimple(int64_t seconds);  // 1d 2h

  // "2024/2/9", the date of a time.
  static std::string TimeFormationInYearMonthDay(int64_t timestamp);

  // "9/17", its day of the month and its hour.
  static std::string TimeFormationInDayHrs(int64_t timestamp);

  // How long ago: the key of a localised text, or "key,number" where the text takes a number.
  // Nothing for more than 30 days or a time that is still a day ahead.
  static std::optional<std::string> AgoFormat(int64_t lastTime, int64_t currentTime);
  // In hours and days only, a week at most.
  static std::string AgoFormatII(int64_t lastTime, int64_t currentTime);
};

}  // namespace game
