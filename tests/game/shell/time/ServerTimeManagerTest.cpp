#include "game/shell/time/ServerTimeManager.h"

#include "engine/Engine.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/shell/time/DateUtil.h"
#include "tests/game/scene/Farm.h"

namespace game {
namespace {

constexpr int kMidnight = 1707523200;  // 2024-02-10 00:00:00 UTC

class ServerTimeManagerTest : public testing::Test {
 protected:
  ServerTimeManagerTest() {
    midnights = Subscribe<NewDay>([this](const NewDay&) { ++days; });
  }
  void Wait(double seconds, double frame = 0.25) {
    for (; seconds > 0; seconds -= frame) run.Get<Engine>().Step(frame);
  }

  engine::Run run;
  LogCapture log;
  Clock& clock = run.Get<Clock>();
  ServerTimeManager& time = run.Get<ServerTimeManager>();
  int days = 0;
  Subscription midnights;
};

TEST_F(ServerTimeManagerTest, GoesOnFromTheLastTimeThatTheServerGave) {
  clock.SetUtc(kMidnight + 100.5);
  EXPECT_EQ(DateUtil::NewDate(), kMidnight + 100);  // to the nearest, and a half to the even one
  EXPECT_EQ(DateUtil::ToCommonFormat(DateUtil::GetNewDateTime()), "2024-02-10 00:01:40.500");

  clock.Sleep(0.4);
  time.SetTimeStamp(5000);
  clock.Sleep(0.99);
  EXPECT_EQ(DateUtil::NewDate(), 5000);
  clock.Sleep(0.01);
  EXPECT_EQ(DateUtil::NewDate(), 5001);
  clock.SetUtc(0);  // the player may set the device's clock to anything
  clock.Sleep(3 * 86400);
  EXPECT_EQ(DateUtil::NewDate(), 5001 + 3 * 86400);
  time.SetTimeStamp(4000);
  time.SetTimeStamp(0);  // a refused question
  EXPECT_EQ(DateUtil::NewDate(), 4000);
}

TEST_F(ServerTimeManagerTest, EachMidnightBringsOneRefresh) {
  clock.SetUtc(kMidnight - 90000);
  time.InitSeverTime();
  time.SetTimeStamp(kMidnight - 3);  // correcting the device's date is no midnight
  Wait(2);
  EXPECT_EQ(days, 0);
  Wait(5);
  EXPECT_EQ(days, 1);
  EXPECT_TRUE(log.Has("2024-02-09"));
  // A midnight that passes while the game is in the background counts, too.
  clock.Sleep(86400);
  Wait(5);
  EXPECT_EQ(days, 2);
  time.StopSyncServerTime();
  clock.Sleep(86400);
  Wait(5);
  EXPECT_EQ(days, 2);
}

TEST_F(ServerTimeManagerTest, AfterAWrongClockWasPutRightEachMidnightCountsAgain) {
  time.InitSeverTime();
  time.SetTimeStamp(kMidnight + 365 * 86400);
  Wait(2);
  time.SetTimeStamp(kMidnight - 3);
  Wait(2);
  days = 0;
  Wait(5);
  EXPECT_EQ(days, 1);
  time.SetTimeStamp(kMidnight - 1);  // a clock that was a little fast
  Wait(5);
  EXPECT_EQ(days, 1);
}

TEST_F(ServerTimeManagerTest, AsksForTheTimeEveryTenMinutes) {
  const auto requests = [this] {
    return std::ranges::count_if(
        log.Lines(), [](const LogLine& line) { return line.text.starts_with("RequestServerTime"); });
  };
  time.InitSeverTime();
  Wait(599, 1);
  EXPECT_EQ(requests(), 0);
  Wait(602, 1);
  EXPECT_EQ(requests(), 2);
}

class GameClockTest : public testing::Test, protected Farm {
 protected:
  GameClockTest() : Farm(Level{2}) {}
};

// A wait of a minute would begin at 1:01.
TEST_F(GameClockTest, IsNoPartOfASecondBehindTheServers) {
  ASSERT_TRUE(test.PlayToHome());
  const auto fraction = [&] { return std::fmod(test.clock.Utc(), 1.); };
  ASSERT_TRUE(test.PlayUntil([&] { return fraction() > 0.5 && fraction() < 0.6; }, 2));
  engine::Run::Get<ServerTimeManager>().RequestServerTime();
  test.Play(1.5);
  ASSERT_TRUE(test.PlayUntil([&] { return fraction() > 0.2 && fraction() < 0.3; }, 2));
  EXPECT_EQ(DateUtil::NewDate(), server::Now());
}

}  // namespace
}  // namespace game
