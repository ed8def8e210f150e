// The settings, from the button on the home screen.
#include "engine/platform/Window.h"
#include "engine/ui/Toggle.h"
#include "game/config/language/LanguageManager.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/ItemIds.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/VantorQualitySettings.h"
#include "game/ui/audio/SoundModule.h"
#include "tests/game/account/Phone.h"

namespace game {
namespace {

using SettingsTest = Phone;

// Both starts use the same folder. The inner block ends the first one before the second begins, so
// the second can know the language only from what was kept there.
TEST_F(SettingsTest, TheLanguageChangesAtOnceAndStays) {
  {
    Start start(folder_);
    LanguageManager::SelectLang("en");
    start.SignInForTheFirstTime();
    start.OpenSettings();
    Album::Add("settings");
    EXPECT_EQ(start.player.Read("SettingDialog/languageBtn"), "Language");
    start.Open("SettingDialog/languageBtn");
    Album::Add("language");
    EXPECT_TRUE(start.player.Sees("LanguageDialog/options/0/selectMark"));
    EXPECT_FALSE(start.player.Sees("LanguageDialog/options/1/selectMark"));
    start.Open("LanguageDialog/options/1/button");
    Album::Add("settings-zh");
    // A choice closes the list by itself, and the settings below it show the new language without
    // being opened again.
    EXPECT_FALSE(start.player.Sees("LanguageDialog"));
    EXPECT_EQ(start.player.Read("SettingDialog/languageBtn"), "语言");
    // Which picture quality is set at first doesn't matter here, only that its name is translated
    // too.
    EXPECT_THAT(start.player.Read("SettingDialog/qualityBtn"),
                testing::AnyOf("画质：极高", "画质：高", "画质：低"));
  }
  // Nobody signs in this time: the very first screen must already speak the chosen language.
  Start again(folder_);
  EXPECT_EQ(again.player.Read("SplashView/downloadText"), "加载中……");
  EXPECT_EQ(again.player.Read("SplashView/title"), "小岛农场");
}

// The button is locked but not dead: a tap on it opens nothing, yet it brings up the level that is
// needed, and the menu stays open.
TEST_F(SettingsTest, WhatTheMenuCannotOpenYetIsLockedAndSaysWhen) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  start.Open("PlayerUI/settingBtn");
  const auto* walk = start.player.Find("SettingBubble/thirdPersonBtn")->Get<Button>();
  EXPECT_FALSE(walk->interactable);
  EXPECT_EQ(walk->sprite, "lock");
  start.Open("SettingBubble/thirdPersonBtn");
  EXPECT_EQ(start.player.Read("TipManager/textDescrip"), "Opens at level 13");
  EXPECT_TRUE(start.player.Sees("SettingBubble")) << "the menu has more";
}

TEST_F(SettingsTest, SwitchesActAtOnceAndStay) {
  // Music, sound and frame rate, in this order. They are asked for anew at each call, so the same
  // function serves the first start and the second.
  const auto state = [] {
    return std::tuple(GameManager::SoundModule().CanPlayMusic(), GameManager::SoundModule().CanPlaySound(),
                      engine::Run::Get<Window>().FrameRate());
  };
  {
    Start start(folder_);
    start.SignInForTheFirstTime();
    start.OpenSettings();
    EXPECT_EQ(state(), std::tuple(true, true, 30));
    start.Open("SettingDialog/musicSwitch");
    EXPECT_EQ(state(), std::tuple(false, true, 30));
    // Two switches are turned before the next look, so both must show in it: sound goes from true
    // to false and the frame rate from 30 to 60.
    start.Open("SettingDialog/soundSwitch");
    start.Open("SettingDialog/fpsSwitch");
    EXPECT_EQ(state(), std::tuple(false, false, 60));
  }
  Start again(folder_);
  // The second start gets home without signing in.
  ASSERT_TRUE(again.IsHome());
  again.OpenSettings();
  EXPECT_EQ(state(), std::tuple(false, false, 60));
  // Sound is left off on purpose: the others must come back without it.
  again.Open("SettingDialog/musicSwitch");
  again.Open("SettingDialog/fpsSwitch");
  EXPECT_EQ(state(), std::tuple(true, false, 30));
}

TEST_F(SettingsTest, PictureAndDayCanBeChosenAndTheTermsRead) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  start.OpenSettings();
  start.Open("SettingDialog/qualityBtn");
  start.Open("QualitySettingDialog/options/1/button");
  Album::Add("quality");
  // The level changes with the tap itself, while the dialog is still open.
  EXPECT_EQ(engine::Run::Get<VantorQualitySettings>().CurrentLevel(), CustomPerformanceLevel::Medium);
  EXPECT_TRUE(start.player.Sees("QualitySettingDialog/options/1/selectMark"));
  start.Open("QualitySettingDialog/CloseButton");
  EXPECT_EQ(start.player.Read("SettingDialog/qualityBtn"), "Picture: Medium");

  GameManager::PlayerData().SetItem(kLevelKey, 4);  // nights begin there
  // Goes through 24 steps of a minute each and looks at the light after every one. A single look
  // that isn't noon makes the answer false. The short play after each sleep lets the game notice
  // the new time.
  const auto isAlwaysNoon = [&] {
    bool always = true;
    for (int minute = 0; minute < 24; ++minute) {  // a day on the island
      start.clock.Sleep(60);
      start.Play(0.1);
      always &= GameManager::WeatherModule().GetEnvironmentType() == EnvironmentType::Noon;
    }
    return always;
  };
  start.Open("SettingDialog/envBtn");
  Album::Add("day");
  start.Open("EnvSettingDialog/options/1/button");
  EXPECT_TRUE(isAlwaysNoon());
  start.Open("EnvSettingDialog/options/0/button");
  // The first option lets the day run again. This can only fail to be noon because the level set
  // above has nights.
  EXPECT_FALSE(isAlwaysNoon());
  start.Open("EnvSettingDialog/CloseButton");

  start.Open("SettingDialog/termsofServiceBtn");
  start.Open("SupportSettingDialog/privacyBtn");
  Album::Add("support");
  // The line in the log is taken as the sign that the page was opened.
  EXPECT_TRUE(start.log.Has(start.web.Url("/privacy") + " opens"));
}

}  // namespace
}  // namespace game
