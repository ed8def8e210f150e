/*
 * Checks how the sound module treats its stored switches, background music, short sounds and
 * loops. Each test makes a run of its own and moves the Clock by hand, so how long a piece has
 * played and how many clips still sound follow from the steps taken.
 */
#include "game/ui/audio/SoundModule.h"

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

TEST(SoundModuleTest, TheStoredSwitchesHoldAndMusicReturnsToTheIsland) {
  engine::Run run;
  // Stored before the test first asks for the module, which has to find the switch already off.
  run.Get<SettingsStore>().SetInt("SoundOn", 0);
  auto& sound = run.Get<SoundModule>();
  sound.InitMusic();
  EXPECT_FALSE(sound.CanPlaySound());
  EXPECT_EQ(sound.Music(), "HallOfHonor_Music");

  // Music still changes although sounds are off: the two switches don't affect each other.
  sound.PlayMusic("Sound/NormalGameBGM.wav");
  EXPECT_EQ(sound.Music(), "NormalGameBGM");
  sound.SetCanPlayMusic(true);
  EXPECT_EQ(sound.Music(), "HallOfHonor_Music");
  sound.Init();
  sound.PlayMusic("Sound/NormalGameBGM.wav");
  run.Get<GameManager>().RestartModule();
  EXPECT_EQ(sound.Music(), "HallOfHonor_Music") << "back from a mini-game";
  sound.SetCanPlayMusic(false);
  sound.PlayMusic("Sound/NormalGameBGM.wav");
  EXPECT_EQ(sound.Music(), "");
}

TEST(SoundModuleTest, ThePieceThatHasJustBegunGoesOn) {
  engine::Run run;
  auto& sound = run.Get<SoundModule>();
  sound.PlayMusic(SoundModule::BgPath);
  run.Get<Clock>().Step(3);
  // After 3 seconds the same piece plays on; after 63 it starts again from 0.
  sound.InitMusic();
  EXPECT_EQ(sound.MusicSeconds(), 3);
  run.Get<Clock>().Step(60);
  sound.InitMusic();
  EXPECT_EQ(sound.MusicSeconds(), 0);
}

TEST(SoundModuleTest, TheEleventhSoundTakesThePlaceOfAnother) {
  engine::Run run;
  auto& sound = run.Get<SoundModule>();
  // The steps of 0.1 s keep equal clips from counting as one moment; the last begins after 1 s,
  // when 10 others still sound.
  for (int i = 0; i < 11; ++i) {
    sound.PlaySound("Sound/winCheer.mp3");
    run.Get<Clock>().Step(0.1);
  }
  EXPECT_EQ(sound.SoundsPlaying(), 10);
  run.Get<Clock>().Step(10);
  EXPECT_EQ(sound.SoundsPlaying(), 0);
  sound.PlayClick();
  sound.SetCanPlaySound(false);
  EXPECT_EQ(sound.SoundsPlaying(), 0);
}

TEST(SoundModuleTest, WhatSoundsTheSameAtOneMomentIsPlayedOnce) {
  engine::Run run;
  auto& sound = run.Get<SoundModule>();
  sound.PlayClick();
  sound.PlayClickBuildSound();  // another clip, but nobody could tell
  EXPECT_EQ(sound.SoundsPlaying(), 1);
  // Three calls at one moment add one sound, so 1 becomes 2; a step later the click counts anew.
  for (int i = 0; i < 3; ++i) sound.PlayResourceAppearSound(ResourceSidebarType::StashBar);
  EXPECT_EQ(sound.SoundsPlaying(), 2);
  run.Get<Clock>().Step(0.1);
  sound.PlayClick();
  EXPECT_EQ(sound.SoundsPlaying(), 3);
}

TEST(SoundModuleTest, ALoopIsStoppedOnlyByItsOwnName) {
  engine::Run run;
  auto& sound = run.Get<SoundModule>();
  sound.PlayLoopSound("Sound/wheel_choose.mp3");
  sound.StopLoopSound("rain");
  EXPECT_TRUE(sound.IsLoopPlaying());
  sound.StopLoopSound("wheel_choose");
  EXPECT_FALSE(sound.IsLoopPlaying());
}

}  // namespace
}  // namespace game
