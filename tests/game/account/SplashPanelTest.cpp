/*
 * Drives the splash alone, without a game around it, and checks where its bar comes to rest after
 * each report of progress.
 */
#include "game/account/login/SplashPanel.h"

#include "engine/Engine.h"
#include "engine/core/Run.h"
#include "engine/ui/Slider.h"
#include "tests/Person.h"

namespace game {
namespace {

TEST(SplashPanelTest, TheBarFollowsTheDownloadAndThenTheStages) {
  engine::Run run;
  Person person([&](double seconds) { run.Get<Engine>().Step(seconds); });
  SplashPanel& splash = run.Get<SplashPanel>();
  splash.Show(false, false);
  // Gives the bar two seconds to glide to its goal, then reads it in whole percent.
  const auto bar = [&] {
    person.Wait(2);
    return std::round(person.Find("SplashView/progressSlider")->Get<Slider>()->value * 100);
  };
  splash.SetProgressBar(ProgressType::WebsocketConnected);
  EXPECT_EQ(bar(), 4);
  splash.SetDownloadInfo(1536, 3 << 20, 0);
  EXPECT_EQ(person.Read("SplashView/downloadText"), "Downloading... 1.5 KB/3 MB  0 B/s");
  // 512 of 2048 bytes is a quarter, hence 25. The empty report that follows, with a total of 0,
  // must leave the bar there.
  splash.SetDownloadInfo(512, 2048, 700);
  EXPECT_EQ(bar(), 25);
  splash.SetDownloadInfo(0, 0, 0);
  EXPECT_EQ(bar(), 25);

  splash.SetIsDownload(true);
  EXPECT_EQ(bar(), 60);
  // Sets the bar at once, but not its goal, so it glides back to 60.
  splash.UpdateProgressBar(0.3f);
  EXPECT_EQ(person.Find("SplashView/progressSlider")->Get<Slider>()->value, 0.3f);
  EXPECT_EQ(bar(), 60);
  splash.SetProgressBar(ProgressType::Finish);
  EXPECT_EQ(person.Find("SplashView/progressSlider")->Get<Slider>()->value, 1);
  splash.Show(false, true);
  EXPECT_FALSE(person.Sees("SplashView/progressSlider"));
  splash.Hide();
  EXPECT_FALSE(splash.IsShow());
}

}  // namespace
}  // namespace game
