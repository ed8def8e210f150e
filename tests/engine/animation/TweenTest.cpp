/*
 * Runs tweens on one object and its light, in frames of fixed length, and compares the values with
 * sums done by hand. Stage owns the Run and the object; its Wait steps the clock, the scheduler,
 * the world and the tweens. Tests that need frames of another length step the clock and the tweens
 * themselves. Callbacks append letters to told, so one string shows which of them ran, how often
 * and in what order. A Path, which needs no clock, is checked at the end.
 */
#include "engine/animation/Tween.h"

#include "engine/animation/Tweens.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"

using namespace engine;

namespace {

struct Light : Component {
  float power = 0;
  Color color{0, 0, 0, 1};
};

// The Run comes first because the fields after it are looked up or created through it.
struct Stage {
  Run run;
  Clock& clock = Run::Get<Clock>();
  World& world = Run::Get<World>();
  Tweens& tweens = Run::Get<Tweens>();
  Object* object = Object::Create("box");
  Light* light = object->Add<Light>();
  std::string told;

  // Frames last 0.05 s at most, and the last one takes what remains: 0.13 becomes 0.05, 0.05 and
  // 0.03. The clock steps first so that everything after it sees the new time.
  void Wait(double seconds) {
    for (; seconds > 1e-9; seconds -= 0.05) {
      clock.Step(std::min(seconds, 0.05));
      Run::Get<Scheduler>().Step();
      world.Update();
      tweens.Step();
      world.LateUpdate();
    }
  }
  // The function keeps a pointer to this Stage, so it must not outlive the test.
  std::function<void()> Tell(char c) {
    return [this, c] { told += c; };
  }
};
struct TweenTest : testing::Test, Stage {};

}  // namespace

// Its loops by then would be more than an int holds.
TEST_F(TweenTest, EndsHoweverShort) {
  Tween::Move(object, {1, 0, 0}, 1e-10f, {.onComplete = Tell('a')});
  Wait(1);
  EXPECT_EQ(told, "a");
}

TEST_F(TweenTest, GoesOnByOneStepAfterALateFrame) {
  tweens.longestStep = 0.03;
  Tween::Move(object, {1, 0, 0}, 1, {.ease = Ease::Linear});
  const auto play = [this](std::initializer_list<double> frames) {
    for (const double seconds : frames) {
      clock.Step(seconds);
      tweens.Step();
    }
    return object->LocalPosition().x;
  };
  // Each late frame counts as longestStep: 0.03 + 0.03 + 0.02 = 0.08.
  EXPECT_NEAR(play({3, 0.04, 0.02}), 0.08f, 1e-5f);
  const float slow = play({0.1, 0.1, 0.1, 0.1});
  // Once several frames in a row were slow, the limit no longer holds and two frames of 0.1 move
  // by the full 0.2. Otherwise a slow machine would play everything in slow motion.
  EXPECT_NEAR(play({0.1, 0.1}), slow + 0.2f, 1e-5f) << "it is always slow";
}

TEST_F(TweenTest, IsSeenToMoveHoweverSlowAllFramesAre) {
  Tween::To<&Light::power>(light, 1, 100);  // there is always something that moves
  // Eight slow frames in a row come first, so that what is measured below doesn't begin with a
  // single late frame.
  for (int i = 0; i < 8; ++i) {
    clock.Step(0.3);
    tweens.Step();
  }
  // Returns how many frames the move took and in how many of them the object came closer. The
  // limit of 20 ends the loop if it never arrives.
  const auto frames = [this](float seconds, float delay) {
    object->SetLocalPosition(Vec3(0));
    Tween::Move(object, {1, 0, 0}, seconds, {.delay = delay});
    int frame = 0, seen = 0;
    while (object->LocalPosition().x < 1 && frame < 20) {
      const float before = object->LocalPosition().x;
      clock.Step(0.3);
      tweens.Step();
      ++frame;
      seen += object->LocalPosition().x > before;
    }
    return std::pair(frame, seen);
  };
  // 0.2 s would fit into a single frame of 0.3, and the object would jump to its end. It is spread
  // over four frames instead, also after a delay. A move of 3 s needs no such help: 3 / 0.3 = 10.
  EXPECT_EQ(frames(0.2f, 0), std::pair(4, 4));
  EXPECT_EQ(frames(0.2f, 0.9f).second, 4);
  EXPECT_EQ(frames(3, 0), std::pair(10, 10)) << "a long one takes no longer";
}

TEST_F(TweenTest, MovesEveryKindOfValueToItsEnd) {
  Tween::Move(object, {2, 0, 0}, 1, {.ease = Ease::InQuad});
  Tween::Scale(object, 3, 1, {.ease = Ease::Linear});
  Tween::Rotate(object, FromEuler({0, 0, 90}), 1, {.ease = Ease::Linear});
  // A curve may leave 0 to 1: here -1 leads from 0 to -0.7, away from the goal, until the end.
  Tween::To<&Light::power>(light, 0.7f, 1, {.curve = [](float t) { return t < 1 ? -1.f : 1.f; }});
  Tween::To<&Light::color>(light, {1, 0, 0, 0}, 1, {.ease = Ease::Linear});
  int number = 0;
  Tween::Value(light, 10, 20, 1, [&](int n) { number = n; }, {.ease = Ease::Linear});
  Wait(0.5);
  EXPECT_NEAR(object->LocalPosition().x, 0.5f, 1e-5f);
  EXPECT_NEAR(object->LocalScale().y, 2, 1e-5f);
  EXPECT_NEAR(ToEuler(object->LocalRotation()).z, 45, 1e-3f);
  EXPECT_NEAR(light->power, -0.7f, 1e-5f);
  EXPECT_NEAR(light->color.a, 0.5f, 1e-5f);
  EXPECT_EQ(number, 15);
  Wait(0.5);
  // The end is exact, without the tolerance allowed on the way, and finished tweens are no longer
  // counted.
  EXPECT_EQ(object->LocalPosition(), Vec3(2, 0, 0));
  EXPECT_EQ(light->power, 0.7f);
  EXPECT_EQ(number, 20);
  EXPECT_EQ(tweens.Count(), 0u);
}

TEST_F(TweenTest, WaitsLoopsAndFollowsTheTimeScale) {
  Tween::Value(nullptr, 0.f, 1.f, 1, [&](float t) { light->power = t; },
               {.ease = Ease::Linear, .delay = 1, .loops = 2, .alternate = true, .onComplete = Tell('e')});
  Tween::Value(nullptr, 0.f, 4.f, 4, [&](float t) { light->color.r = t; },
               {.ease = Ease::Linear, .unscaled = true});
  light->power = 9;
  Wait(0.9);
  // During the delay the setter isn't called, so the 9 written from outside remains.
  EXPECT_EQ(light->power, 9);
  Wait(0.4);
  EXPECT_NEAR(light->power, 0.3f, 1e-4f);
  Wait(1);
  // 2.3 s after the start the second round is 0.3 in. It runs backwards, hence 1 - 0.3.
  EXPECT_NEAR(light->power, 0.7f, 1e-4f);
  clock.SetTimeScale(0);
  Wait(1);
  EXPECT_NEAR(light->power, 0.7f, 1e-4f);
  // With the time scale at 0 only the unscaled tween goes on: 0.9 + 0.4 + 1 + 1 = 3.3.
  EXPECT_NEAR(light->color.r, 3.3f, 1e-4f);
  clock.SetTimeScale(1);
  Wait(5);
  // The second round ends where the first began, and onComplete runs after both, not after each.
  EXPECT_EQ(light->power, 0);
  EXPECT_EQ(told, "e");
}

TEST_F(TweenTest, StopsWithItsOwner) {
  Object* other = Object::Create("other");
  Tween gone = Tween::Value(light, 0.f, 1.f, 1, [&](float) { told += 's'; }, {.onComplete = Tell('!')});
  Tween killed = Tween::Scale(other, 2, 1, {.onComplete = Tell('!')});
  // The tween and the letter are passed by value, so the coroutine keeps its own copies while it
  // waits. A wait either ends, which adds the letter, or throws Cancelled.
  auto wait = [](Tween tween, std::string* told, char name) -> Task<> {
    try {
      co_await tween.End({});
      *told += name;
    } catch (const Cancelled&) {
      *told += "cancelled ";
    }
  };
  Forget(wait(gone, &told, 'g'));
  Forget(wait(killed, &told, 'k'));
  Wait(0.05);
  object->Destroy();
  Tween::KillAll(other);
  EXPECT_FALSE(killed.Running());
  Wait(2);
  // The first s is the step before the stop. KillAll ends its wait normally (k). Destroy takes
  // effect later, so the light's tween gets one more step (s) before its wait is cancelled.
  // Neither tween runs onComplete, or there would be an exclamation mark.
  EXPECT_EQ(told,
            "sks"
            "cancelled ");
  EXPECT_LT(other->LocalScale().x, 1.5f);
}

TEST_F(TweenTest, AStoppedWaitKillsIt) {
  std::stop_source stop;
  Tween tween = Tween::Scale(object, 2, 1);
  auto wait = [](Tween tween, std::stop_token stop) -> Task<> { co_await tween.End(stop); };
  Forget(wait(tween, stop.get_token()));
  // The stop reaches through the wait to the tween itself, and at once, without a frame in
  // between.
  stop.request_stop();
  EXPECT_FALSE(tween.Running());
}

TEST_F(TweenTest, ChainsRunInOrderAndStartWhereTheLastPartEnded) {
  // One round lasts 4 s: 1 for the first part, 2 for Together, whose move waits 1 s before it
  // starts, and 1 for the pause. The calls take no time.
  Tween::Chain(object,
               {Tween::Scale(object, 3, 1, {.ease = Ease::Linear, .onComplete = Tell('a')}),
                Tween::Together(object, {Tween::Move(object, {1, 0, 0}, 1, {.delay = 1}),
                                         Tween::Scale(object, 1, 1, {.ease = Ease::Linear})}),
                Tween::Call(Tell('b')), Tween::Pause(1), Tween::Call(Tell('c'))},
               {.loops = 2, .onComplete = Tell('e')});
  // The parts belong to the chain and no longer run or count on their own.
  EXPECT_EQ(tweens.Count(), 1u);
  Wait(0.5);
  EXPECT_NEAR(object->LocalScale().x, 2, 1e-4f);
  Wait(1);
  // At 1.5 s the second scale is halfway from 3 to 1. It has to take its start when its turn
  // comes; the scale at creation was 1 and would give no movement.
  EXPECT_NEAR(object->LocalScale().x, 2, 1e-4f);
  EXPECT_EQ(object->LocalPosition().x, 0);
  EXPECT_EQ(told, "a");
  Wait(2);
  EXPECT_EQ(object->LocalPosition().x, 1);
  EXPECT_EQ(told, "ab");
  Wait(1);  // the second loop starts from where the first did
  EXPECT_NEAR(object->LocalScale().x, 2, 1e-4f);
  EXPECT_EQ(object->LocalPosition().x, 0);
  EXPECT_EQ(told, "abc");
  Wait(5);
  // The callbacks of the parts run in each round, that of the chain once after the last.
  EXPECT_EQ(told, "abcabce");
}

TEST_F(TweenTest, AChainRunsBackwards) {
  Tween::Chain(object,
               {Tween::Move(object, {1, 0, 0}, 1, {.ease = Ease::Linear}),
                Tween::Move(object, {1, 1, 0}, 1, {.ease = Ease::Linear})},
               {.loops = Tween::kForever, .alternate = true});
  // The chain lasts 2 s, and these are the places at 0.5, 1.5, 2.5, 3.5 and 4.5 s. At 2.5 it is on
  // its way back, 1.5 s from its beginning; at 4.5 it goes forwards again.
  for (const Vec2 expected : {Vec2(0.5, 0), Vec2(1, 0.5), Vec2(1, 0.5), Vec2(0.5, 0), Vec2(0.5, 0)}) {
    Wait(object->LocalPosition() == Vec3(0) ? 0.5 : 1);
    EXPECT_NEAR(object->LocalPosition().x, expected.x, 1e-4f);
    EXPECT_NEAR(object->LocalPosition().y, expected.y, 1e-4f);
  }
}

TEST_F(TweenTest, CallbacksMayDoWhatTheyLike) {
  LogCapture log;
  Object* doomed = Object::Create("doomed");
  Tween second;
  // The first callback kills a tween whose turn hasn't come yet, destroys its own owner and adds a
  // thousand tweens while the list is being walked. Step must hold no reference into that list
  // across a callback.
  Tween::Value(doomed, 0, 1, 1, [&](int) {
    told += 'a';
    second.Kill();
    doomed->DestroyNow();
    for (int i = 0; i < 1000; ++i) Tween::Scale(object, 1, 0.05f);
  });
  second = Tween::Value(object, 0, 1, 1, [&](int) { told += 'b'; });
  Tween::Value(object, 0, 1, 1, [&](int) -> void { throw std::runtime_error("no light"); });
  Tween::Value(object, 0, 1, 0, [&](int n) { told += n ? 'd' : '0'; }, {.onComplete = [&] {
                 told += 'e';
                 throw std::runtime_error("no end");
               }});
  Wait(0.1);
  Wait(0.2);
  // There is no b, since second was killed before its first step, and no 0, since a tween of no
  // length sets its end value alone. The tweens run in the order they were made.
  EXPECT_EQ(told, "ade");
  EXPECT_EQ(tweens.Count(), 0u);
  // One error for each exception: a setter that throws is not called again in the next frame.
  EXPECT_EQ(log.Count(LogLevel::Error), 2);
}

TEST_F(TweenTest, CoursesEndWhereTheyShould) {
  Tween::Jump(object, {4, 0, 0}, 2, 2, 1, {.ease = Ease::Linear});
  // 450 degrees are a full turn and 90 more, which the rotation at the end can't tell apart from
  // 90.
  Tween::Turn(object, 450, {0, 0, 1}, 1, {.ease = Ease::Linear});
  Tween::PunchScale(object, Vec3(0.5f), 1);
  Wait(0.3);
  EXPECT_GT(object->LocalPosition().y, 1);
  EXPECT_NE(object->LocalScale(), Vec3(1));
  Wait(0.7);
  EXPECT_EQ(object->LocalPosition(), Vec3(4, 0, 0));
  EXPECT_NEAR(ToEuler(object->LocalRotation()).z, 90, 1e-3f);
  EXPECT_NEAR(object->LocalScale().x, 1, 1e-5f);
  Tween::ShakePosition(object, {0.1f, 0, 0}, 1);
  Wait(0.5);
  EXPECT_NE(object->LocalPosition().x, 4);
  EXPECT_NEAR(object->LocalPosition().x, 4, 0.1f);
  Wait(0.5);
  EXPECT_EQ(object->LocalPosition(), Vec3(4, 0, 0));
}

TEST_F(TweenTest, HoweverManySwingsBeginTheObjectComesToRestWhereItWas) {
  for (const auto swing :
       {&Tween::PunchPosition, &Tween::PunchScale, &Tween::ShakePosition, &Tween::ShakeScale}) {
    for (int i = 0; i < 5; ++i) {
      // A function pointer carries no default arguments, so all are given. Each swing begins while
      // the one before still holds the object away from its rest; taking that place for the rest
      // would let it drift.
      swing(object, Vec3(0.5f), 1, 5, {});
      Wait(0.13);
      EXPECT_TRUE(object->LocalPosition() != Vec3(0) || object->LocalScale() != Vec3(1));
    }
    Wait(1);
    EXPECT_EQ(object->LocalPosition(), Vec3(0));
    EXPECT_EQ(object->LocalScale(), Vec3(1));
  }
}

TEST(Path, IsWalkedEvenlyThroughItsPoints) {
  const Path path({{0, 0, 0}, {1, 0, 0}, {1, 5, 0}, {6, 5, 0}});
  // The straight lines between the points add up to 1 + 5 + 5 = 11, and a curve through the same
  // points is longer.
  EXPECT_GT(path.Length(), 11);
  float nearest = 10;
  for (int i = 0; i < 100; ++i) {
    // Equal steps of the argument have to cover equal distances, however unevenly the points are
    // spaced.
    EXPECT_NEAR(glm::distance(path.At(float(i) / 100), path.At(float(i + 1) / 100)), path.Length() / 100,
                0.02f);
    nearest = std::min(nearest, glm::distance(path.At(float(i) / 100), {1, 5, 0}));
  }
  EXPECT_LT(nearest, 0.1f);
  EXPECT_EQ(path.At(1), Vec3(6, 5, 0));
  EXPECT_EQ(Path({{3, 3, 3}}).At(0.5f), Vec3(3));
}
