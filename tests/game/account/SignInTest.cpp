// Signing in and out as players do it: with their fingers, on the whole game.
#include <filesystem>

#include "engine/core/Log.h"
#include "game/account/AccountSettings.h"
#include "game/account/BindAccountDialog.h"
#include "game/account/SplashPanel.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// One device, on which the game is started again and again.
class SignInTest : public testing::Test {
 public:
  ~SignInTest() override { std::filesystem::remove_all(folder_); }

 protected:
  struct Start : TestGame {
    explicit Start(const std::string& folder) : TestGame(folder) {
      engine::Run::Get<TestUsers>().byKind[AuthType::Facebook] = {.id = "f", .authType = AuthType::Facebook};
      game.Start();
    }
    bool IsHome() {
      return PlayUntil([&] { return game.IsInGameScene() && !engine::Run::Get<SplashPanel>().IsShow(); });
    }
    void SignInForTheFirstTime() {
      EXPECT_TRUE(player.Tap("AgreeDialog/confirmButton"));
      EXPECT_TRUE(IsHome());
    }
    // The account page, with nothing moving any more.
    void OpenAccount() {
      BindAccountDialog::ShowDialog();
      Play(0.5);
    }
    static int Who() {
      const LoginUser user = LoginHelper::GetLoginUserInfo();
      return user ? user->userId : 0;
    }
    LogCapture log;
    Person player{[this](double) { Frame(); }};
  };

  const std::string folder_ = testing::TempDir() + fmt::format("sign-in{}", getpid());
};

TEST_F(SignInTest, TermsOnceAndThenStraightToTheIsland) {
  int guest = 0;
  {
    Start start(folder_);
    start.Play(3);
    EXPECT_EQ(start.player.Read("AgreeDialog/title"), "Terms of Service");
    start.player.TapAt({5, 5});
    EXPECT_TRUE(start.player.Sees("AgreeDialog"));
    EXPECT_EQ(start.Who(), 0) << "nothing happens without consent";
    EXPECT_TRUE(start.player.Tap("AgreeDialog/confirmButton"));
    EXPECT_TRUE(start.IsHome());
    guest = start.Who();
    EXPECT_GT(guest, 0);
    EXPECT_FALSE(start.log.Has(LoginHelper::GetLoginUserInfo()->token));
  }
  Start again(folder_);
  EXPECT_FALSE(again.player.Sees("AgreeDialog"));
  EXPECT_TRUE(again.IsHome());
  EXPECT_EQ(again.Who(), guest);
}

TEST_F(SignInTest, WhoeverSignsOutFindsBackToTheirIsland) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const int guest = start.Who();

  start.OpenAccount();
  EXPECT_FALSE(start.player.Sees("BindAccountDialog/logOutButton")) << "a guest could never come back";
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.WaitFor("BindAccountDialog/fbSuccessObj"));
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/logOutButton"));
  EXPECT_EQ(start.Who(), 0);

  EXPECT_FALSE(start.player.Sees("SplashView/progressSlider"));
  EXPECT_TRUE(start.player.Tap("SplashView/bindFbButton"));
  EXPECT_TRUE(start.IsHome());
  EXPECT_EQ(start.Who(), guest);
}

TEST_F(SignInTest, AnIdentityThatHasAnIslandLeadsThereOrBack) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const int older = start.Who();
  start.OpenAccount();
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.WaitFor("BindAccountDialog/fbSuccessObj"));
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/logOutButton"));
  LoginHelper::DeleteGuestUserInfo();  // as on another device
  EXPECT_TRUE(start.player.Tap("SplashView/guestLoginButton"));
  EXPECT_TRUE(start.IsHome());
  const int newer = start.Who();
  EXPECT_NE(newer, older);

  start.OpenAccount();
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.WaitFor("ChoiceDialog"));
  start.Play(0.5);
  EXPECT_THAT(start.player.Read("ChoiceDialog/textContent"), testing::HasSubstr(std::to_string(older)));
  EXPECT_TRUE(start.player.Tap("ChoiceDialog/cancelButton"));
  EXPECT_EQ(start.Who(), newer);
  start.Play(0.5);
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.WaitFor("ChoiceDialog"));
  start.Play(0.5);
  EXPECT_TRUE(start.player.Tap("ChoiceDialog/sureButton"));
  EXPECT_TRUE(start.IsHome());
  EXPECT_EQ(start.Who(), older);
}

TEST_F(SignInTest, OneDeviceAtATime) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  const auto other = Network::Get().Connect(
      {.url = start.web.Url(fmt::format("/game?sendID={}&token={}", user->userId, user->token), "ws")});
  EXPECT_TRUE(start.player.WaitFor("TopMarkDialog"));
  start.Play(6);
  EXPECT_FALSE(start.player.Sees("ReConnectDialog")) << "the player knows already";
  EXPECT_EQ(other->GetState(), WebSocket::State::Open);
  EXPECT_TRUE(start.player.Tap("TopMarkDialog/signInButton"));
  EXPECT_TRUE(start.IsHome());
  EXPECT_NE(other->GetState(), WebSocket::State::Open);
}

TEST_F(SignInTest, WhoeverWasAwayForLongSignsInAgain) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  start.Play(5);
  start.web.Stop();
  EXPECT_TRUE(start.player.WaitFor("ReConnectDialog"));
  start.clock.Sleep(400);
  start.web.Start();
  EXPECT_TRUE(start.player.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(start.player.WaitFor("TopMarkDialog"));
  EXPECT_TRUE(start.player.Tap("TopMarkDialog/signInButton"));
  EXPECT_TRUE(start.IsHome());
}

TEST_F(SignInTest, TheAccountIsGoneOnceItsNumberWasTyped) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const int guest = start.Who();
  start.OpenAccount();
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/deleteButton"));
  EXPECT_TRUE(start.player.Tap("DeleteAccountDialog/sureButton"));
  EXPECT_TRUE(start.player.Sees("DeleteAccountDialog"));
  start.Play(0.5);
  EXPECT_TRUE(start.player.Type("DeleteAccountDialog/inputField", std::to_string(guest)));
  EXPECT_TRUE(start.player.Tap("DeleteAccountDialog/sureButton"));
  EXPECT_TRUE(start.player.Tap("DeleteAccountComfirmDialog/sureButton"));
  EXPECT_TRUE(start.player.WaitUntil([&] { return start.Who() == 0; }));
  EXPECT_TRUE(start.player.Tap("SplashView/guestLoginButton"));
  EXPECT_TRUE(start.IsHome());
  EXPECT_GT(start.Who(), guest);
}

}  // namespace
}  // namespace game
