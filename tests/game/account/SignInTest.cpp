// Signing in and out as players do it: with their fingers, on the whole game.
#include "engine/core/EventBus.h"
#include "engine/stage/Camera.h"
#include "engine/stage/Stage.h"
#include "engine/ui/Slider.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/HttpEncoder.h"
#include "game/rules/ItemIds.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/ui/tips/EventTipMessage.h"
#include "tests/game/account/Phone.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using SignInTest = Phone;

// The second start gets nothing from the first but the folder, so consent and the guest account
// must both have been read back from files.
TEST_F(SignInTest, TermsOnceAndThenStraightToTheIsland) {
  // Declared outside the block, whose end closes the first game before the second one opens the
  // same folder.
  int guest = 0;
  {
    Start start(folder_);
    start.Play(3);
    EXPECT_EQ(start.player.Read("AgreeDialog/title"), "Terms of Service");
    // A tap near the window's corner must neither close the terms nor count as consent.
    start.player.TapAt({5, 5});
    EXPECT_TRUE(start.player.Sees("AgreeDialog"));
    EXPECT_EQ(start.UserId(), 0) << "nothing happens without consent";
    // The first press back asks whether to quit, the second takes that question away, so that the
    // terms can be tapped again.
    start.player.PressBack();
    start.Play(1);
    EXPECT_TRUE(start.player.Sees("QuitGameDialog"));
    start.player.PressBack();
    start.Play(1);
    EXPECT_TRUE(start.player.Tap("AgreeDialog/service"));
    start.Play(0.3);
    EXPECT_THAT(start.player.Read("TipManager/textDescrip"), testing::HasSubstr("http"))
        << "where to read them";
    Album::Add("terms");

    const Slider& bar = *start.player.Find("SplashView/progressSlider")->Get<Slider>();
    std::vector<float> shown;
    // Notes the bar's value before each frame that this person waits for, and only while the
    // splash is shown. Frames that start.player waits for leave no sample, so the taps and waits
    // that load the game have to go through the watcher.
    Person watcher([&](double) {
      if (engine::Run::Get<SplashPanel>().IsShow()) shown.push_back(bar.value);
      start.Frame();
    });
    EXPECT_TRUE(watcher.Tap("AgreeDialog/confirmButton"));
    EXPECT_TRUE(watcher.WaitUntil([&] { return bar.value > 0.05f; }));
    EXPECT_EQ(watcher.Read("SplashView/downloadText"), "Loading...");
    Album::Add("splash");
    EXPECT_TRUE(watcher.WaitFor("PlayerUI"));
    // Equal neighbours are fine, a step back isn't. The next check wants a sample in between as
    // well: 0.04, 0.3, 1 passes, whereas a bar that jumps from 0.04 to 1 fails.
    EXPECT_TRUE(std::ranges::is_sorted(shown));
    EXPECT_THAT(shown, testing::Contains(testing::AllOf(testing::Gt(0.05f), testing::Lt(0.95f))));
    EXPECT_GE(bar.value, 1);
    // The two readings differ on purpose: value has reached 1 while Share() is still below 0.6.
    // The rest of the bar is left for the building of the island, which has passed that mark once
    // IsHome() has waited for it.
    EXPECT_LT(bar.Share(), 0.6f) << "the island has yet to be built";
    EXPECT_TRUE(start.IsHome());
    EXPECT_GT(GameManager::InitGameModule().built, 0.6f);
    guest = start.UserId();
    EXPECT_GT(guest, 0);
  }
  Start again(folder_);
  EXPECT_FALSE(again.player.Sees("AgreeDialog"));
  EXPECT_TRUE(again.IsHome());
  EXPECT_EQ(again.UserId(), guest);
}

TEST_F(SignInTest, TheTokenIsForTheUsersEyesOnly) {
  std::string token;
  {
    Start start(folder_);
    start.SignInForTheFirstTime();
    token = LoginHelper::GetLoginUserInfo()->token;
    EXPECT_FALSE(start.log.Has(token));
  }
  int holders = 0;
  // The game has ended by now, so whatever it writes while closing is searched too.
  for (const auto& file : fs::recursive_directory_iterator(folder_)) {
    if (!file.is_regular_file()) continue;
    const bool holds = Files::Read(file.path())->find(token) != std::string::npos;
    holders += holds;
    // The guest's file is checked by its name, even when the token can't be found in it as plain
    // text. The permissions must be exactly read and write for the owner: 0600 passes, 0644 fails.
    if (holds || file.path().filename() == "UserInfo_Guest")
      EXPECT_EQ(file.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << file.path();
  }
  // The server keeps its database in the same folder, so this counts its files too: a second copy
  // of the token anywhere in there fails the test.
  EXPECT_EQ(holders, 1);
}

TEST_F(SignInTest, ADamagedRecordLeadsToANewSignIn) {
  int guest = 0, neighbour = 0;
  std::string token;
  {
    Start start(folder_);
    start.SignInForTheFirstTime();
    guest = start.UserId();
    token = LoginHelper::GetLoginUserInfo()->token;
    // Makes an account that really exists on the server, so that the wrong number put into the
    // record below is somebody's. It also comes after the guest's, so the last check can take any
    // higher number for a new account.
    start.server.realm.Do([&] { neighbour = start.server.accounts.MakeGuest().player; });
  }
  const std::string file = folder_ + "/protected.json", whole = *Files::Read(file);
  // Each call writes the file anew and then runs a whole start, so no damage builds on what an
  // earlier start has saved.
  const auto startWith = [&](const std::string& damaged) {
    Files::Write(file, damaged);
    Start start(folder_);
    start.critic.Tolerate("all settings are back at their defaults");
    EXPECT_TRUE(start.IsHome());
    // Looks for the first half only, because the last case cuts off the token's final character,
    // and a search for the whole token would miss that one in the log.
    EXPECT_FALSE(start.log.Has(token.substr(0, token.size() / 2)));
    return start.UserId();
  };
  // Changes a copy of the undamaged file, at the first match after "UserAuth". If there is no
  // match, replace() throws, so a case can't pass without having damaged anything.
  const auto with = [&](const std::string& right, const std::string& wrong) {
    const size_t record = whole.find("UserAuth");
    return std::string(whole).replace(whole.find(right, record), right.size(), wrong);
  };
  // With a guest 7 and a neighbour 8, say, the first 7 after "UserAuth" becomes an 8. The player
  // must neither land on the neighbour's island nor lose their own.
  EXPECT_EQ(startWith(with(std::to_string(guest), std::to_string(neighbour))), guest);
  EXPECT_EQ(startWith(with(token, "0" + token)), guest);
  EXPECT_EQ(startWith(with("{", "[")), guest);
  // The key of the guest record is gone with the rest of the file.
  EXPECT_GT(startWith(whole.substr(0, whole.find(token) + token.size() - 1)), neighbour);
}

TEST_F(SignInTest, ARefusedGuestMayTryAgain) {
  Start start(folder_);
  start.critic.Expect("LaunchLogin error");
  auto& page = start.server.routes.pages["/passport/guest/register"];
  // page refers to the entry in the server's table, so the exchange takes effect at once, and the
  // real handler is kept for the second try.
  const auto open = std::exchange(page, [](const server::Request&) {
    // The refusal is in the encoded body, whose code is 500, while the HTTP status stays 200. The
    // game therefore has to read the answer to notice that it was refused.
    return server::Reply{200, *HttpEncoder().Encode(R"({"code":500,"msg":"full"})")};
  });
  EXPECT_TRUE(start.player.Tap("AgreeDialog/confirmButton"));
  // Together with the two seconds below, this pins down when the game gives up: not within about
  // 19 seconds of the tap, but by about 21.
  start.Play(19);
  EXPECT_FALSE(start.player.Sees("ReConnectDialog"));
  start.Play(2);
  page = open;
  EXPECT_TRUE(start.player.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(start.IsHome());
}

TEST_F(SignInTest, WithoutOutsideServicesAGuestSignsOutAndComesBack) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const int guest = start.UserId();
  start.OpenAccount();
  Album::Add("account");
  EXPECT_FALSE(start.player.Sees("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/logOutButton"));
  EXPECT_EQ(start.UserId(), 0);
  // The guest record outlives the sign-out, as its token can still be read here, but
  // protected.json mustn't contain that token any more.
  EXPECT_THAT(*Files::Read(folder_ + "/protected.json"),
              testing::Not(testing::HasSubstr(LoginHelper::GetGuestUserInfo()->token)));
  // Long enough to show that the game doesn't sign the guest in again by itself.
  start.Play(30);
  Album::Add("signed-out");
  EXPECT_FALSE(start.player.Sees("PlayerUI"));
  EXPECT_FALSE(start.player.Sees("SplashView/bindFbButton"));
  EXPECT_TRUE(start.player.Tap("SplashView/guestLoginButton"));
  EXPECT_TRUE(start.IsHome());
  EXPECT_EQ(start.UserId(), guest);
  // This is a check as well: Open() expects each button to be tapped, so the settings must be
  // within reach after the return.
  start.OpenSettings();
}

TEST_F(SignInTest, WhoeverSignsOutFindsBackToTheirIsland) {
  Start start(folder_, Start::Facebook);
  start.SignInForTheFirstTime();
  const int guest = start.UserId();

  start.OpenAccount();
  // With Facebook on offer, signing out has to wait until an identity is bound. In the test above
  // there is nothing to bind, so the button is there for the guest.
  EXPECT_FALSE(start.player.Sees("BindAccountDialog/logOutButton")) << "a guest could never come back";
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.WaitFor("BindAccountDialog/fbSuccessObj"));
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/logOutButton"));
  EXPECT_EQ(start.UserId(), 0);

  EXPECT_FALSE(start.player.Sees("SplashView/progressSlider"));
  // If the guest record stayed, the device could lead back to the island by itself, and the same
  // id would prove nothing about Facebook.
  LoginHelper::DeleteGuestUserInfo();  // as on another device
  EXPECT_TRUE(start.player.Tap("SplashView/bindFbButton"));
  EXPECT_TRUE(start.IsHome());
  EXPECT_EQ(start.UserId(), guest);
}

TEST_F(SignInTest, AnIdentityThatHasAnIslandLeadsThereOrBack) {
  Start start(folder_, Start::Facebook);
  start.SignInForTheFirstTime();
  const int older = start.UserId();
  start.OpenAccount();
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.WaitFor("BindAccountDialog/fbSuccessObj"));
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/logOutButton"));
  // With the record still there, the guest button would bring back the older account, and there
  // would be no second island to choose from.
  LoginHelper::DeleteGuestUserInfo();  // as on another device
  EXPECT_TRUE(start.player.Tap("SplashView/guestLoginButton"));
  EXPECT_TRUE(start.IsHome());
  const int newer = start.UserId();
  EXPECT_NE(newer, older);

  start.OpenAccount();
  // The only Facebook user that Start sets up is "f", so this is the identity that the older
  // account has been bound to already.
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.WaitFor("ChoiceDialog"));
  start.Play(0.5);
  Album::Add("choice");
  EXPECT_THAT(start.player.Read("ChoiceDialog/textContent"), testing::HasSubstr(std::to_string(older)));
  // Cancelling must leave the newer account signed in and the identity free to be tried again.
  // Only the second round, with the other button, changes the account.
  EXPECT_TRUE(start.player.Tap("ChoiceDialog/cancelButton"));
  EXPECT_EQ(start.UserId(), newer);
  start.Play(0.5);
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/bindFbButton"));
  EXPECT_TRUE(start.player.WaitFor("ChoiceDialog"));
  start.Play(0.5);
  EXPECT_TRUE(start.player.Tap("ChoiceDialog/sureButton"));
  EXPECT_TRUE(start.IsHome());
  EXPECT_EQ(start.UserId(), older);
}

TEST_F(SignInTest, OneDeviceAtATime) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  // Connects past the game with the same id and token, as a second device would. The server then
  // has two connections for one player, and the later one must win.
  const auto other = Network::Get().Connect(
      {.url = start.web.Url(fmt::format("/game?sendID={}&token={}", user->userId, user->token), "ws")});
  EXPECT_TRUE(start.player.WaitFor("TopMarkDialog"));
  start.Play(6);
  EXPECT_FALSE(start.player.Sees("ReConnectDialog")) << "the player knows already";
  EXPECT_EQ(other->GetState(), WebSocket::State::Open);
  EXPECT_TRUE(start.player.Tap("TopMarkDialog/signInButton"));
  EXPECT_TRUE(start.IsHome());
  // Signing in here again turns the tables: now the other connection is the older one and has to
  // go.
  EXPECT_NE(other->GetState(), WebSocket::State::Open);
}

TEST_F(SignInTest, WhoeverWasAwayForLongGoesOn) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  start.Play(5);
  start.web.Stop();
  EXPECT_TRUE(start.player.WaitFor("ReConnectDialog"));
  start.clock.Sleep(400);
  start.web.Start();
  EXPECT_TRUE(start.player.Tap("ReConnectDialog/confirmButton"));
  start.Play(5);
  // The player's own return mustn't be mistaken for another device, which would bring up this
  // dialog as in the test above.
  EXPECT_FALSE(start.player.Sees("TopMarkDialog"));
  EXPECT_TRUE(start.IsHome());
}

TEST_F(SignInTest, TheAccountIsGoneOnceItsNumberWasTyped) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const int guest = start.UserId();
  // Something that only this player owns, so that the count of 0 at the end shows that nothing was
  // handed on.
  GameManager::PlayerData().SetItem(kMilk, 3);
  const auto view = [] { return engine::Run::Get<engine::Stage>().MainCamera()->object->Position(); };
  const engine::Vec3 firstView = view();
  // Moves the view at once, by more than 5 as checked below. Otherwise the last check, which
  // allows 0.1, would hold even if the camera were never set back.
  engine::Run::Get<CameraPerspective>().FocusCameraOnGameObject({12, 0, 12}, {.seconds = 0});
  start.OpenAccount();
  EXPECT_GT(glm::distance(view(), firstView), 5);
  start.Open("BindAccountDialog/deleteButton");
  Album::Add("delete");
  // With nothing typed yet, the button must not lead on: the dialog stays until the account's
  // number is in the field.
  EXPECT_TRUE(start.player.Tap("DeleteAccountDialog/sureButton"));
  EXPECT_TRUE(start.player.Sees("DeleteAccountDialog"));
  start.Play(0.5);
  EXPECT_TRUE(start.player.Type("DeleteAccountDialog/inputField", std::to_string(guest)));
  EXPECT_TRUE(start.player.Tap("DeleteAccountDialog/sureButton"));
  EXPECT_TRUE(start.player.Tap("DeleteAccountComfirmDialog/sureButton"));
  EXPECT_TRUE(start.player.WaitUntil([&] { return start.UserId() == 0; }));
  start.Play(30);
  EXPECT_TRUE(start.player.Tap("SplashView/guestLoginButton"));
  EXPECT_TRUE(start.IsHome());
  // A higher id means a new account, not the deleted one brought back.
  EXPECT_GT(start.UserId(), guest);
  EXPECT_EQ(GameManager::PlayerData().GetItemNum(kMilk), 0);
  EXPECT_LT(glm::distance(view(), firstView), 0.1f) << "the new player sees what the one before looked at";
}

TEST_F(SignInTest, ADeletionThatFailsIsTold) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const int guest = start.UserId();
  // Without its page, the server can't carry out the request for deletion, while everything else
  // goes on working.
  start.server.routes.pages.erase("/passport/account/delete");
  std::string told;
  const auto listening =
      Subscribe<EventTipMessage>([&](const EventTipMessage& tip) { told = tip.Message.Str(); });
  start.OpenAccount();
  start.Open("BindAccountDialog/deleteButton");
  EXPECT_TRUE(start.player.Type("DeleteAccountDialog/inputField", std::to_string(guest)));
  start.Open("DeleteAccountDialog/sureButton");
  start.Open("DeleteAccountComfirmDialog/sureButton");
  EXPECT_EQ(told, "The account couldn't be deleted.");
  // The failure still ends at the splash, but the account lives on, so the guest button has to
  // lead back to the same id.
  EXPECT_TRUE(start.player.Tap("SplashView/guestLoginButton"));
  EXPECT_TRUE(start.IsHome());
  EXPECT_EQ(start.UserId(), guest);
}

// Another device deletes the account.
void DeleteElsewhere(Start& start) {
  // Calls the handler directly with the token of whoever is signed in, so the game never sends
  // this request itself. at() throws if there is no such route, rather than adding an empty one.
  server::Request request{.method = "POST", .path = "/passport/account/delete"};
  request.query["token"] = LoginHelper::GetLoginUserInfo()->token;
  start.server.routes.pages.at(request.path)(request);
}

TEST_F(SignInTest, AnAccountThatWasDeletedElsewhereMakesRoomForANewOne) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const int gone = Start::UserId();
  DeleteElsewhere(start);
  EXPECT_TRUE(start.player.WaitFor("ReConnectDialog")) << "nobody plays on for nothing";
  start.Open("ReConnectDialog/confirmButton");
  // There is no account left to reconnect to, so the game has to forget its user and offer a new
  // sign-in. The rest makes no sense without that button, hence ASSERT.
  ASSERT_TRUE(start.player.WaitFor("SplashView/guestLoginButton"));
  EXPECT_EQ(Start::UserId(), 0);
  Publish(NewDay{});  // the island behind the splash asks what that brings
  start.Play(1);
  EXPECT_FALSE(start.player.Sees("ReConnectDialog")) << "there is nobody to reconnect";
  start.Open("SplashView/guestLoginButton");
  EXPECT_TRUE(start.IsHome());
  EXPECT_NE(Start::UserId(), gone);
}

TEST_F(SignInTest, AnIslandIsThereAgainWhenTheWrongServerIsGone) {
  int own = 0;
  {
    Start start(folder_);
    start.SignInForTheFirstTime();
    own = Start::UserId();
  }
  // SQLite keeps recent changes in the -wal file, with -shm beside it, so they have to move along
  // with their database. Either may be missing, hence the check.
  const auto swap = [this](const char* from, const char* to) {
    for (const char* part : {"", "-wal", "-shm"})
      if (fs::exists(folder_ + from + part)) fs::rename(folder_ + from + part, folder_ + to + part);
  };
  swap("/server.db", "/right.db");
  {
    Start wrong(folder_);
    EXPECT_TRUE(wrong.player.WaitFor("SplashView/guestLoginButton"));
  }
  // This has to come first: the name server.db must be free before the right database takes it
  // back.
  swap("/server.db", "/wrong.db");
  swap("/right.db", "/server.db");
  Start again(folder_);
  // Expects the terms to be shown once more, and yet the old id. The guest record must therefore
  // have survived the visit to the wrong server.
  again.SignInForTheFirstTime();
  EXPECT_EQ(Start::UserId(), own);
}

TEST_F(SignInTest, AnAccountThatAnotherWorldHasNeverSeenIsForgottenAtTheStart) {
  {
    Start start(folder_);
    start.SignInForTheFirstTime();
  }
  for (const char* part : {"/server.db", "/server.db-wal", "/server.db-shm"}) fs::remove(folder_ + part);
  Start start(folder_);
  EXPECT_TRUE(start.player.WaitFor("SplashView/guestLoginButton"));
  start.Open("SplashView/guestLoginButton");
  EXPECT_TRUE(start.IsHome());

  // The new server's first account has the same id as the one that the device remembers. The game mustn't
  // take it for that one.
  const int guest = Start::UserId();
  start.OpenAccount();
  EXPECT_TRUE(start.player.Tap("BindAccountDialog/logOutButton"));
  // This sign-in goes by the guest record, which must be the new account's by now. Had the old one
  // been kept because the ids are equal, its token would mean nothing to this server.
  start.Open("SplashView/guestLoginButton");
  EXPECT_TRUE(start.IsHome());
  EXPECT_EQ(Start::UserId(), guest);
}

TEST_F(SignInTest, ALateAnswerLeavesWhoeverPlaysTheirIsland) {
  Start start(folder_);
  start.SignInForTheFirstTime();
  const LoginUser playing = LoginHelper::GetLoginUserInfo();
  // Both records have to go, or LaunchLogin() would find somebody to sign in and wouldn't ask for
  // a new guest.
  LoginHelper::DeleteUserInfo();
  LoginHelper::DeleteGuestUserInfo();
  AccountFlow::LaunchLogin();  // asks for a new guest
  // No frame runs between the request and this line, so the answer finds somebody signed in
  // already and mustn't replace them.
  LoginHelper::SaveUserInfo(playing);
  start.Play(2);
  EXPECT_EQ(Start::UserId(), playing->userId);
}

}  // namespace
}  // namespace game
