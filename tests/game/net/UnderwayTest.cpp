// What happens between a tap and its answer: on a line that is slow, deaf, cut, or gone for good.
#include "game/net/Underway.h"

#include "engine/core/Files.h"
#include "engine/scene/World.h"
#include "game/map/BuildDataManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/warehouse/StashModule.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/features/waiting.pb.h"
#include "game/protocol/game/production.pb.h"
#include "game/shell/Reconnection.h"
#include "game/shell/ServerEventManager.h"
#include "game/social/SendGiftModule.h"
#include "game/socialsdk/friends/Friend.h"
#include "server/features/Items.h"
#include "tests/SecondPlayer.h"
#include "tests/game/scene/Evening.h"

namespace game {
namespace {

constexpr const char* kSell = "building.store.sell";

// Hears the answers as their feature would.
struct Sales {
  // Counts how often an answer gets through to whoever asked, which is not the same as how often
  // the server has done something.
  int answers = 0;
  void Take() { ++answers; }
};

// Each test sells wheat over a line with some fault and then compares three things: what the game
// shows, how often the server answered a sale, and how many answers the feature heard. The faults
// are those of evening.test.web; Reconnect ends them.
class UnderwayTest : public EveningTest {
 protected:
  UnderwayTest() {
    engine::Run::Get<ServerEventManager>().Push(kSell, &Sales::Take);
    evening.test.server.realm.Do([&] { server::GiveItems(evening.ServerPlayer(), {{kWheat, 20}}); });
    evening.test.Play(1);
    wheat_ = Wheat();
    // No test sells more than ten, so a sale isn't refused for want of wheat.
    EXPECT_GT(wheat_, 10);
  }

  int Wheat() { return Evening::Count(kWheat); }
  void Sell(int number) { EXPECT_TRUE(GameManager::StashModule().SellStoreItems(kWheat, number)); }
  int Answers() { return engine::Run::Get<Sales>().answers; }
  int Done() { return evening.test.server.game.answered[kSell]; }
  // The faults are cleared only after the cut, so the line that comes next is the first good one.
  // Confirming the dialog is what asks for it.
  void Reconnect() {
    evening.test.web.Cut();
    evening.test.web.faults = {};
    evening.Tap("ReConnectDialog/confirmButton", 3);
  }
  // Checks that the wheat was sold once for each sale, and that both sides know it.
  void ExpectSold(int number, int requests) {
    // The number is the wheat sold in all and the requests are the sales: Sell(1) and Sell(2) make
    // 3 and 2. Asking again must not raise the second.
    EXPECT_EQ(Wheat(), wheat_ - number);
    EXPECT_EQ(Done(), requests);
    EXPECT_FALSE(Underway::Has(kSell));
    EXPECT_EQ(evening.Differences(), "");
  }

  Evening evening{folder, 1'700'000'000};
  int wheat_ = 0;
};

TEST_F(UnderwayTest, WhatADeadLineHasSwallowedIsAskedAgain) {
  // A deaf line takes what is sent but the server hears nothing, so the requests stay underway.
  evening.test.web.faults.deaf = true;
  Sell(1), Sell(2);
  evening.test.Play(3);
  EXPECT_TRUE(Underway::Has(kSell));
  const auto asked = Underway::All<ws::SellStoreItemsReq>(kSell);
  ASSERT_EQ(asked.size(), 2u);
  // The requests are listed in the order in which they were made.
  EXPECT_EQ(asked[1].number(), 2);
  Reconnect();
  ExpectSold(3, 2);
  EXPECT_EQ(Answers(), 2);
}

TEST_F(UnderwayTest, WhatWasDoneIsNotDoneAgainWhenOnlyItsAnswerIsLost) {
  evening.test.web.faults.lose = 1000;
  Sell(1), Sell(2);
  evening.test.Play(3);
  // The server has done both sales although the game doesn't know it. Asking again after the new
  // line may bring only the answers, so the count has to stay at two.
  EXPECT_EQ(Done(), 2);
  Reconnect();
  ExpectSold(3, 2);
  EXPECT_EQ(Answers(), 2) << "its feature hears all the same";
}

TEST_F(UnderwayTest, WhatIsAskedWithoutALineWaitsForTheNext) {
  evening.test.web.Cut();
  evening.Tap("ReConnectDialog/closeButton");
  Sell(4);
  // Here the game finds a new line by itself; nobody confirms a dialog.
  evening.test.Play(8);
  ExpectSold(4, 1);
}

TEST_F(UnderwayTest, TheSocialServerIsAskedAgainToo) {
  constexpr const char* kAdd = "friend.add";
  for (const bool isSent : {true, false}) {
    SCOPED_TRACE(isSent);
    // A reference, so that it follows the server's count while before keeps the old one.
    const int& done = evening.test.server.social.answered[kAdd];
    const int before = done;
    // The cast gives both branches the type void, which the conditional needs. The first way loses
    // a request that was sent, the second keeps it from being sent at all.
    isSent ? void(evening.test.web.faults.deaf = true) : evening.test.web.Cut();
    evening.test.Play(1);
    // Two different friends, so that the second round is not a repetition of the first.
    SocialSdk::FriendMod().AddFriend(isSent ? "90002" : "90006");
    evening.test.Play(1);
    EXPECT_TRUE(Underway::Has(kAdd));
    Reconnect();
    EXPECT_EQ(done, before + 1);
    EXPECT_FALSE(Underway::Has(kAdd));
  }
}

TEST_F(UnderwayTest, StartingOverLosesNothingEither) {
  evening.test.web.faults.deaf = true;
  Sell(5);
  evening.test.Play(1);
  evening.test.web.faults = {};
  // Starting over takes away the one who asked, but the sale itself still has to reach the server,
  // exactly once.
  Run::Get<GameManager>().ReShowSplash();
  evening.test.Play(1);
  ASSERT_TRUE(evening.test.PlayToHome());
  evening.test.Play(2);
  ExpectSold(5, 1);
  EXPECT_EQ(Answers(), 0) << "who asked is gone";
}

TEST_F(UnderwayTest, WhatWaitsIsDroppedWhenSomebodyHasPlayedElsewhere) {
  evening.test.critic.Tolerate("");
  evening.test.web.Stop();
  evening.test.Play(1);
  // This sale is made without a line and is the one to be dropped in the end.
  Sell(4);
  const int player = evening.ServerPlayer().id;
  {
    BareLine elsewhere(evening.test.server.game, player);
    // Nanoseconds of the test's clock give this request a number of its own, after the player's id
    // and a bar. At 1.7e18 they still fit into 64 bits.
    const int64_t now = std::llround(evening.test.clock.Utc() * 1e9);
    const ws::SellStoreItemsReq sale({.itemid = kWheat, .number = 1});
    EXPECT_EQ(elsewhere.Ask(kSell, sale.SerializeAsString(), fmt::format("{}|{}", player, now)).code, 0);
  }
  evening.test.web.Start();
  evening.Tap("TopMarkDialog/signInButton");
  ASSERT_TRUE(evening.test.PlayToHome());
  constexpr const char* kNotice = "TipManager/textDescrip";
  EXPECT_TRUE(evening.test.PlayUntil([&] {
    return evening.person.Sees(kNotice) &&
           evening.person.Read(kNotice).starts_with("Your island was played on another device");
  }));
  evening.test.Play(2);
  // Only the one wheat sold elsewhere is gone; the four that waited here are back and were not
  // asked for.
  ExpectSold(1, 1);
}

TEST_F(UnderwayTest, CountsDontJumpOnASlowLine) {
  evening.test.web.faults.delay = 1.5;
  int shown = Wheat();
  for (int frame = 0; frame < 100; ++frame) {
    // Frames 0, 10 and so on up to 50 make six sales, and the remaining frames give the answers
    // time to arrive in between.
    if (frame % 10 == 0 && frame < 60) Sell(1);
    evening.test.Frame();
    // An answer may carry a balance from before the later sales. The game has to take those off
    // again, or the count would rise for a moment.
    EXPECT_LE(Wheat(), shown) << "what is sold comes back for a moment";
    shown = Wheat();
  }
  ExpectSold(6, 6);
}

// Two deeds of one frame: the first answer says nothing about what the second has cost.
TEST_F(UnderwayTest, EachDeedOfAFrameHasItsOwnCosts) {
  Underway& underway = engine::Run::Get<Underway>();
  const auto ask = [&](const std::string& operation, int cost) {
    // Costs are counted before the request is added, and Add ties them to that operation. Adding
    // first would leave them to the next one.
    underway.Count(kWheat, -cost);
    underway.Add({.event = kSell, .operation = operation});
  };
  const std::string first = underway.NewOperation("1"), second = underway.NewOperation("1");
  ask(first, 1), ask(second, 2);
  ws::Resp balance;
  // The balance says up to which operation the server has reckoned. After the first, its cost of 1
  // is in the balance and only the 2 of the second are still ahead.
  balance.set_heard(NumberOf(first));
  underway.OnMessage(balance, Underway::Socket::Game);
  EXPECT_EQ(underway.Ahead(kWheat), -2);
  balance.set_heard(NumberOf(second));
  underway.OnMessage(balance, Underway::Socket::Game);
  EXPECT_EQ(underway.Ahead(kWheat), 0);
  // No answer will come for these made-up requests, so they are taken out by hand.
  for (const std::string& operation : {first, second}) underway.Take(kSell, operation);
}

TEST_F(UnderwayTest, WhoNeverStopsHearsAnswersAllTheSame) {
  evening.test.server.game.refused["resource.unlock.review"] = NetWorkErrorCode::StateError;
  evening.test.critic.Expect("resource.unlock.review");
  evening.test.web.faults.delay = 1;
  WebsocketClient::SendEvent("resource.unlock.review", ws::ReadNewUnlockUnitReq());
  // With a sale each second and a delay of one, there is mostly something on its way. The game
  // must not wait for a quiet moment before it passes answers on.
  for (int second = 0; second < 10; ++second) {
    Sell(1);
    evening.test.Play(1);
  }
  // Ten were sold, but the last ones may still be on the line, so only six are asked for here.
  EXPECT_GE(Answers(), 6);
  evening.test.web.faults = {};
  evening.test.Play(3);
  ExpectSold(10, 10);
}

TEST_F(UnderwayTest, WhatWasSaidBeforeALostLineIsOlderThanTheStateAfterIt) {
  const auto give = [&](int number) {
    evening.test.server.realm.Do([&] { server::GiveItems(evening.ServerPlayer(), {{kWheat, number}}); });
  };
  evening.test.server.game.refused[kSell] = NetWorkErrorCode::StateError;
  evening.test.web.faults.delay = 1;
  Sell(1);
  // Half of the delay, so the wheat is given while the sale is still on its way.
  evening.test.Play(0.5);
  give(1);
  // The refusal has arrived together with the old count, which the game holds back until the player's state
  // comes.
  evening.test.Play(1.2);
  evening.test.web.Cut();
  give(5);
  // From now on a sale would succeed. If the refused one were asked again, the count would end at
  // wheat_ + 5.
  evening.test.server.game.refused.clear();
  Reconnect();
  // 1 and 5 were given and nothing was sold. The old count held back from before the cut must not
  // win over the newer state.
  EXPECT_EQ(Wheat(), wheat_ + 6);
  EXPECT_EQ(evening.Differences(), "");
}

TEST_F(UnderwayTest, NobodyHearsWhatTheyHaveStoppedWaitingFor) {
  evening.test.web.faults.delay = 1;
  Sell(1);
  // Dropping ends only the waiting. The server still does the sale, as the count below shows, but
  // its answer goes to nobody.
  Underway::Drop(kSell);
  EXPECT_FALSE(Underway::Has(kSell));
  evening.test.Play(3);
  EXPECT_EQ(Answers(), 0);
  ExpectSold(1, 1);
}

TEST_F(UnderwayTest, AStateThatIsOwedIsAskedForUntilItComes) {
  int& left = GameManager::SendGiftModule().FriendGiftCounts;
  // The known number is put aside and replaced by -1, which shows below whether the state has
  // come.
  const int known = std::exchange(left, -1);
  evening.test.server.game.refused[std::string(kTellAgain)] = NetWorkErrorCode::StateError;
  evening.test.critic.Expect(std::string(kTellAgain));
  ws::TellAgainReq again;
  again.add_events("game.friend.gift.count");
  WebsocketClient::SendEvent(kTellAgain, again);
  evening.test.Play(3);
  EXPECT_EQ(left, -1);
  evening.test.server.game.refused.clear();
  // The test sends nothing more: the game itself asks again once the refusals have ended.
  evening.test.Play(3);
  EXPECT_EQ(left, known);
}

TEST_F(UnderwayTest, ARefusalClosesNothingAndStartsNothingOver) {
  int restarts = 0;
  const auto subscription = Run::Get<GameManager>().onRestartModule.Subscribe([&] { ++restarts; });
  evening.test.server.game.refused[kSell] = NetWorkErrorCode::StateError;
  Sell(3);
  evening.test.Play(2);
  // The wheat that was taken off for the sale has come back with the refusal.
  EXPECT_EQ(Wheat(), wheat_);
  EXPECT_EQ(restarts, 0);
  EXPECT_EQ(evening.Differences(), "");

  evening.test.critic.Tolerate("");
  // A lost line, unlike a refusal, does start the game over, and just once.
  Reconnect();
  EXPECT_EQ(restarts, 1);
}

// The list that a game has left on the device.
TEST(WaitingListTest, GoesOnWithWhatIsSoundAndKeepsTheTimeBetween) {
  const engine::Run run;
  Run::Get<ServerEventManager>().Init();
  const std::string file = Files::DataFolder() + "/waiting-7";
  ws::WaitingRequests list;
  // Milliseconds: the list claims to be written 5000 seconds from now, so the time since then
  // would come out negative and must not count.
  list.set_written(std::llround(Run::Get<Clock>().Utc() * 1000) + 5'000'000);  // the clock was set back since
  const auto add = [&](const char* operation, const char* event, int64_t waited) {
    *list.add_game() = ws::Req({.operation = operation, .waited = waited});
    list.mutable_game()->rbegin()->mutable_sendmsgreq()->set_event(event);
  };
  // Of these four, the second belongs to player 8 and the third has no proper event, so two are
  // left for player 7.
  add("7|1", kSell, 90'000), add("8|2", kSell, 80'000), add("7|3", "\n", 70'000), add("7|4", kSell, 20'000);
  Files::Write(file, list.SerializeAsString());
  Underway underway;
  underway.Begin("7");
  ASSERT_EQ(underway.Requests().size(), 2u);
  // The 90,000 milliseconds already waited are carried over to the new run's clock, as if the
  // request had been sent 90 seconds ago.
  EXPECT_DOUBLE_EQ(underway.Requests()[0].sentAt, Run::Get<Clock>().RealTime() - 90);
  EXPECT_DOUBLE_EQ(underway.Requests()[1].sentAt, Run::Get<Clock>().RealTime() - 20);

  Files::Write(file, "no list");
  // A list that can't be read leaves nothing waiting, not even the two from before.
  underway.Begin("7");
  EXPECT_TRUE(underway.Requests().empty());
  // When nothing waits, the file is removed, so the next start finds no stale list.
  underway.Update();
  EXPECT_FALSE(Files::Exists(file));
}

// Nobody knows whether such a server has done what was on the line.
TEST(UnderwayElsewhereTest, AServerWithoutThePromiseGetsQuestionsAndWhatNeverLeft) {
  const engine::Run run;
  engine::Run::Get<ServerEventManager>().Init();
  Underway underway;
  // This one changes something and may have been done already, so it is not asked again.
  underway.Add({.event = "gameplay.start", .operation = "1"});
  // It has not left the device, so it can't have been done and may be sent.
  underway.Add({.event = "gameplay.event", .operation = "2", .hasLeft = false});
  underway.Add({.event = "gameplay.data.find", .operation = "3"});
  const auto askedAgain = [&] {
    std::string operations;
    for (const Underway::Request* request : underway.OnConnected(Underway::Socket::Game))
      operations += request->operation;
    return operations;
  };
  EXPECT_EQ(askedAgain(), "23");
  // Request 2 has left with the first connection, so from now on it is as uncertain as request 1
  // was.
  EXPECT_EQ(askedAgain(), "3") << "a question changes nothing, however often it is asked";
}

}  // namespace
}  // namespace game
