/*
 * Checks a label that shows the time left and calls back at its end, once for a given moment and
 * once for midnight, by letting time pass or moving the server's clock.
 */
#include "game/ui/widgets/CountdownText.h"

#include <gmock/gmock.h>

#include "game/shell/time/DateUtil.h"
#include "tests/game/ui/AtHome.h"

namespace game {
namespace {

using CountdownTextTest = AtHome;

TEST_F(CountdownTextTest, CountsDownAndTellsItsEndOnce) {
  CountdownText& label = *Box::Create("time", canvas->object, {400, 50})->object->Add<CountdownText>();
  int ends = 0;
  // 90061 seconds are 1 day, 1 hour, 1 minute and 1 second; the two largest units are shown.
  // Adding 100 would betray this callback if the next Until ran it.
  label.Until(DateUtil::NewDate() + 90061, [&] { ends += 100; });
  EXPECT_EQ(label.text, "1d 1h");
  label.Until(DateUtil::NewDate() + 3, [&] { ++ends; });
  test.Play(1);
  EXPECT_THAT(label.text.Str(), testing::AnyOf("2s", "1s"));
  EXPECT_EQ(ends, 0);
  test.Play(4);
  EXPECT_EQ(label.text, "0s");
  EXPECT_EQ(ends, 1);
}

TEST_F(CountdownTextTest, TheDayIsCountedDownEachDay) {
  const auto midnight = DateUtil::GetDateTime(DateUtil::StartTimeOfDay(DateUtil::Tomorrow()));
  engine::Run::Get<ServerTimeManager>().SetTimeStamp(midnight - 30);
  CountdownText& label = *Box::Create("time", canvas->object, {400, 50})->object->Add<CountdownText>();
  label.UntilMidnight();
  EXPECT_EQ(label.text, "30s");
  // At midnight the count starts over: two seconds later 86398 are left, which is 23h 59m 58s.
  engine::Run::Get<ServerTimeManager>().SetTimeStamp(midnight);
  test.Play(2);
  EXPECT_EQ(label.text, "23h 59m");
}

}  // namespace
}  // namespace game
