/*
 * Checks the composed sounds from their scores to the device. Compose yields a score and Render
 * the samples, two interleaved sides of 16 bits, which are then measured for loudness, pitch range
 * and clean endings. The mixing desk is driven block by block without a device. The last tests
 * play through a Speaker: once with nothing opened, once into SDL's disk device and once into a
 * recording. In the last two the Run has to end before the file is read.
 */
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>
#include <thread>

#include "engine/audio/Composer.h"
#include "engine/audio/Loudness.h"
#include "engine/audio/Speaker.h"
#include "engine/core/Clock.h"
#include "engine/core/Files.h"
#include "engine/core/Run.h"
#include "tests/Recording.h"
#include "tests/TempFolder.h"

namespace engine {
namespace {

namespace fs = std::filesystem;

std::vector<std::pair<std::string_view, Score>> Effects() {
  std::vector<std::pair<std::string_view, Score>> effects;
  for (const std::string_view clip : ComposedClips())
    if (ComposedSound made = Compose(clip); !made.score.isMusic)
      effects.emplace_back(clip, std::move(made.score));
  return effects;
}

// The loudest sample in a part of the sound, 0 to 1.
float Loudest(const Samples& samples, double from, double to) {
  int loudest = 0;
  for (auto i = size_t(from * double(samples.size())); i < size_t(to * double(samples.size())); ++i)
    loudest = std::max(loudest, std::abs(int(samples[i])));
  return float(loudest) / 32768;
}

// What is left of a sound on a speaker that can't play anything below that pitch.
Samples Above(double hz, const Samples& samples) {
  Samples left(samples.size());
  const double share = std::exp(-2 * M_PI * hz / kSampleRate);
  for (size_t side = 0; side < 2; ++side) {
    double once = 0, twice = 0, before = 0, onceBefore = 0;
    for (size_t i = side; i < samples.size(); i += 2) {
      once = share * (once + samples[i] - before);
      twice = share * (twice + once - onceBefore);
      before = samples[i];
      onceBefore = once;
      left[i] = int16_t(twice);
    }
  }
  return left;
}

TEST(SoundTest, EveryClipThatTheGameNamesIsListed) {
  const std::vector<std::string_view> listed = ComposedClips();
  const std::set<std::string, std::less<>> known(listed.begin(), listed.end());
  EXPECT_EQ(known.size(), listed.size()) << "one is listed twice";
  const std::regex clip(R"(([\w ./]+)\.(mp3|wav|ogg)\b)");
  int found = 0;
  for (const char* folder : {"game", "assets/tilematch"}) {
    for (const auto& file : fs::recursive_directory_iterator(Files::Project(folder))) {
      // A folder gets an empty path, which opens nothing, so the loop over its lines ends at once.
      std::ifstream source(file.is_regular_file() ? file.path() : fs::path());
      for (std::string line; std::getline(source, line);) {
        // A plain search is much cheaper than the expression and rules out lines without a sound.
        if (line.find(".mp3") == line.npos && line.find(".wav") == line.npos &&
            line.find(".ogg") == line.npos)
          continue;
        for (std::smatch match; std::regex_search(line, match, clip); line = match.suffix()) {
          // The match may hold folders: from Sound/coinAppear.mp3 the name coinAppear is left.
          EXPECT_TRUE(known.contains(fs::path(match[1].str()).filename().string()))
              << match[0] << " in " << file.path();
          ++found;
        }
      }
    }
  }
  EXPECT_GT(found, 30) << "the sources were not found";
}

TEST(SoundTest, EachSoundIsAsLoudAsItShouldBeAndEndsSoftly) {
  for (const auto& [clip, score] : Effects()) {
    const Samples samples = Render(score);
    EXPECT_NEAR(double(samples.size()) / 2 / kSampleRate, score.seconds, 0.01) << clip;
    const Loudness loudness = MeasureLoudness(samples);
    EXPECT_NEAR(loudness.loudest, score.loudness, 0.3f) << clip;
    EXPECT_LT(loudness.peak, -3) << clip;
    // A loop has no end to fade out at; its seam is checked in another test.
    if (!score.loops) EXPECT_LT(Loudest(samples, 0.999, 1), 0.002f) << clip << " breaks off";
    EXPECT_EQ(samples, Render(score)) << clip << " changes";
  }
}

TEST(SoundTest, SmallSpeakersPlayThemAll) {
  for (const auto& [clip, score] : Effects()) {
    const Samples samples = Render(score);
    const float all = MeasureLoudness(samples).loudest;
    // Without what lies below 400 Hz a sound may lose 7 dB at most. Without what lies below 6000
    // it has to lose at least 4, or it would be little but hiss.
    EXPECT_GT(MeasureLoudness(Above(400, samples)).loudest, all - 7) << clip << " is too deep";
    EXPECT_LT(MeasureLoudness(Above(6000, samples)).loudest, all - 4) << clip << " is hiss";
  }
}

// The effects' tones fit whatever the music plays at that moment.
TEST(SoundTest, TheirTonesFitTheMusic) {
  for (const auto& [clip, score] : Effects()) {
    for (const Note& note : score.notes) {
      // A note that bends has no single pitch to check.
      if (note.instrument >= Instrument::Knock || note.bend != 1) continue;
      // Numbers the semitones so that 440 Hz is 69 and each octave adds 12. The remainder by 12 is
      // the tone without its octave: 69 gives 9, an A. The set holds D, E, G, A and B.
      const int key = int(std::lround(69 + 12 * std::log2(note.pitch / 440)));
      EXPECT_TRUE(std::set({2, 4, 7, 9, 11}).contains(key % 12)) << clip << " has a tone " << key;
    }
  }
}

TEST(SoundTest, LoopsRunIntoTheirBeginning) {
  for (const char* clip : {"rain", "run_sound", "Match_music"}) {
    const Score score = Compose(clip).score;
    EXPECT_TRUE(score.loops) << clip;
    const Samples samples = Render(score);
    // Between the last sample and the first there is no greater jump than elsewhere.
    const auto jump = [&](size_t i) {
      // Two further on is the same side's next sample, and the remainder leads from the last pair
      // back to the first.
      const size_t next = (i + 2) % samples.size();
      return std::abs(int(samples[i]) - int(samples[next]));
    };
    int usual = 0;
    for (size_t i = 0; i + 2 < samples.size(); i += 2) usual = std::max(usual, jump(i));
    EXPECT_LE(jump(samples.size() - 2), usual) << clip;
  }
}

// A tone that would click if it began or ended anywhere but at its rest.
TEST(SoundTest, WhatIsStoppedFadesAndWhatIsPausedWaits) {
  // One second in stereo. A cosine starts at its peak, and its 100 whole waves let the end run
  // into the beginning.
  const auto tone = std::make_shared<Samples>(2 * kSampleRate);
  for (size_t i = 0; i < tone->size(); ++i)
    (*tone)[i] = int16_t(8000 * std::cos(2 * M_PI * 100 * double(i / 2) / kSampleRate));
  MixingDesk desk;
  // Each block lasts a tenth of a second.
  Samples heard(2 * kSampleRate / 10);
  const auto next = [&] {
    desk.Mix(heard);
    return Loudest(heard, 0, 1);
  };
  const auto voice = desk.Play(tone, {.volume = 0.5f, .loops = true});
  // The block has to begin audibly and then change without a leap. A hard cut at the peak would
  // jump by 4000, half of the tone's 8000.
  const auto expectSoftChange = [&] {
    EXPECT_GT(next(), 0.1f);
    int jump = 0;
    for (size_t i = 2; i < heard.size(); ++i) jump = std::max(jump, std::abs(heard[i] - heard[i - 2]));
    EXPECT_LT(jump, 70) << "a click";
  };
  // 15 blocks are 1.5 s, longer than the tone, so the loop's seam is among them. The level is 8000
  // / 32768 * 0.5 = 0.122.
  for (int i = 0; i < 15; ++i) EXPECT_NEAR(next(), 0.122f, 0.001f) << "it goes round";
  desk.Pause(true);
  expectSoftChange();
  EXPECT_EQ(next(), 0);
  desk.Pause(false);
  expectSoftChange();
  desk.Stop(voice, 0.05f);
  expectSoftChange();
  EXPECT_EQ(next(), 0);

  desk.Play(tone, {.pitch = 2});
  // At double pitch the second is over after five blocks.
  for (int i = 0; i < 5; ++i) EXPECT_GT(next(), 0.2f);
  EXPECT_EQ(next(), 0) << "an octave higher it lasts half as long";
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
  loop.Play(*click, {.volume = 0.5f, .loops = true});
  // No device is open, so the clock alone decides: half the length is within the sound, one and a
  // half is past it.
  run.Get<Clock>().Step(click->seconds / 2);
  EXPECT_TRUE(once.IsPlaying());
  run.Get<Clock>().Step(click->seconds);
  EXPECT_FALSE(once.IsPlaying());
  EXPECT_TRUE(loop.IsPlaying());
  loop.Stop();
  EXPECT_FALSE(loop.IsPlaying());
}

// SDL has a device that writes what it gets to a file.
TEST(SoundTest, TheDeviceGetsWhatIsPlayed) {
  using namespace std::chrono_literals;
  const TempFolder folder;
  const std::string file = std::string(folder) + "/device.raw";
  // SDL reads both variables when its audio starts, so they have to be set before Open.
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", file.c_str(), 1);
  {
    engine::Run run;
    Speaker& speaker = run.Get<Speaker>();
    speaker.Open();
    AudioSource source;
    source.Play(*speaker.Find("Sound/coinAppear.mp3"));
    // Two sides of two bytes each make four bytes per sample time.
    constexpr uintmax_t kSecond = 4 * kSampleRate;
    // The device writes at its own pace, so the test really waits, but for no more than 1000 * 10
    // ms.
    for (int frame = 0; frame < 1000 && fs::file_size(file) < 2 * kSecond; ++frame) {
      std::this_thread::sleep_for(10ms);
      speaker.Update();
    }
  }
  unsetenv("SDL_AUDIODRIVER");
  unsetenv("SDL_DISKAUDIOFILE");
  Samples samples(fs::file_size(file) / sizeof(int16_t));
  std::ifstream(file, std::ios::binary)
      .read(reinterpret_cast<char*>(samples.data()), std::streamsize(samples.size() * sizeof(int16_t)));
  EXPECT_NEAR(MeasureLoudness(samples).loudest, -21, 0.5f);
}

TEST(SoundTest, ARecordingHoldsWhatWasPlayed) {
  const TempFolder folder;
  const std::string file = std::string(folder) + "/game.wav";
  {
    engine::Run run;
    Speaker& speaker = run.Get<Speaker>();
    speaker.Record(file);
    AudioSource source;
    source.Play(*speaker.Find("Sound/coinAppear.mp3"));
    // 40 frames of 0.05 s are 2 s of the game's clock. The recording follows that clock, so its
    // length is exact.
    for (int frame = 0; frame < 40; ++frame) {
      run.Get<Clock>().Step(0.05);
      speaker.Update();
    }
  }
  const Samples samples = ReadRecording(file);
  ASSERT_EQ(samples.size(), 2u * 2 * kSampleRate);
  EXPECT_NEAR(MeasureLoudness(samples).loudest, -21, 0.5f);
  EXPECT_EQ(Loudest(samples, 0.5, 1), 0) << "after its end";
}

}  // namespace
}  // namespace engine
