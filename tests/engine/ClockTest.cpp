/*
 * Checks which sums a step, the time scale and a sleep add to, and that 648,000 small steps don't
 * drift.
 */
#include "engine/core/Clock.h"

using namespace engine;

TEST(Clock, KeepsTheSumsApart) {
  Clock clock;
  clock.SetUtc(1'700'000'000);
  clock.Step(2);
  clock.SetTimeScale(0.5);
  clock.Step(1);
  // Sleep reaches real time and UTC alone: 2 + 1 + 60 = 63.
  clock.Sleep(60);
  EXPECT_EQ(clock.Frame(), 2u);
  EXPECT_EQ(clock.FrameTime(), 0.5f);
  EXPECT_EQ(clock.UnscaledFrameTime(), 1);
  EXPECT_EQ(clock.Time(), 2.5);
  EXPECT_EQ(clock.UnscaledTime(), 3);
  EXPECT_EQ(clock.RealTime(), 63);
  EXPECT_EQ(clock.Utc(), 1'700'000'063);
}

TEST(Clock, StaysExactForHours) {
  Clock clock;
  for (int i = 0; i < 3 * 3600 * 60; ++i) clock.Step(1.0 / 60);
  EXPECT_NEAR(clock.Time(), 3 * 3600, 1e-5);
}
