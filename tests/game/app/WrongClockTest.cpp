// A server's clock that is a year ahead for a while, and put right while somebody plays.
#include "game/shell/time/DateUtil.h"
#include "server/Calendar.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

class WrongClockTest : public testing::Test, protected Farm {
 protected:
  WrongClockTest() : Farm(Level{12}) {}
  void MoveClock(double by) {
    test.clock.SetUtc(test.clock.Utc() + by);
    test.Play(10);
  }
};

TEST_F(WrongClockTest, TheGameGoesOnAfterAReconnect) {
  constexpr double kYear = 365. * server::kDay;
  ASSERT_TRUE(test.PlayToHome());
  MoveClock(kYear);
  MoveClock(-kYear);
  ASSERT_TRUE(test.PlayToHome());
  test.Play(5);
  EXPECT_NEAR(DateUtil::NewDate(), test.clock.Utc(), 2);
  EXPECT_EQ(Differences(), "");
}

}  // namespace
}  // namespace game
