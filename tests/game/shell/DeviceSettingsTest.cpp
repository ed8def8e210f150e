/*
 * Checks what is kept for a device and for a player: the drawing quality chosen from the hardware
 * or by hand, and local values stored under each user's name. Both rest on the run's
 * SettingsStore, so values outlive the object or the sign-in that wrote them.
 */
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/render/Renderer.h"
#include "game/shell/GameManager.h"
#include "game/shell/LocalDataModule.h"
#include "game/shell/VantorQualitySettings.h"

namespace game {
namespace {

using Level = CustomPerformanceLevel;

TEST(VantorQualitySettingsTest, ADeviceIsDrawnOnAsItCanBearIt) {
  // The NVIDIA rows fall short in one number each, and the last row is the least that passes: 2000
  // gives High where 1999 gives Low.
  const std::pair<Device, Level> kDevices[] = {{{"Intel", 16, 16000, 8000}, Level::Low},
                                               {{"NVIDIA Corporation", 4, 16000, 8000}, Level::Low},
                                               {{"NVIDIA Corporation", 8, 3000, 8000}, Level::Low},
                                               {{"Mesa", 8, 16000, 0}, Level::Low},
                                               {{"NVIDIA Corporation", 8, 6000, 1999}, Level::Low},
                                               {{"NVIDIA Corporation", 8, 6000, 2000}, Level::High}};
  for (const auto& [device, level] : kDevices)
    EXPECT_EQ(VantorQualitySettings::GetCustomPerformanceLevel(device), level);

  // The scale depends on the screen as well as the level. The third level draws 1280 by 720 in
  // full, but 2560 by 1440 at 0.75, which is 1920 by 1080. The lowest level stays at 0.5 on both.
  const std::pair<IVec2, std::array<float, 4>> kScales[] = {{{1280, 720}, {0.5f, 0.8f, 1, 1}},
                                                            {{2560, 1440}, {0.5f, 0.5f, 0.75f, 1}}};
  for (const auto& [screen, scales] : kScales) {
    for (int level = 0; level < 4; ++level)
      EXPECT_FLOAT_EQ(VantorQualitySettings::GetQuality(Level(level)).ScaleFor(screen), scales[level]);
  }
}

TEST(VantorQualitySettingsTest, TheChoiceIsKept) {
  engine::Run run;
  auto& settings = run.Get<VantorQualitySettings>();
  settings.Setup();
  // Setup stores the level it has found, so the default of -1 no longer comes back.
  EXPECT_NE(run.Get<SettingsStore>().GetInt("QualityLevel", -1), -1);
  settings.SetQualityLevel(Level::Medium);
  // A second object stands for the next start. It was never told the level and has to find it in
  // what the first one stored.
  VantorQualitySettings next;
  next.Setup();
  EXPECT_EQ(next.CurrentLevel(), Level::Medium);
  EXPECT_FLOAT_EQ(run.Get<Renderer>().GetQuality().scale, 0.8f);
}

TEST(LocalDataModuleTest, TwoPlayersOnOneDeviceHaveTheirOwnValues) {
  engine::Run run;
  LocalDataModule& data = GameManager::LocalDataModule();
  const auto signIn = [&](const std::string& user) { run.Get<GameManager>().Connect(user, "token", false); };
  // A value under the bare name, belonging to no user. It must neither show through for a user
  // without a value, who reads 0 and not 5, nor go when a user's own value is deleted.
  run.Get<SettingsStore>().SetInt("TaskShowCd", 5);
  signIn("42");
  data.SetUserIntLocalData("TaskShowCd", 7);
  data.SetUserStringLocalData("Note", "mine");
  // The stored key is the name with the user's id appended, so user 42 has TaskShowCd42.
  EXPECT_EQ(run.Get<SettingsStore>().GetInt("TaskShowCd42"), 7);
  signIn("43");
  EXPECT_EQ(data.GetUserIntLocalData("TaskShowCd"), 0);
  EXPECT_EQ(data.GetUserStringLocalData("Note"), "");
  signIn("42");
  EXPECT_EQ(data.GetUserStringLocalData("Note"), "mine");
  data.DeleteUserLocalData("TaskShowCd");
  EXPECT_EQ(data.GetUserIntLocalData("TaskShowCd"), 0);
  EXPECT_EQ(run.Get<SettingsStore>().GetInt("TaskShowCd"), 5);
}

}  // namespace
}  // namespace game
