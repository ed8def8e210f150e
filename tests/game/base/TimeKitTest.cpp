/*
 * Checks how seconds become durations, dates and phrases such as "yesterday", how days are
 * counted, and where the server's time comes from. The formatters need nothing but their arguments
 * and run through tables whose rows sit on both sides of each change of form. The server's time
 * depends on an installed getter, with the clock of the run standing in until there is one.
 */
#include "game/base/kits/TimeKit.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"

using namespace game;

TEST(TimeKit, WritesDurations) {
  const struct {
    std::string (*format)(int64_t);
    int64_t seconds;
    const char* text;
  } cases[] = {
      {TimeKit::TimeFormatInMinSec, 3725, "62:05"},
      {TimeKit::TimeFormatInMinSec, -5, "00:00"},
      {TimeKit::TimeFormatInHrsMinSec, 90061, "25:01:01"},
      {TimeKit::TimeFormatInHrsMin, 90061, "25:01"},
      {TimeKit::TimeFormatInHrsMinString, 90061, "25h 1min"},
      {TimeKit::TimeFormatInDayHrsMinSec, 86399, "23h:59m:59s"},
      {TimeKit::TimeFormatInDayHrsMinSec, 86400, "1d 00h:00m"},
      {TimeKit::TimeLeftFormatInCountDown, 86399, "23:59:59"},
      {TimeKit::TimeLeftFormatInCountDown, 86401, "1d 00:00:01"},
      {TimeKit::TimeLeftFormat, 0, "0s"},
      {TimeKit::TimeLeftFormat, 60, "1m"},
      {TimeKit::TimeLeftFormat, 61, "1m 1s"},
      {TimeKit::TimeLeftFormat, 3601, "1h"},
      {TimeKit::TimeLeftFormat, 86399, "23h 59m"},
      {TimeKit::TimeLeftFormat, 86400, "1d"},
      {TimeKit::TimeLeftFormat, 90061, "1d 1h"},
      {TimeKit::TimeLeftFormatSimple, 0, "0h"},
      {TimeKit::TimeLeftFormatSimple, 5, "0h 1m"},
      {TimeKit::TimeLeftFormatSimple, 3599, "1h"},
      {TimeKit::TimeLeftFormatSimple, 3661, "1h 2m"},
      {TimeKit::TimeLeftFormatSimple, 86399, "1d"},
      {TimeKit::TimeLeftFormatSimple, 86401, "1d"},
      {TimeKit::TimeLeftFormatSimple, 86460, "1d 1h"},
      {TimeKit::TimeLeftFormatSimple, 90000, "1d 1h"},
      {TimeKit::TimeLeftFormatSimple, 172799, "2d"},
      {TimeKit::TimeFormationInYearMonthDay, 1709164799, "2024/2/28"},
      {TimeKit::TimeFormationInYearMonthDay, 1709164800, "2024/2/29"},
  };
  // 90061 is one day, one hour, one minute and one second. TimeLeftFormat cuts what is too small,
  // so 3601 is just "1h". The simple form rounds up: 3661 s become 62 minutes, "1h 2m". From a day
  // on it rounds whole minutes up to hours, so 86460 gives "1d 1h" while the single second in
  // 86401 is dropped.
  for (const auto& c : cases) EXPECT_EQ(c.format(c.seconds), c.text) << c.seconds;
}

TEST(TimeKit, TellsHowLongAgoSomethingWas) {
  constexpr int64_t kHour = 3600, kDay = 86400, now = 1700000000;
  // A negative age lies in the future. Less than a day ahead still reads as just now; a full day
  // ahead has no fine text.
  const struct {
    int64_t ago;
    std::optional<std::string> fine;
    const char* coarse;
  } cases[] = {
      {-kDay, std::nullopt, "just_now"},
      {-kDay + 1, "just_now", "just_now"},
      {59, "just_now", "just_now"},
      {60, "1_minute_ago", "just_now"},
      {119, "1_minute_ago", "just_now"},
      {120, "minutes_ago_format,2", "just_now"},
      {kHour, "1_hour_ago", "hour_ago_format,1"},
      {2 * kHour, "hour_ago_format,2", "hour_ago_format,2"},
      {kDay - 1, "hour_ago_format,23", "hour_ago_format,23"},
      {30 * kHour, "yesterday", "days_ago_format,1"},
      {2 * kDay, "days_ago_format,2", "days_ago_format,2"},
      {7 * kDay, "weeks_ago_format,1", "days_ago_format,7"},
      {8 * kDay, "weeks_ago_format,2", "days_ago_format,7"},
      {31 * kDay - 1, "weeks_ago_format,5", "days_ago_format,7"},
      {31 * kDay, std::nullopt, "days_ago_format,7"},
  };
  for (const auto& c : cases) {
    // Weeks are rounded up: 8 days make 2, and a second short of 31 days is 30 whole days, which
    // make 5. At 31 days the fine form gives up.
    EXPECT_EQ(TimeKit::AgoFormat(now - c.ago, now), c.fine) << c.ago;
    // The coarse form knows no minutes or weeks and stops counting at 7 days.
    EXPECT_EQ(TimeKit::AgoFormatII(now - c.ago, now), c.coarse) << c.ago;
  }
}

TEST(TimeKit, CountsDays) {
  engine::Run run;
  // At midnight a whole day remains, not zero.
  EXPECT_EQ(TimeKit::CalculateDailyRemainTime(0), 86400);
  EXPECT_EQ(TimeKit::CalculateDailyRemainTime(86399), 1);
  // The fraction must be cut and not rounded, or 86399.9 would land on the next day.
  EXPECT_FALSE(TimeKit::IsSameDayTimestamp(86399.9, 86400));
  // The two times are two seconds apart with a midnight between them. CalculateDays counts full
  // spans of 86400 s, so 0; CalculateWholeDays compares the dates, so 1, and gives 0 instead of -1
  // when the order is turned round.
  EXPECT_EQ(TimeKit::CalculateDays(86401, 86399), 0);
  EXPECT_EQ(TimeKit::CalculateWholeDays(86401, 86399), 1);
  EXPECT_EQ(TimeKit::CalculateWholeDays(86399, 86401), 0);
}

TEST(TimeKit, ServerTimeComesFromWhoeverInstalledIt) {
  engine::Run run;
  engine::LogCapture log;
  engine::Run::Get<engine::Clock>().SetUtc(1700000000.9);
  EXPECT_EQ(TimeKit::GetServerTime(), 1700000000);
  EXPECT_TRUE(log.Has("server time getter error, please setup"));
  TimeKit::SetupServerTimeGetter([] { return int64_t{5000000000}; });
  // The value needs more than 32 bits. With the getter in place no second error is logged.
  EXPECT_EQ(TimeKit::GetServerTime(), 5000000000);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}
