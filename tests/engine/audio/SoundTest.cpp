#include "engine/audio/Composer.h"
#include "engine/audio/Speaker.h"
#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace engine {
namespace {

// The loudest sample in a part of the sound, 0 to 1.
float Loudest(const std::vector<int16_t>& samples, double from, double to) {
  int loudest = 0;
  for (auto i = size_t(from * double(samples.size())); i < size_t(to * double(samples.size())); ++i)
    loudest = std::max(loudest, std::abs(int(samples[i])));
  return float(loudest) / 32768;
}

TEST(SoundTest, EveryNameHasASoundThatIsHeardAndEndsSoftly) {
  for (const char* name :
       {"Button_Click", "coinAppear",  "coinCollectEnd", "gemAppear", "wheel_select", "UpGradeArrive",
        "winCheer",     "Game_over",   "countdown",      "harvest",   "cow_sound",    "sheep_sound",
        "pig_sound",    "hen",         "horse",          "duck",      "dog",          "cat",
        "ray",          "ImpactSound", "hammer",         "seed",      "SFX_Pop",      "DM_CGS",
        "whatever"}) {
    const Score score = Compose(name);
    const std::vector<int16_t> samples = Render(score);
    EXPECT_NEAR(double(samples.size()) / 2 / kSampleRate, score.seconds, 0.01) << name;
    EXPECT_GT(Loudest(samples, 0, 0.5), 0.2f) << name;
    EXPECT_LE(Loudest(samples, 0, 1), 0.81f) << name;
    EXPECT_LT(Loudest(samples, 0.99, 1), 0.08f) << name << " breaks off";
    EXPECT_EQ(samples, Render(Compose(name))) << name << " changes";
  }
}

TEST(SoundTest, LoopsRunIntoTheirBeginning) {
  for (const char* name : {"Farm_Music", "waves", "rain"}) {
    const Score score = Compose(name);
    EXPECT_TRUE(score.loops) << name;
    const std::vector<int16_t> samples = Render(score);
    // Between the last sample and the first there is no greater jump than elsewhere.
    const auto jump = [&](size_t i) {
      const size_t next = (i + 2) % samples.size();
      return std::abs(int(samples[i]) - int(samples[next]));
    };
    int usual = 0;
    for (size_t i = 0; i + 2 < samples.size(); i += 2) usual = std::max(usual, jump(i));
    EXPECT_LE(jump(samples.size() - 2), usual) << name;
    EXPECT_GT(Loudest(samples, 0, 0.01), 0.01f) << name << " begins with silence";
  }
}

TEST(SoundTest, EachPieceOfMusicIsItsOwn) {
  const auto pitches = [](std::string_view name) {
    std::vector<float> all;
    for (const Note& note : Compose(name).notes) all.push_back(note.pitch);
    return all;
  };
  EXPECT_NE(pitches("Farm_Music"), pitches("Other_Music"));
  EXPECT_EQ(pitches("Farm_Music"), pitches("Farm_Music"));
}

TEST(SoundTest, WithoutADeviceASourceStillKnowsWhetherItPlays) {
  engine::Run run;
  Speaker& speaker = run.Get<Speaker>();
  EXPECT_EQ(speaker.Find(""), nullptr);
  const Sound* click = speaker.Find("Assets/Sound/Button_Click.mp3");
  ASSERT_TRUE(click);
  EXPECT_EQ(click->name, "Button_Click");
  AudioSource once, loop;
  once.Play(*click);
  loop.Play(*click, 0.5f, true);
  run.Get<Clock>().Step(click->seconds / 2);
  EXPECT_TRUE(once.IsPlaying());
  run.Get<Clock>().Step(click->seconds);
  EXPECT_FALSE(once.IsPlaying());
  EXPECT_TRUE(loop.IsPlaying());
  loop.Stop();
  EXPECT_FALSE(loop.IsPlaying());
}

}  // namespace
}  // namespace engine
