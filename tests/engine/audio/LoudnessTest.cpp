/*
 * Feeds pure tones of known level to the loudness meter and compares its readings. Each test lists
 * passages as seconds and decibels; OfTones turns them into samples, the same on both sides, and
 * returns one reading for them all.
 */
#include "engine/audio/Loudness.h"

#include <cmath>
#include <numbers>

#include "engine/audio/Score.h"

namespace engine {
namespace {

struct Passage {
  float seconds, decibels;
};

Loudness OfTones(std::initializer_list<Passage> passages, double hz = 1000) {
  LoudnessMeter meter;
  for (const Passage& passage : passages) {
    // Decibels to amplitude: -20 becomes 10^-1 = 0.1.
    const double high = std::pow(10, passage.decibels / 20);
    for (int i = 0; i < int(passage.seconds * kSampleRate); ++i) {
      const auto sample = float(high * std::sin(2 * std::numbers::pi * hz * i / kSampleRate));
      meter.Add(sample, sample);
    }
  }
  return meter.Read();
}

// The signals that broadcasters check their meters with, and what these have to show.
TEST(LoudnessTest, ShowsWhatTheStandardAsksFor) {
  EXPECT_NEAR(OfTones({{20, -23}}).whole, -23, 0.1f);
  EXPECT_NEAR(OfTones({{20, -33}}).whole, -33, 0.1f);
  EXPECT_NEAR(OfTones({{10, -36}, {60, -23}, {10, -36}}).whole, -23, 0.1f) << "quiet passages don't count";
  EXPECT_NEAR(OfTones({{10, -72}, {10, -36}, {60, -23}, {10, -36}, {10, -72}}).whole, -23, 0.1f);
  EXPECT_NEAR(OfTones({{20, -20}, {20, -30}}).range, 10, 1);
  EXPECT_NEAR(OfTones({{20, -20}, {20, -15}}).range, 5, 1);
  // The burst lasts just 0.4 s, so a longer window would mix in the quiet around it and show less
  // than -20.
  const Loudness moment = OfTones({{3, -40}, {0.4f, -20}, {3, -40}});
  EXPECT_NEAR(moment.loudest, -20, 0.2f);
  EXPECT_NEAR(moment.peak, -20, 0.1f);
}

TEST(LoudnessTest, HearsDeepTonesLess) {
  // Both tones have the level that reads -23 at 1000 Hz, so the difference comes from the meter's
  // weighting of pitch.
  EXPECT_LT(OfTones({{5, -23}}, 40).whole, -27);
  EXPECT_GT(OfTones({{5, -23}}, 4000).whole, -21);
}

}  // namespace
}  // namespace engine
