/*
 * Runs the weather module against a simulated run and checks what the player would see: the stage
 * of the day, the sun's way, the colours of low light, snow and rain. Each test sets a time,
 * through the server's stamp, the clock or a direct call, lets the module work out its state, and
 * reads the result from Look(), the stage's ambience or the events it pushes. Configuration,
 * unlock level and player level are shared state that must be in place before a detection, since a
 * locked module does not follow the clock. Tests of fading light also step the clock and tweens by
 * hand, so no real time passes.
 */
#include "game/scene/weather/WeatherModule.h"

#include "engine/animation/Tweens.h"
#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Random.h"
#include "engine/core/SettingsStore.h"
#include "engine/scene/World.h"
#include "engine/stage/Stage.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/weather/LowSun.h"
#include "game/scene/weather/WeatherController.h"
#include "game/shell/Situation.h"
#include "game/shell/VantorQualitySettings.h"
#include "game/shell/time/DateUtil.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"
#include "tests/game/UseConfig.h"

namespace game {
namespace {

// Members are built in the order they are declared, so the run exists before the weather module is
// looked up. The subscriptions come last and are therefore destroyed first, before the vectors
// that their handlers write to.
struct WeatherTest : testing::Test {
  engine::Run run;
  WeatherModule& weather = GameManager::WeatherModule();
  std::vector<EnvironmentType> stages;
  std::vector<WeatherType> asked;
  Subscriptions subscriptions;

  void SetUp() override {
    // The four stages cover seconds 18000 to 86400 of a day, each beginning where the one before
    // ends. The hours before 18000 belong to none of them, which the first test uses for its
    // second 3600.
    UseConfig("game_base_config", R"({"environmentTime": {"details": [
        {"id": 1, "startTime": 18000, "endTime": 39600}, {"id": 2, "startTime": 39600, "endTime": 61200},
        {"id": 3, "startTime": 61200, "endTime": 72000}, {"id": 4, "startTime": 72000, "endTime": 86400}]}})");
    weather.Init();
    // Subscribing after Init keeps whatever Init itself pushes out of both lists.
    subscriptions += Subscribe<PushEnvironment>([&](auto& m) { stages.push_back(m.environmentType); });
    subscriptions += Subscribe<PushWeatherUpdate>([&](auto& m) { asked.push_back(m.weatherType); });
    run.Get<World>().DefineScene(GameSceneManager::kGame, [] {});
    run.Get<World>().Load(GameSceneManager::kGame);
    run.Get<World>().Update();
    // The player's level equals the unlock level, so the weather is open, if only just. Raising
    // either number alone changes that: tests call OpenFromLevel(6) to lock it again.
    OpenFromLevel(5);
    GameManager::PlayerData().SetItem(kLevelKey, 5);
    run.Get<Situation>().isLoading = false;
  }
  void OpenFromLevel(int level) {
    Repeated<ws::ModuleConfig> list;
    list.Add()->set_module(int(UnlockModuleType::Weather));
    list[0].set_unlocklevel(level);
    GameManager::UnlockControlModule().InitModuleConfig(list);
  }
  // The sun's direction as seen from above, and its height, in degrees.
  Vec2 Sun() const {
    // The first angle is measured from the z axis towards x, so a sun at x = 1, z = 0 stands at 90
    // degrees. The height by asin holds only for a direction of length one.
    const Vec3 sun = weather.Look().sunDirection;
    return {glm::degrees(std::atan2(sun.x, sun.z)), glm::degrees(std::asin(sun.y))};
  }
};

TEST_F(WeatherTest, TheDayHasStagesAndTheSunItsWay) {
  using enum EnvironmentType;
  // A stage's start belongs to it and its end to the next: 39599 is still early morning, 39600 is
  // noon. Second 3600 lies in no configured stage and falls back to noon.
  for (auto [second, stage] : {std::pair{18000, EarlyMorning},
                               {39599, EarlyMorning},
                               {39600, Noon},
                               {61200, AtNightfall},
                               {72000, Night},
                               {86399, Night},
                               {3600, Noon}}) {
    weather.SwitchEnvironment(second);
    EXPECT_EQ(weather.GetEnvironmentType(), stage) << second;
  }
  // Seven switches give five events, because a switch to the stage already in force pushes
  // nothing. Adding a second within the same stage to the list above must not lengthen this one.
  EXPECT_EQ(stages, (std::vector{EarlyMorning, Noon, AtNightfall, Night, Noon}));

  // By day the sun moves on without a leap, and stays at the usual camera's left, where it lights the houses'
  // fronts. The moon stands behind the island.
  constexpr float kCamera = -35;
  std::optional<Vec3> last;
  float way = 0;
  // Ten-minute steps give 91 samples from sunrise to sunset. On the first one `last` is empty, so
  // value_or compares the direction with itself and the distance is zero.
  for (int second = 18000; second <= 72000; second += 600) {
    weather.SwitchLightAngle(second);
    const Vec3 now = weather.Look().sunDirection;
    const float moved = glm::distance(now, last.value_or(now));
    EXPECT_LT(moved, 0.07f) << second;
    EXPECT_GT(now.y, 0.45f);
    // remainder brings the difference into -180 to 180, so angles on either side of a full turn
    // compare correctly. With the camera at -35, the sun has to stay between -155 and -115
    // degrees.
    EXPECT_NEAR(std::remainder(Sun().x - kCamera, 360.f), -100, 20) << second;
    way += moved;
    last = now;
  }
  // The limit on each step would also pass for a sun that stands still, so the sum of the steps
  // has to show that it moves.
  EXPECT_GT(way, 0.5f);
  // Midnight, four in the morning and nine in the evening all lie outside the sun's hours, so the
  // direction read here is the moon's, around -55 degrees.
  for (const int second : {0, 14400, 75600}) {
    weather.SwitchLightAngle(second);
    EXPECT_NEAR(std::remainder(Sun().x - kCamera, 360.f), -20, 20) << second;
  }
  weather.SwitchLightAngle(39600);
  const Vec2 noon = Sun();
  weather.SwitchLightAngle(72000);
  EXPECT_NEAR(noon.y, 50, 0.1f);
  EXPECT_NEAR(Sun().y, 30, 0.1f);
}

// On weak machines, too, for which there is no stage between noon and night.
TEST_F(WeatherTest, EveningsAndMorningsAreGoldenThenOrangeThenBlue) {
  run.Get<VantorQualitySettings>().SetQualityLevel(CustomPerformanceLevel::Low);
  constexpr int kHour = 3600, kRises = 18000, kSets = 72000;
  const auto lightAt = [&](double second) {
    // The base stamp is a whole number of days, so it falls on midnight. From there 60 game
    // seconds are one second of the stamp, and a game day of 86400 is 1440 stamp seconds. The
    // integer division drops fractions, so times within the same game minute can give the same
    // light.
    run.Get<ServerTimeManager>().SetTimeStamp(1'700'006'400 + int(second) / 60);  // a day takes 24 minutes
    weather.WeatherSystemDetection();
    return weather.Look();
  };
  // The sign mirrors the samples about the horizon, so positive hours always lie on the day's
  // side. For the sunrise, gold is taken at second 25920 and blue at 16560; for the sunset, gold
  // at 64080 and blue at 73440.
  for (const auto& [sunny, at] : {std::pair{1, kRises}, {-1, kSets}}) {
    const Ambience gold = lightAt(at + sunny * 2.2 * kHour), ember = lightAt(at + sunny * 0.7 * kHour),
                   blue = lightAt(at - sunny * 0.4 * kHour);
    for (const Ambience& low : {gold, ember}) {
      EXPECT_GT(low.sun.x, 1.5f * low.sun.y);
      EXPECT_GT(low.sun.y, 2 * low.sun.z) << "that would be lilac";
      EXPECT_LT(low.sunDirection.y, 0.4f) << "shadows are long";
    }
    EXPECT_LT(ember.sunDirection.y, gold.sunDirection.y);
    EXPECT_GT(ember.lamps, 0.9f);
    EXPECT_GT(blue.sky.z, 2 * blue.sky.x);
  }
  // Nobody sees a leap, not even as the stage changes.
  Ambience last = lightAt(kSets - 5 * kHour);
  // One step of 60 game seconds is one second for the player, so the limits below are changes per
  // real second. The seven hours run across the start of night at 72000, where the stage changes.
  for (int second = kSets - 5 * kHour; second < kSets + 2 * kHour; second += 60) {
    const Ambience now = lightAt(second);
    EXPECT_LT(glm::distance(now.sun, last.sun), 0.2f) << second;  // of 8, within a second
    EXPECT_LT(std::abs(now.lamps - last.lamps), 0.03f) << second;
    // The light may change from one place in the sky to another, but only while it is almost out,
    // as then no shadow is seen to jump.
    if (glm::distance(now.sunDirection, last.sunDirection) > 0.1f)
      EXPECT_LT(now.sun.z, 0.1f) << "the shadows leap at " << second;
    last = now;
  }
}

TEST_F(WeatherTest, NoLowSunTurnsSnowIntoSand) {
  // What a white lawn throws back, against its red.
  const auto blueOf = [](const Ambience& look) {
    // Level ground takes the sun's light in proportion to the sine of its height, which is the y
    // of its direction, while the sky's light is added in full. Blue divided by red then gives 1
    // for a neutral white and less the warmer it looks.
    const Vec3 seen = look.sun * look.sunDirection.y + look.sky;
    return seen.z / seen.x;
  };
  // InLowSun is called directly, without the module, so neither clock nor configuration plays a
  // part. The hours run from shortly before the horizon into full day.
  for (float hours = -0.5f; hours < 7; hours += 0.1f)
    EXPECT_GT(blueOf(InLowSun({.snow = 1}, hours)), 0.7f) << hours;
  EXPECT_LT(blueOf(InLowSun({}, 2)), 0.5f) << "where is the gold of other days?";
}

TEST_F(WeatherTest, SnowHasItsOwnLightWhereTheConfigurationSaysSo) {
  // Mode 0 holds the light of ordinary days and mode 1 that of snow. Snow has an entry for stage 2
  // alone, so at night it has to fall back on mode 0.
  UseConfig("environment_config", R"({"modeConfig": {"detailList": [
      {"modeId": 0, "environments": {"environmentType": 2, "environmentData": {"lightIntensity": 1, "lightColor": "1,1,1"}}},
      {"modeId": 0, "environments": {"environmentType": 4, "environmentData": {"lightIntensity": 2, "lightColor": "1,1,1"}}},
      {"modeId": 1, "environments": {"environmentType": 2, "environmentData": {"lightIntensity": 3, "lightColor": "1,1,1"}}}
    ]}})");
  run.Get<ServerTimeManager>().SetTimeStamp(1'700'000'000);
  const auto lookAt = [&](EnvironmentType stage) {
    // The stage pinned by the previous call has to be released first, as a pinned stage holds the
    // weather against detection. Detection then finds the snow, and the stage is pinned again to
    // choose its light.
    weather.CloseSwitchWeather();
    weather.WeatherSystemDetection();
    weather.OpenSwitchWeather(stage);
    // Eighty frames of 0.05 are four seconds, enough for the change of light to finish. The exact
    // comparisons below would fail on a value still on its way.
    for (int frame = 0; frame < 80; ++frame) {
      run.Get<Clock>().Step(0.05);
      run.Get<Tweens>().Step();
    }
    return Vec2(weather.Look().sun.x, weather.Look().snow);
  };
  EXPECT_EQ(lookAt(EnvironmentType::Noon), Vec2(1, 0));
  Repeated<ws::WeatherConfig> plan;
  plan.Add()->set_weatherid(int(WeatherType::Snow));
  // The end lies ten minutes after the stamp set above, so the snow is still in force when lookAt
  // detects it.
  plan[0].set_endtime(1'700'000'600);
  weather.SetWeatherList(plan);
  EXPECT_EQ(lookAt(EnvironmentType::Noon), Vec2(3, 1));
  EXPECT_EQ(lookAt(EnvironmentType::Night), Vec2(2, 1)) << "as on other days";
}

TEST_F(WeatherTest, SnowIsToldOfWhereThePlayerSeesItBegin) {
  Repeated<ws::WeatherConfig> plan;
  plan.Add()->set_weatherid(int(WeatherType::Snow));
  plan[0].set_endtime(1'700'000'600);
  weather.SetWeatherList(plan);
  run.Get<ServerTimeManager>().SetTimeStamp(1'700'000'000);
  int told = 0;
  // Counts every tip, whatever its text, so an unrelated tip raised by a detection would also fail
  // the test.
  subscriptions += Subscribe<EventTipMessage>([&](const EventTipMessage&) { ++told; });
  weather.WeatherSystemDetection();
  EXPECT_TRUE(weather.IsSnowing());
  EXPECT_EQ(told, 0) << "they come home to a white island";

  weather.SetWeatherList({});
  weather.WeatherSystemDetection();
  run.Get<GameManager>().onRestartModule.Raise();
  // The player is still at level 5, so the weather is locked. The detection that follows is the
  // first since the restart and finds no snow, and so the snow found after the level rises counts
  // as beginning before the player's eyes.
  OpenFromLevel(6);
  weather.WeatherSystemDetection();
  weather.SetWeatherList(plan);
  GameManager::PlayerData().SetItem(kLevelKey, 6);
  weather.WeatherSystemDetection();
  EXPECT_EQ(told, 1) << "with the level that brings the weather";
}

TEST_F(WeatherTest, TheHourChangesSlowlyButForThoseWhoComeHome) {
  UseConfig("environment_config", R"({"modeConfig": {"detailList": [
      {"modeId": 0, "environments": {"environmentType": 2, "environmentData": {"lightIntensity": 1, "lightColor": "1,1,1"}}},
      {"modeId": 0, "environments": {"environmentType": 4, "environmentData": {"lightIntensity": 2, "lightColor": "1,1,1"}}}
    ]}})");
  const auto lightAfter = [&](int frames, EnvironmentType stage) {
    weather.OpenSwitchWeather(stage);
    while (frames-- > 0) {
      run.Get<Clock>().Step(0.05);
      run.Get<Tweens>().Step();
    }
    return weather.Look().sun.x;
  };
  // The first stage after a start is applied at once, within a single frame. The next change has
  // had 0.05 seconds and must not even be halfway from 1 to 2.
  EXPECT_EQ(lightAfter(1, EnvironmentType::Noon), 1);
  EXPECT_LT(lightAfter(1, EnvironmentType::Night), 1.5f);
  EXPECT_EQ(lightAfter(80, EnvironmentType::Noon), 1);
  // After a restart the player counts as coming home again, so the change that was gradual above
  // is complete in one frame.
  run.Get<GameManager>().onRestartModule.Raise();
  EXPECT_EQ(lightAfter(1, EnvironmentType::Night), 2);
}

TEST_F(WeatherTest, ManyThingsHoldTheDay) {
  // At 1440 seconds to a game day, this stamp lies 800 seconds into one, which is game second
  // 48000. That is well away from 39600, so a sun that follows the clock must leave the place
  // detect() gives it.
  run.Get<Clock>().SetUtc(1'700'000'000);
  // Whether the sun follows the clock, and so leaves its place at noon.
  auto detect = [&] {
    // Each call puts the sun back at noon first, so its answer does not depend on where an earlier
    // call left it.
    weather.SwitchLightAngle(39600);
    const Vec2 noon = Sun();
    weather.WeatherSystemDetection();
    return Sun() != noon;
  };
  EXPECT_TRUE(detect());
  run.Get<SettingsStore>().SetInt("EnvSetting", 1);
  EXPECT_FALSE(detect());
  run.Get<SettingsStore>().SetInt("EnvSetting", 0);

  weather.OpenSwitchWeather(EnvironmentType::Night);
  EXPECT_EQ(weather.GetEnvironmentType(), EnvironmentType::Night);
  EXPECT_FALSE(detect());
  weather.CloseSwitchWeather();
  EXPECT_TRUE(detect());

  // The sun follows the clock only from the level that opens the weather.
  OpenFromLevel(6);
  EXPECT_FALSE(detect());
  GameManager::PlayerData().SetItem(kLevelKey, 6);
  EXPECT_TRUE(detect());
}

TEST_F(WeatherTest, RainFallsClearsAndIsNotRolledForAgainAtOnce) {
  ws::GetGameConfigResp config;
  auto& settings = *config.mutable_gameconfig()->mutable_clientexcfg();
  settings["RainIntervalHours"] = "4";
  // The probability is above 100 so that the roll succeeds; with a lower one the expectations of
  // rain would depend on chance.
  settings["RainTriggerProbability"] = "101";
  run.Get<GameManager>().GetGameConfigRespData(config);
  OpenFromLevel(5);
  auto& server = run.Get<ServerTimeManager>();
  server.SetTimeStamp(1'700'000'000);
  auto& sky = WeatherController::Instance();
  weather.OpenSwitchWeather(EnvironmentType::Noon);
  auto play = [&](double seconds) {
    for (; seconds > 0; seconds -= 0.1) {
      run.Get<Clock>().Step(0.1);
      run.Get<World>().Update();
    }
  };
  // Drops what the setup may have asked for, so that the list holds the answers to the two
  // triggers alone.
  asked.clear();
  weather.TriggerWeather();
  // The second trigger comes within the four-hour interval and must ask for nothing, which is why
  // the list holds a single entry.
  weather.TriggerWeather();
  EXPECT_EQ(asked, std::vector{WeatherType::RainContinue});

  // Taken before the rain dims the light, to be compared with the stage's ambience both during the
  // rain and after it.
  const Vec3 sun = weather.Look().sun;
  auto* drops = sky.object->Find("Rain")->Get<Particles>();
  play(4);
  EXPECT_GT(drops->Count(), 100);
  EXPECT_LT(run.Get<Stage>().ambience.sun.x, sun.x * 0.7f);
  auto& sound = GameManager::SoundModule();
  EXPECT_TRUE(sound.IsLoopPlaying()) << "nobody hears the rain";
  // The switch is noticed in an update, not in the call itself, so a short play has to follow
  // before the loop is checked. Turning it on again resumes the sound while the rain lasts.
  sound.SetCanPlaySound(false);
  play(0.1);
  EXPECT_FALSE(sound.IsLoopPlaying()) << "the player wants no sounds";
  sound.SetCanPlaySound(true);
  play(0.1);
  EXPECT_TRUE(sound.IsLoopPlaying());
  // Long enough for the rain to end and its last drops to vanish. The light must then be back at
  // exactly its former value, without a remainder of the dimming.
  play(200);
  EXPECT_FALSE(sound.IsLoopPlaying()) << "after the rain";
  EXPECT_EQ(sky.GetWeatherType(), WeatherType::CloseRain);
  EXPECT_EQ(drops->Count(), 0);
  EXPECT_EQ(run.Get<Stage>().ambience.sun, sun);
  // Four hours after the first roll the interval is over, and rain may be asked for again.
  server.SetTimeStamp(1'700'000'000 + 4 * 3600);
  weather.TriggerWeather();
  EXPECT_EQ(asked.back(), WeatherType::RainContinue);
}

}  // namespace
}  // namespace game
