// What the smaller games share.
#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "game/minigames/merge/framework/ChessPoolInit.h"
#include "game/minigames/merge/framework/EventManager.h"
#include "game/minigames/merge/framework/LogRelays.h"
#include "game/minigames/merge/framework/ObjectPool.h"
#include "game/minigames/merge/framework/Timer.h"
#include "game/minigames/merge/framework/VibrationSystem.h"
#include "game/shell/Vibration.h"

namespace game {
namespace {

// The first listener removes the second while the first trigger is under way. That round still
// reaches both, so b1 is heard, and the next round reaches only the first: "a1 b1 a2 ".
TEST(EventManagerTest, ListenersHearInTheirOrderAndANameKeepsItsValues) {
  EventManager events;
  std::string heard;
  // Captured by reference, since the first listener is registered before the second has an id. It
  // must be filled in before the first trigger.
  EventManager::Id second = 0;
  events.AddEventListener<int>("born", [&](int id) {
    heard += fmt::format("a{} ", id);
    events.RemoveEventListener("born", second);
  });
  second = events.AddEventListener<int>("born", [&](int id) { heard += fmt::format("b{} ", id); });
  events.EventTrigger("born", 1);
  events.EventTrigger("born", 2);
  // The leading space makes another name, so nobody hears the 3.
  events.EventTrigger(" born", 3);
  EXPECT_EQ(heard, "a1 b1 a2 ") << "who was removed meanwhile is still told";
  EXPECT_THROW(events.EventTrigger("born"), std::logic_error);
  EXPECT_THROW(events.AddEventListener<bool>("born", [](bool) {}), std::logic_error);
  // This also forgets which value types the name had, so "born" can be taken again with a bool.
  events.RemoveAllEventListener();
  events.AddEventListener<bool>("born", [&](bool) { heard = "new"; });
  events.EventTrigger("born", true);
  EXPECT_EQ(heard, "new");
}

struct TimerTest : testing::Test {
  engine::Run run;
  // The seconds are those of one frame: Pass(0.5, 4) lets two seconds go by. The clock steps
  // first, so that scheduler and world already meet the new time.
  void Pass(double seconds, int frames = 1) {
    for (int i = 0; i < frames; ++i) {
      run.Get<Clock>().Step(seconds);
      run.Get<Scheduler>().Step();
      run.Get<World>().Update();
    }
  }
};

TEST_F(TimerTest, ACountdownTellsEachSecondAndStandsStillWhilePaused) {
  std::string told;
  const auto id = Timer::Countdown(
      3, [&] { told += "done"; }, [&](int left) { told += fmt::format("{} ", left); });
  Pass(0.1);
  Pass(0.5, 2);
  EXPECT_EQ(told, "3 2 ");
  // 1.1 seconds have run: 3 was told at the start, 2 after the first second. The sixty seconds of
  // the pause must not be added to the elapsed time.
  Timer::Pause(id);
  Pass(1, 60);
  EXPECT_NEAR(TimerManager::Instance().GetTimeElapsed(id).value(), 1.1f, 0.01f);
  Timer::Resume(id);
  Pass(0.5, 4);
  EXPECT_EQ(told, "3 2 1 0 done");
  // The timer has already ended at this point, and cancelling it must change nothing.
  Timer::Cancel(id);
  Pass(5);
  EXPECT_EQ(told, "3 2 1 0 done");
}

TEST_F(TimerTest, TimersMayBeginAndEndOthersAndGoWithTheirOwner) {
  int calls = 0;
  Object* owner = Object::Create("owner");
  Timer::WaitFrame(
      2, [&] { calls += 100; }, owner);
  // With frames of 0.4 seconds the outer wait ends in the third frame, at 1.2, and the inner one
  // about a second later, well within the 3.2 seconds played.
  Timer::WaitTime(1, [&] { Timer::WaitTime(1, [&] { ++calls; }); });
  const auto cancelled = Timer::WaitTime(1, [&] { calls += 10; });
  // One frame is 0.4 seconds, so the cancellation comes before the wait of one second is over and
  // the 10 is never added.
  Timer::WaitFrame(1, [&] { Timer::Cancel(cancelled); });
  owner->DestroyNow();
  Pass(0.4, 8);
  EXPECT_EQ(calls, 1);
}

TEST_F(TimerTest, WhatFailsInTheEndIsTriedAgain) {
  int tries = 0;
  // The first two calls throw and the third returns. Five seconds would be enough for more calls,
  // so exactly 3 also shows that a success ends the timer.
  Timer::WaitTime(1, [&] {
    if (++tries < 3) throw std::runtime_error("not yet");
  });
  Pass(0.5, 10);
  EXPECT_EQ(tries, 3);
}

TEST_F(TimerTest, AWaveOfVibrationRestsWhereItHasNoStrengthAndRepeatsUntilItIsCancelled) {
  std::vector<int> pulses;
  run.Get<Vibrator>().vibrate = [&](int milliseconds, int) { pulses.push_back(milliseconds); };
  VibrationSystem::PlayVibration(VibrationType(7));
  Vibration::VibrateNope();
  Pass(0.01, 40);
  EXPECT_EQ(pulses, (std::vector{18, 50, 50}));
  VibrationSystem::PlayWaveVibration({{100, 20}, {9, 9}}, 1);
  Pass(0.01, 16);
  Vibration::Cancel();
  // Taken after the cancellation: the wave has to add at least three pulses to the three before
  // it, and then none.
  const size_t count = pulses.size();
  EXPECT_GT(count, 5u);
  Pass(0.01, 10);
  EXPECT_EQ(pulses.size(), count);
}

struct Piece : MonoItem {
  int pops = 0;
  void OnPop() override { ++pops; }
};

TEST_F(TimerTest, AnItemThatWasGivenBackIsLentAgain) {
  ObjectPool<Piece> pool;
  EXPECT_EQ(pool.PopObject("piece", nullptr), nullptr);
  pool.AddObjectPrefab("piece", *Object::CreatePattern("pattern")->Add<Piece>());
  Piece* first = pool.PopObject("piece", nullptr);
  Piece* second = pool.PopObject("piece", nullptr);
  EXPECT_NE(first, second);
  pool.PushObject(first);
  EXPECT_FALSE(first->object->ActiveSelf());
  EXPECT_EQ(pool.PopObject("piece", nullptr), first);
  // The item was lent twice but counts one pop, so OnPop doesn't tell of every loan.
  EXPECT_EQ(first->pops, 1);
  // An item destroyed while it is lent must not keep the pool from handing out another.
  second->object->DestroyNow();
  EXPECT_NE(pool.PopObject("piece", nullptr), nullptr);
}

TEST_F(TimerTest, ADelayMayBeAskedForByNameUntilItsRelayIsGone) {
  int calls = 0;
  // Asks for a delay of one second and plays two, so a relay that listens has called back by the
  // time this returns.
  const auto ask = [&] {
    run.Get<EventManager>().EventTrigger(EventNameType::EVT_REGISTER_TIMER, 1.f,
                                         std::function<void()>([&] { ++calls; }));
    Pass(0.5, 4);
  };
  auto& relay = MushRoomVantorLogHandler::Instance();
  relay.InitData();
  relay.InitData();
  ask();
  EXPECT_EQ(calls, 1) << "the second registration is ignored";
  run.Get<EventManager>().RemoveAllEventListener();
  relay.InitData();
  ask();
  EXPECT_EQ(calls, 2) << "a relay that was removed with all others comes back";
  relay.object->DestroyNow();
  ask();
  EXPECT_EQ(calls, 2);
}

TEST_F(TimerTest, AMergeBoardsPatternsAreKnownByTheirNames) {
  auto* patterns = Object::Create("patterns")->Add<ChessPoolInit>();
  patterns->chess = {Object::CreatePattern("ChessView")->Add<Piece>()};
  patterns->orderChessView = Object::CreatePattern("OrderChessView")->Add<Piece>();
  // One frame has to pass before the patterns can be asked for by the names of their objects. No
  // CoverItem was given, so that name yields null.
  Pass(0.1);
  auto& pool = run.Get<ObjectPool<MonoItem>>();
  EXPECT_TRUE(pool.PopObject("ChessView", nullptr));
  EXPECT_TRUE(pool.PopObject("OrderChessView", nullptr));
  EXPECT_FALSE(pool.PopObject("CoverItem", nullptr));
}

}  // namespace
}  // namespace game
