// Now, and what the calendar and the clock say about a time. Other forms of durations: TimeKit.
#pragma once
#include <array>
#include <string>

#include "engine/core/Phrase.h"
#include "game/shell/time/ServerTimeManager.h"

namespace game {

struct DateUtil {
  static constexpr int OneDateTime = 86400;
  static constexpr int OneHour = 3600;

  // --- Now, by the server's clock: in Unix seconds, and as a date ---
  static int NewDate();
  static DateTime GetNewDateTime();
  static DateTime Tomorrow() { return GetNewDateTime() + std::chrono::days(1); }
  // Milliseconds of the device's clock, as it stands on the wall.
  static int64_t GetCurrentMillisecond();

  // --- Dates and Unix seconds ---
  static DateTime GetDateTime(int64_t timestamp) { return DateTime(std::chrono::seconds(timestamp)); }
  static int GetDateTime(DateTime date);

  // --- Days and weeks, which begin on Monday ---
  static DateTime StartTimeOfDay(DateTime date) { return std::chrono::floor<std::chrono::days>(date); }
  static DateTime NoonOfDay(DateTime date) { return StartTimeOfDay(date) + std::chrono::hours(12); }
  // Its last second.
  static DateTime EndTimeOfDay(DateTime date);
  static DateTime GetFirstDayOfMonth(DateTime date);
  static DateTime GetWeekFirstDayMon(DateTime date);
  static DateTime GetWeekLastDaySun(DateTime date);
  static bool IsWeekend(DateTime date);
  static bool IsDateEqual(DateTime a, DateTime b) { return StartTimeOfDay(a) == StartTimeOfDay(b); }

  // --- Where the player is ---
  // Whether the time falls on the day that it is there now.
  static bool IsToday(DateTime date);
  static int GetSecondsSinceMidnight(int timestamp);
  static std::string ToLocalHHmmFormat(int timestamp);  // "18:05"

  // --- Texts ---
  static std::string ToCommonFormat(DateTime date);  // "2024-02-09 18:05:00.000"
  static std::string ToHHmmFormat(int timestamp);    // "18:05"

  // --- Until a deadline ---
  // Days, hours, minutes and seconds. All are 0 or below when it is over.
  static std::array<int, 4> GetDeadlineDateTimeInfoString(int deadline);
  static std::string GetDatelineString(int deadline) { return Duration(deadline - NewDate()); }

  // The way to write a duration: its two largest units in the player's language, such as "2d 5h"; below 0
  // as 0. CountdownText keeps one up to date.
  static Phrase Duration(int seconds);
};

}  // namespace game
