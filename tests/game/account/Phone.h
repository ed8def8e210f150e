// One start of the whole game on a device that keeps its files in a folder, and the player's fingers.
#pragma once

#include "game/account/login/SplashPanel.h"
#include "game/account/sdk/AccountSettings.h"
#include "tests/Album.h"
#include "tests/Person.h"
#include "tests/TempFolder.h"
#include "tests/TestGame.h"
#include "tests/game/tasks/NoTutorials.h"

namespace game {

struct Start : TestGame {
  enum Services { None, Facebook };

  explicit Start(const std::string& folder, Services services = None) : TestGame(folder) {
    if (services == Facebook) {
      engine::Run::Get<TestUsers>().byKind[AuthType::Facebook] = {.id = "f", .authType = AuthType::Facebook};
      server.realm.isForDevelopers = true;
    }
    LeaveOutTutorials();
    game.Start();
    Frame();  // the views take the window's size
  }
  bool IsHome() {
    return PlayUntil([&] {
      return game.IsInGameScene() && !player.Sees("SplashView") && !player.Sees("CloudCurtain");
    });
  }
  void SignInForTheFirstTime() {
    EXPECT_TRUE(player.Tap("AgreeDialog/confirmButton"));
    EXPECT_TRUE(IsHome());
  }
  // Taps, and waits until nothing moves any more.
  void Open(std::string_view button) {
    EXPECT_TRUE(player.TapWhenReady(button));
    Play(0.6);
  }
  void OpenSettings() {
    Open("PlayerUI/settingBtn");
    Open("SettingBubble/settingBtn");
  }
  void OpenAccount() {
    OpenSettings();
    Open("SettingDialog/bindAccountBtn");
  }
  static int UserId() {
    const LoginUser user = LoginHelper::GetLoginUserInfo();
    return user ? user->userId : 0;
  }

  Album album;
  LogCapture log;
  Person player{[this](double) { Frame(); }};
};

// For tests that start the game again and again.
class Phone : public testing::Test {
 protected:
  const TempFolder files_;
  const std::string folder_ = files_;
};

}  // namespace game
