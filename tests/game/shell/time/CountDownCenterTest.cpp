/*
 * Plays countdowns that are known by name and shared by their listeners. The end of a countdown is
 * tied to the server's time, so late frames and clock corrections change what is told next.
 * Listeners belong to an owner, either a component or a plain address, and leave by being removed,
 * replaced or destroyed with their object. The listeners here add what they hear to one string,
 * and Told returns and empties it.
 */
#include "game/shell/time/CountDownCenter.h"

#include "engine/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/Object.h"
#include "game/shell/time/ServerTimeManager.h"

namespace game {
namespace {

struct Label : Component {};

class CountDownCenterTest : public testing::Test {
 protected:
  // A small fixed time keeps the sums easy, above all for the countdown to the end of the day.
  CountDownCenterTest() { run.Get<ServerTimeManager>().SetTimeStamp(1000); }
  void Wait(double seconds) {
    // A quarter is exact in binary, so a second is exactly four steps and no rounding error adds a
    // fifth.
    for (; seconds > 0; seconds -= 0.25) run.Get<Engine>().Step(0.25);
  }
  CountDownCenter::Listener Tell(std::string name = "") {
    return [this, name](int left) { told += name + std::to_string(left) + " "; };
  }
  std::string Told() { return std::exchange(told, ""); }

  engine::Run run;
  std::string told;
  Label* label = Object::Create("label")->Add<Label>();
};

TEST_F(CountDownCenterTest, TellsEverySecondAndTheEnd) {
  CountDownCenter::StartCountdownWithMonoListener(3, "sale", label, Tell());
  EXPECT_EQ(Told(), "3 ");
  Wait(4);
  EXPECT_EQ(Told(), "2 1 0 ");
  EXPECT_FALSE(CountDownCenter::IsCountDownRunning("sale"));

  CountDownCenter::StartCountdownWithMonoListener(0, "sale", label, Tell());
  EXPECT_EQ(Told(), "0 ");
  CountDownCenter::StartCountdownWithMonoListener(100, "sale", label, Tell());
  // After the sleep the next frame tells 5 and the following second 4; the values from 99 to 6 are
  // skipped, not caught up on.
  run.Get<Clock>().Sleep(95);  // a frame that comes late tells where it stands
  Wait(1);
  EXPECT_EQ(Told(), "100 5 4 ");
  CountDownCenter::ResetCountDownSeconds(2, "sale");
  Wait(3);
  EXPECT_EQ(Told(), "2 1 0 ");
}

TEST_F(CountDownCenterTest, ACorrectedClockMovesTheEndButNothingCountsUp) {
  CountDownCenter::StartCountdownWithMonoListener(20, "sale", label, Tell());
  // The end lies at 1020, so setting the clock from 1000 to 1005 leaves 15. After a second it is
  // 1006 with 14 told; setting it back to 1003 makes 17 left, and nothing is told until the count
  // falls below 14 again.
  run.Get<ServerTimeManager>().SetTimeStamp(1005);
  Wait(1);
  EXPECT_EQ(Told(), "20 15 14 ");
  run.Get<ServerTimeManager>().SetTimeStamp(1003);
  Wait(3);
  EXPECT_EQ(Told(), "");
  Wait(2);
  EXPECT_EQ(Told(), "13 12 ");
}

TEST_F(CountDownCenterTest, ListenersShareACountdownAndLeaveIt) {
  const int module = 0;
  CountDownCenter::StartCountdownWithListener(9, "sale", &module, Tell("a"));
  CountDownCenter::AddMonoListener("sale", label, Tell("b"));
  CountDownCenter::AddMonoListener("sale", label, Tell("c"));  // in place of b
  // Each listener that joins makes the countdown tell everyone the current value: a alone, then a
  // and b, then a and c, as c has the same owner as b and takes its place.
  EXPECT_EQ(Told(), "a9 a9 b9 a9 c9 ");
  label->object->DestroyNow();
  Wait(1);
  EXPECT_EQ(Told(), "a8 ");
  CountDownCenter::RemoveListener("sale", &module);
  Wait(1);
  EXPECT_EQ(Told(), "");
  // Without any listener the countdown still runs, unlike one that was joined and then left with
  // ExitCountDown.
  EXPECT_TRUE(CountDownCenter::IsCountDownRunning("sale"));

  // Starting a countdown again removes all its other listeners.
  CountDownCenter::StartCountdownWithListener(9, "sale", &module, Tell("d"));
  CountDownCenter::StartCountdownWithListener(5, "sale", &told, Tell("e"));
  EXPECT_EQ(Told(), "d9 e5 ");
  CountDownCenter::StopAllCountdown();
  Wait(6);
  EXPECT_EQ(Told(), "");
}

TEST_F(CountDownCenterTest, AListenerMayStartTheSameCountdownAgain) {
  int rounds = 0;
  CountDownCenter::Listener again = [&](int left) {
    // Starts the countdown again from within its own last call. That happens after the first and
    // second round; at the third ++rounds is 3 and it ends, after 6 of the 10 seconds.
    if (left == 0 && ++rounds < 3) CountDownCenter::StartCountdownWithMonoListener(2, "round", label, again);
  };
  CountDownCenter::StartCountdownWithMonoListener(2, "round", label, again);
  LogCapture log;
  CountDownCenter::StartCountdownWithListener(2, "broken", &log, [](int) { throw std::runtime_error("no"); });
  Wait(10);
  EXPECT_EQ(rounds, 3);
  // The listener throws at 2, 1 and 0, so a failure is logged each time and stops neither this
  // countdown nor the other.
  EXPECT_EQ(log.Count(LogLevel::Error), 3);
}

TEST_F(CountDownCenterTest, WhoeverJoinsSharesTheCountdown) {
  Label* other = Object::Create("other")->Add<Label>();
  CountDownCenter::JoinDayCountDownMono(label, Tell("a"));
  Wait(1);
  CountDownCenter::JoinDayCountDownMono(other, Tell("b"));
  // A day has 86400 seconds and the clock stands at 1000, which leaves 85400. When b joins a
  // second later, a is told 85399 a second time.
  EXPECT_EQ(Told(), "a85400 a85399 a85399 b85399 ");

  CountDownCenter::JoinCountDown(50, "stall", label, Tell("c"));
  // The countdown is already running, so the 90 is ignored and both hear 50. It ends when the last
  // one who joined has left.
  CountDownCenter::JoinCountDown(90, "stall", other, Tell("d"));
  EXPECT_EQ(Told(), "c50 c50 d50 ");
  CountDownCenter::ExitCountDown("stall", label);
  EXPECT_TRUE(CountDownCenter::IsCountDownRunning("stall"));
  CountDownCenter::ExitCountDown("stall", other);
  EXPECT_FALSE(CountDownCenter::IsCountDownRunning("stall"));
}

}  // namespace
}  // namespace game
