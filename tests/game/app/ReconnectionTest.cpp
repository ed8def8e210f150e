// What breaks in life, and what the player sees of it.
#include "game/shell/Reconnection.h"

#include <numeric>

#include "engine/core/Hash.h"
#include "engine/core/Log.h"
#include "engine/net/Network.h"
#include "engine/scene/World.h"
#include "game/account/login/SplashPanel.h"
#include "game/config/ConfigManager.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/common.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/shell/AssetBundleManager.h"
#include "game/shell/GameManager.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/MailModule.h"
#include "server/ConfigFiles.h"
#include "tests/Person.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// Messages of the test, in the order in which the game handled them.
struct Heard {
  std::vector<int> items;
  void Take(const ws::CommonItem& item) { items.push_back(item.itemid()); }
};

class ReconnectionTest : public testing::Test {
 protected:
  // The account exists before a test calls Start(), so the tests begin with a player who is known.
  // Items pushed as "test.item" land in Heard.
  ReconnectionTest() {
    test_.SignUp();
    engine::Run::Get<ServerEventManager>().Push("test.item", &Heard::Take);
  }

  void StartAndPlayToHome() {
    test_.game.Start();
    ASSERT_TRUE(test_.PlayToHome());
    test_.Play(0.5);
    CountStates();
  }
  // Counts the player's states that arrive for the current sign-in.
  void CountStates() {
    // StartAndPlayToHome() calls this when home is reached, so the state of the sign-in itself
    // isn't counted. A test in which a new sign-in begins has to call it again.
    states_ = 0;
    engine::Run::Get<BuildDataManager>().onGetUserAssetsAction.Add([this](const auto&) { ++states_; });
  }
  bool Asks() { return player_.Sees("ReConnectDialog"); }
  // Whether the running game goes on: it got the player's state, and was not built anew.
  bool GoesOn() { return states_ > 0 && test_.game.IsInGameScene() && !Asks(); }
  // Whether messages that the server sends now reach the game.
  bool Hears() {
    // The list must be exactly {1}. An older message that is delivered late would make it {5, 1},
    // say, and the answer false.
    auto& heard = engine::Run::Get<Heard>().items;
    heard.clear();
    Send(1, 2);
    return test_.PlayUntil([&] { return heard == std::vector{1}; }, 1);
  }
  // Pushes the ids from `from` up to but not including `end`, all in one turn of the realm, to
  // whoever is signed in at the moment. The user id must be a number.
  void Send(int from, int end) {
    test_.server.realm.Do([&] {
      ws::CommonItem item;
      for (int i = from; i < end; ++i) {
        item.set_itemid(i);
        test_.server.realm.GetPlayer(std::stoi(LoginHelper::GetUserId())).Push("test.item", item);
      }
    });
  }

  TestGame test_;
  LogCapture log_;
  Person player_{[this](double) { test_.Frame(); }};
  int states_ = 0;
};

TEST_F(ReconnectionTest, TheServerIsGoneAtTheStart) {
  test_.web.Stop();
  test_.game.Start();
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));
  EXPECT_FALSE(player_.Sees("ReConnectDialog/closeButton")) << "nothing would follow";
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  // The server is still stopped, so the tap must lead back to the same question rather than to an
  // endless wait.
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));

  test_.web.Start();
  player_.Wait(0.5);  // a quicker tap would count as the second of two
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(test_.PlayToHome());
  EXPECT_FALSE(player_.Sees("ReLoadingDialog"));
}

TEST_F(ReconnectionTest, TheGameIsTooOldForTheServer) {
  auto& door = test_.server.routes.doors[server::Server::kGamePath];
  // The old handler is copied into the capture before the new one takes its place. A reference to
  // `door` would make the new handler call itself without end.
  door = [open = door](server::Request request, std::shared_ptr<server::Peer> peer) {
    request.query["cvc"] = "99";
    return open(request, std::move(peer));
  };
  test_.game.Start();
  ASSERT_TRUE(player_.WaitFor("UpdateVersionDialog"));
  // A minute and a half without an answer must neither start the game nor put another window in
  // place of this one.
  test_.Play(90);
  EXPECT_TRUE(player_.Sees("UpdateVersionDialog/confirm"));
  EXPECT_FALSE(test_.game.IsInGameScene());
}

TEST_F(ReconnectionTest, TheServerIsSilentAtTheStart) {
  // With a budget of 0 nothing gets through although the server is still there, and -1 lifts the
  // limit. Silence, unlike a refused connection, shows only when patience runs out, hence the
  // longer waits of 60.
  test_.web.faults.budget = 0;
  test_.game.Start();
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog", 60));
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog", 60));
  test_.web.faults.budget = -1;
  player_.Wait(0.5);
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(test_.PlayToHome());
}

TEST_F(ReconnectionTest, TheServerFallsSilentAtTheSplash) {
  test_.web.faults.budget = 300;  // as long as it takes to shake hands
  test_.game.Start();
  test_.Play(5);
  // Shows that the connection did come about, so the silence began after it. Otherwise this would
  // be the test above once more.
  EXPECT_TRUE(log_.Has("GameManager ConnSuccessHandler"));
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog", 60));
  test_.web.faults.budget = -1;
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(test_.PlayToHome());
}

TEST_F(ReconnectionTest, ASlowStartThatGoesOnTakesItsQuestionBack) {
  // The start is so slow that the question may come up on the way. Once the scene is reached, it
  // must have gone without a tap.
  test_.web.faults.delay = 12;
  test_.game.Start();
  EXPECT_TRUE(test_.PlayUntil([this] { return test_.game.IsInGameScene(); }, 180));
  EXPECT_FALSE(Asks());
}

TEST_F(ReconnectionTest, ASecondTapOnOkDoesNotLeaveTheGame) {
  StartAndPlayToHome();
  test_.web.Stop();
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));
  test_.web.Start();
  // The delay keeps the return under way long enough to look at the waiting window. Its button is
  // missing after one second, so a second tap has nothing to hit, and comes later.
  test_.web.faults.delay = 8;
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  player_.Wait(1);
  EXPECT_TRUE(player_.Sees("ReLoadingDialog"));
  EXPECT_FALSE(player_.Sees("ReLoadingDialog/confirmButton"));
  EXPECT_TRUE(player_.WaitFor("ReLoadingDialog/confirmButton")) << "who has waited long enough may leave";
}

TEST_F(ReconnectionTest, TheServerIsGoneInMidGame) {
  StartAndPlayToHome();
  test_.web.Stop();
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));
  ASSERT_TRUE(player_.Tap("ReConnectDialog/closeButton"));
  EXPECT_TRUE(test_.game.IsInGameScene());
  player_.Wait(30);
  EXPECT_FALSE(Asks()) << "whoever plays on is left alone";
  // The clock moves on by 300 seconds without the frames between, and then the game wants
  // something of the server. Together they bring the closed question back.
  test_.clock.Step(300);
  WebsocketClient::SendEvent("user.server.time", "");
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog")) << "but not for ever";
  player_.Wait(0.5);
  test_.web.Start();
  Send(5, 6);  // nobody is there to hear it
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(test_.PlayUntil([this] { return GoesOn(); }, 3));
  EXPECT_TRUE(Hears());
}

TEST_F(ReconnectionTest, TheGameReturnsByItselfWhateverBecomesOfTheQuestion) {
  StartAndPlayToHome();
  // Both rounds use the same game. In the first the player closes the question, in the second it
  // stays open, and as GoesOn() demands that nothing is asked, the return itself must take it
  // away.
  for (const bool isClosed : {true, false}) {
    SCOPED_TRACE(isClosed);
    test_.web.Stop();
    ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));
    test_.Play(7);
    EXPECT_TRUE(Asks());
    if (isClosed) {
      ASSERT_TRUE(player_.Tap("ReConnectDialog/closeButton"));
    }
    bool& isLoaded = Run::Get<Situation>().isMainSceneLoaded;
    isLoaded = false;  // the player goes elsewhere meanwhile
    test_.Play(5);
    isLoaded = true;
    // Set back to zero before the server returns, or a state from the round before would already
    // satisfy GoesOn().
    states_ = 0;
    test_.web.Start();
    EXPECT_TRUE(test_.PlayUntil([this] { return GoesOn(); }, 10));
    EXPECT_TRUE(Hears());
  }
}

TEST_F(ReconnectionTest, WhatThePlayerDoesRightAfterTheReturnIsNotUndone) {
  StartAndPlayToHome();
  MailModule& mails = GameManager::MailModule();
  ASSERT_GT(mails.GetUnreadMailCount(), 0);
  // Cut() breaks the line but leaves the server running, so unlike after Stop() no Start() is
  // needed before the tap.
  test_.web.Cut();
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  // Stops as soon as the state is in. The mails are read at this point, and the second played
  // afterwards leaves time for a list that still shows them as unread to arrive.
  ASSERT_TRUE(test_.PlayUntil([this] { return states_ > 0; }, 3));
  mails.SetMailAllRead();
  test_.Play(1);
  EXPECT_EQ(mails.GetUnreadMailCount(), 0) << "the server's list of mails was made before";
}

TEST_F(ReconnectionTest, TheServerFallsSilent) {
  StartAndPlayToHome();
  test_.web.faults.budget = 0;
  // Fifteen seconds of silence are borne without a word. The question has to come after that,
  // within the usual wait.
  test_.Play(3 * 5);
  EXPECT_FALSE(Asks());
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));
  test_.web.faults.budget = -1;
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(test_.PlayUntil([this] { return GoesOn(); }, 3));
  EXPECT_TRUE(Hears());
}

TEST_F(ReconnectionTest, TheConnectionIsCutDuringADownload) {
  const std::string rows(200'000, 'r');
  engine::Run::Get<server::ConfigFiles>().Add("items", rows);
  // No more than a quarter of the 200,000 bytes can pass, so the line is certain to break in the
  // middle of the file. The two checks of the log make sure that the download had begun and not
  // ended.
  test_.web.faults.budget = 50'000;
  test_.critic.Expect("a configuration wasn't downloaded");
  test_.game.Start();
  test_.Play(1);
  EXPECT_TRUE(log_.Has("downloadLeft"));
  EXPECT_FALSE(log_.Has("resources get success"));
  // Lifted before the cut, so that the next connection isn't held up by the old limit.
  test_.web.faults.budget = -1;
  test_.web.Cut();

  ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(test_.PlayToHome());
  EXPECT_TRUE(Hears());
  // The file must be whole and hold nothing twice, whatever part of it had come before the cut.
  EXPECT_EQ(Files::Read(AssetBundleManager::DownloadDataPath() + "/items"), rows);
}

TEST_F(ReconnectionTest, TheConnectionIsCutWhileTheSceneLoads) {
  test_.game.Start();
  // The data is in but the scene isn't built. The loading must reach home without a connection,
  // and the question follows within a second of that.
  ASSERT_TRUE(test_.PlayUntil([] { return engine::Run::Get<Situation>().dataProcessed; }));
  test_.web.Cut();
  CountStates();
  ASSERT_TRUE(test_.PlayToHome());
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog", 1));
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(test_.PlayUntil([this] { return GoesOn(); }, 3));
  EXPECT_TRUE(Hears());
}

TEST_F(ReconnectionTest, AFileCannotBeHad) {
  engine::Run::Get<server::ConfigFiles>().Add("items", "rows");
  auto& files = test_.server.routes.pages["/files/"];
  int asked = 0;
  // A copy of the real page, which goes on answering for the other files and is put back before
  // the second try. That also removes the handler that holds references to locals of this test.
  const auto page = files;
  files = [&](const server::Request& request) {
    return request.path.ends_with(Md5("rows")) ? (++asked, server::Reply{500}) : page(request);
  };
  test_.game.Start();
  ASSERT_TRUE(player_.WaitFor("ReConnectDialog"));
  // The file is asked for once and then three more times before the player is troubled with it.
  EXPECT_EQ(asked, 4);
  EXPECT_TRUE(player_.Read("ReConnectDialog/content").starts_with("Some files of the game"));

  files = page;
  ASSERT_TRUE(player_.Tap("ReConnectDialog/confirmButton"));
  EXPECT_TRUE(test_.PlayToHome());
}

TEST_F(ReconnectionTest, AShortStayInTheBackgroundIsNotNoticed) {
  StartAndPlayToHome();
  World& world = engine::Run::Get<World>();
  world.Pause(true);
  test_.clock.Step(2);
  // The line breaks while the game is paused, and two seconds are a short stay. The game has to
  // fetch a new state by itself, without the question that a cut in the foreground brings.
  test_.web.Cut();
  world.Pause(false);
  test_.Play(1);
  EXPECT_TRUE(GoesOn());
  EXPECT_TRUE(Hears());

  // A line that breaks later has nothing to do with the background any more, so the game asks the player.
  test_.web.Cut();
  EXPECT_TRUE(player_.WaitFor("ReConnectDialog"));
}

TEST_F(ReconnectionTest, ALongStayInTheBackgroundStartsOver) {
  StartAndPlayToHome();
  World& world = engine::Run::Get<World>();
  world.Pause(true);
  test_.clock.Step(301);
  world.Pause(false);
  CountStates();
  // Looked at before a single frame is played: the end of the pause itself must bring the splash,
  // with the old scene gone.
  EXPECT_TRUE(engine::Run::Get<SplashPanel>().IsShow());
  EXPECT_FALSE(test_.game.IsInGameScene());
  ASSERT_TRUE(test_.PlayUntil([&] { return test_.game.IsInGameScene(); }));
  // Exactly one state belongs to a new sign-in. Two would mean that the return also fetched one as
  // if the old game went on.
  EXPECT_EQ(states_, 1);
  EXPECT_FALSE(Asks());
  EXPECT_TRUE(Hears());
}

TEST_F(ReconnectionTest, ASleepOfTheComputerIsAStayInTheBackground) {
  double asleep = 5000;  // before the game was started
  // The function gives the total time asleep so far, so what counts is how much it grows. The 5000
  // seconds that it starts with must not be taken for a sleep during the game.
  engine::Run::Get<Engine>().WatchForSleep([&] { return asleep; });
  StartAndPlayToHome();
  const int before = DateUtil::NewDate();
  asleep += 120;
  test_.web.Cut();
  test_.Play(1);
  // The game's date must include the sleep: 120 seconds asleep and one second played make 121,
  // give or take one.
  EXPECT_NEAR(DateUtil::NewDate() - before, 121, 1);
  EXPECT_TRUE(GoesOn());

  // An hour is beyond a short stay, so one frame is enough to bring back the splash, while the two
  // minutes above let the game go on.
  asleep += 3600;
  test_.Frame();
  EXPECT_TRUE(engine::Run::Get<SplashPanel>().IsShow());
  EXPECT_TRUE(test_.PlayToHome());
}

TEST_F(ReconnectionTest, ThePlayerSignsInOnAnotherDevice) {
  StartAndPlayToHome();
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  // A bare socket with the same user and token plays the other device. It must stay open while the
  // game shows its notice, and lose its place only when the player signs in again.
  const auto other = Network::Get().Connect(
      {.url = fmt::format("{}?sendID={}&token={}", ConfigManager::CurrentConfig().ipWsUrl, user->userId,
                          user->token)});
  ASSERT_TRUE(player_.WaitFor("TopMarkDialog"));
  test_.Play(30);
  EXPECT_FALSE(Asks()) << "two devices would take the island from each other for ever";
  EXPECT_EQ(other->GetState(), WebSocket::State::Open);

  ASSERT_TRUE(player_.Tap("TopMarkDialog/signInButton"));
  ASSERT_TRUE(test_.PlayUntil([&] { return test_.game.IsInGameScene(); }));
  EXPECT_NE(other->GetState(), WebSocket::State::Open);
  EXPECT_TRUE(Hears());
}

TEST_F(ReconnectionTest, ARefusedRequestFetchesTheStateAndLosesNothing) {
  StartAndPlayToHome();
  test_.server.game.refused["produce.multi.make"] = NetWorkErrorCode::StateError;
  WebsocketClient::SendEvent("produce.multi.make", ws::MultiMakeProductReq());
  // Half of the messages are sent right behind the refused request and half after bytes that are
  // no message, so they arrive around the fetching of the state.
  Send(0, 10'000);
  test_.web.SendAll("\x0a");
  test_.critic.Expect("are no message");
  Send(10'000, 20'000);
  test_.Play(1);
  EXPECT_TRUE(log_.Has("Event:produce.multi.make"));
  EXPECT_TRUE(log_.Has("no message"));
  EXPECT_EQ(player_.Read("TipManager/textDescrip"), LanguageHelper::Text("frequent_operation"));
  EXPECT_TRUE(GoesOn());
  std::vector<int> all(20'000);
  std::iota(all.begin(), all.end(), 0);
  // Compares the whole list, so a message that is lost, doubled or out of order while the state is
  // renewed makes the test fail.
  EXPECT_EQ(engine::Run::Get<Heard>().items, all);
}

TEST_F(ReconnectionTest, OneStateMakesUpForAHundredRefusals) {
  StartAndPlayToHome();
  test_.server.game.refused["resource.unlock.review"] = NetWorkErrorCode::StateError;
  test_.critic.Expect("resource.unlock.review");
  // A reference, so it follows the server's count: `before` keeps the old number, and the hundred
  // refusals together may add just one to it.
  const int& sent = test_.server.game.answered["user.asset.get"];
  const int before = sent;
  for (int i = 0; i < 100; ++i)
    WebsocketClient::SendEvent("resource.unlock.review", ws::ReadNewUnlockUnitReq());
  test_.Play(1);
  EXPECT_EQ(sent, before + 1);
  EXPECT_EQ(states_, 1);
  EXPECT_TRUE(GoesOn());
  EXPECT_TRUE(Hears());
}

TEST_F(ReconnectionTest, ARefusedStateIsAskedForAgain) {
  StartAndPlayToHome();
  const size_t buildings = engine::Run::Get<BuildDataManager>().builtConstructions.size();
  test_.server.game.refused["user.asset.get"] = NetWorkErrorCode::StateError;
  engine::Run::Get<Reconnection>().ReloadData();
  test_.Play(3);
  // While the state is refused, the old island must stay. Clearing it before a new state has
  // arrived would leave the player with nothing.
  EXPECT_EQ(engine::Run::Get<BuildDataManager>().builtConstructions.size(), buildings);
  // Nothing here calls ReloadData() a second time, so the state that arrives now comes from the
  // game's own repeated asking.
  test_.server.game.refused.clear();
  test_.Play(3);
  EXPECT_TRUE(GoesOn());
  EXPECT_TRUE(Hears());
}

}  // namespace
}  // namespace game
