/*
 * Checks the date helpers against one fixed Friday: the borders of days, weeks and months in UTC,
 * the device's day in its own time zone, and the text for the time left until a deadline. The zone
 * test changes the TZ variable of the whole process and has to put it back, or later tests would
 * run in the wrong zone.
 */
#include "game/shell/time/DateUtil.h"

#include <cstdlib>
#include <ctime>

#include "engine/core/Run.h"

namespace game {
namespace {

constexpr int kFriday = 1707501900;  // 2024-02-09 18:05:00 UTC

// Nineteen characters hold the date and the time down to the second; anything the format adds
// after them is cut off.
std::string ToText(DateTime date) { return DateUtil::ToCommonFormat(date).substr(0, 19); }

TEST(DateUtilTest, KnowsWhenDaysWeeksAndMonthsBegin) {
  const DateTime friday = DateUtil::GetDateTime(kFriday), sunday = friday + std::chrono::days(2);
  EXPECT_EQ(DateUtil::GetDateTime(friday), kFriday);
  EXPECT_EQ(ToText(DateUtil::StartTimeOfDay(friday)), "2024-02-09 00:00:00");
  EXPECT_EQ(ToText(DateUtil::NoonOfDay(friday)), "2024-02-09 12:00:00");
  EXPECT_EQ(ToText(DateUtil::EndTimeOfDay(friday)), "2024-02-09 23:59:59");
  EXPECT_EQ(ToText(DateUtil::GetFirstDayOfMonth(friday)), "2024-02-01 00:00:00");
  // Weeks begin on Monday. Sunday the 11th is the edge case: it must still belong to the week of
  // the 5th and not begin the next one.
  for (const DateTime day : {friday, sunday}) {
    EXPECT_EQ(ToText(DateUtil::GetWeekFirstDayMon(day)), "2024-02-05 00:00:00");
    EXPECT_EQ(ToText(DateUtil::GetWeekLastDaySun(day)), "2024-02-11 00:00:00");
  }
  EXPECT_FALSE(DateUtil::IsWeekend(friday));
  EXPECT_TRUE(DateUtil::IsWeekend(sunday));
  EXPECT_EQ(DateUtil::ToHHmmFormat(kFriday), "18:05");
}

TEST(DateUtilTest, TheDevicesDayIsThatOfItsTimeZone) {
  engine::Run run;
  const char* known = std::getenv("TZ");
  // Copied, because the text that getenv points to may be gone after setenv. From then on the
  // pointer just tells whether TZ was set at all.
  const std::string zone = known ? known : "";
  // In this notation the sign is reversed, so -9 lies east of UTC: 18:05 becomes 03:05 on the
  // tenth.
  setenv("TZ", "FAR-9", true);  // nine hours ahead: the tenth has begun there
  tzset();
  run.Get<Clock>().SetUtc(kFriday);
  EXPECT_EQ(DateUtil::ToLocalHHmmFormat(kFriday), "03:05");
  EXPECT_EQ(DateUtil::GetSecondsSinceMidnight(kFriday), 3 * 3600 + 300);
  // The offset of the zone is part of the result. The factor is an int64_t because the product is
  // too large for an int.
  EXPECT_EQ(DateUtil::GetCurrentMillisecond(), (kFriday + 9 * 3600) * int64_t(1000));
  // Eight hours later it is 11:05 on the tenth there, the same day. Four hours earlier it is 23:05
  // on the ninth, which is no longer today, although the UTC date is the same.
  EXPECT_TRUE(DateUtil::IsToday(DateUtil::GetDateTime(kFriday + 8 * 3600)));
  EXPECT_FALSE(DateUtil::IsToday(DateUtil::GetDateTime(kFriday - 4 * 3600)));
  known ? setenv("TZ", zone.c_str(), true) : unsetenv("TZ");
  tzset();
}

TEST(DateUtilTest, ADeadlineShowsItsTwoLargestUnits) {
  engine::Run run;
  run.Get<ServerTimeManager>().SetTimeStamp(kFriday);
  const std::pair<int, std::string> kCases[] = {
      {90061, "time_dtime_h"}, {3600, "time_htime_m"}, {61, "time_mtime_s"}, {59, "time_s"}, {-5, "time_s"}};
  for (const auto& [left, text] : kCases) EXPECT_EQ(DateUtil::GetDatelineString(kFriday + left), text);
  EXPECT_EQ(DateUtil::GetDeadlineDateTimeInfoString(kFriday + 90061), (std::array{1, 1, 1, 1}));
}

}  // namespace
}  // namespace game
