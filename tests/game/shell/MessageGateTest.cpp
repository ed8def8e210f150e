/*
 * Checks when the gate lets a server message through to its handler. Messages are received into
 * the gate and handed out once a frame, each held until the flags in Situation allow its kind. A
 * refused action clears the flag for the player's assets, which holds ordinary messages back until
 * the new state has come. Handlers write to a shared Heard, so its text shows both which messages
 * passed and in what order.
 */
#include "game/shell/MessageGate.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/net/Underway.h"
#include "game/shell/GameManager.h"
#include "game/shell/ServerEventManager.h"

namespace game {
namespace {

// Handlers are registered as member pointers and run on the run's own Heard, the same object that
// AfterAFrame reads and empties.
struct Heard {
  std::string events;
  void Take(const ws::Resp& resp) { events += resp.pushdata().event() + " "; }
  void TakeCode(const ws::CommonResp&, int errCode) { events += std::to_string(errCode) + " "; }
};

class MessageGateTest : public testing::Test {
 protected:
  MessageGateTest() {
    auto& events = engine::Run::Get<ServerEventManager>();
    // The marks decide what an event waits for and how an error in it is treated; the events in
    // the loop have none and show the ordinary case.
    events.Push("user.server.time", &Heard::Take).Urgent();
    events.Push("game.gift.info", &Heard::Take).AfterScene();
    events.Push("user.asset.get", &Heard::Take).Question().Needed().WholeState();
    for (const char* event : {"game.one", "game.two", "produce.multi.collect"})
      events.Push(event, &Heard::Take);
  }
  void Receive(std::string event, int error = 0, std::string operation = "op") {
    ws::Resp resp({.operation = std::move(operation)});
    resp.mutable_pushdata()->set_event(std::move(event));
    resp.mutable_pushdata()->set_errcode(error);
    if (error) resp.mutable_pushdata()->set_errmsg("no");
    gate_.HandleMsgIncr(std::move(resp));
  }
  std::string AfterAFrame() {
    engine::Run::Get<Clock>().Step(0.02);
    engine::Run::Get<Scheduler>().Step();
    gate_.DequeueMsg();
    return std::exchange(engine::Run::Get<Heard>().events, "");
  }

  // The run has to be declared first, because the reference to Situation below is taken from it.
  engine::Run run_;
  LogCapture log_;
  Situation& situation_ = engine::Run::Get<Situation>();
  MessageGate gate_;
};

TEST_F(MessageGateTest, EachMessageWaitsForWhatItNeeds) {
  // The order of arrival is mixed on purpose: urgent messages overtake the rest, while game.one
  // and game.two keep their order although the gift between them still waits. The message without
  // an event is dropped without a log line.
  for (const char* event :
       {"game.one", "game.gift.info", "user.asset.get", "game.two", "user.server.time", ""})
    Receive(event);
  EXPECT_EQ(AfterAFrame(), "user.server.time ");
  situation_.isInitModule = true;
  EXPECT_EQ(AfterAFrame(), "user.asset.get ");
  situation_.isOnGetUserAssets = true;
  EXPECT_EQ(AfterAFrame(), "game.one game.two ");
  situation_.isMainSceneLoaded = true;
  EXPECT_EQ(AfterAFrame(), "game.gift.info ");
  EXPECT_TRUE(log_.Lines().empty());
}

TEST_F(MessageGateTest, ARefusedActionFetchesThePlayersStateAndHoldsTheRest) {
  situation_.isInitModule = situation_.isOnGetUserAssets = true;
  Receive("produce.multi.collect", 317);
  Receive("game.one");
  // The refused message itself still reaches its handler. game.one is held within the same frame,
  // as the refusal has already cleared the assets flag.
  EXPECT_EQ(AfterAFrame(), "produce.multi.collect ");
  EXPECT_TRUE(log_.Has("Event:produce.multi.collect OperationID:op ErrorCode:317  ErrMsg:no"));
  EXPECT_EQ(engine::Run::Get<Situation>().reconnectType, ReconnectType::HeartBeat);
  situation_.isOnGetUserAssets = true;  // the new state is there
  EXPECT_EQ(AfterAFrame(), "game.one ");
  EXPECT_TRUE(situation_.isOnGetUserAssets);
}

TEST_F(MessageGateTest, AnyRefusalButThatOfAQuestionFetchesTheState) {
  situation_.isInitModule = situation_.isOnGetUserAssets = true;
  engine::Run::Get<ServerEventManager>().Push("user.info.get", &Heard::TakeCode).Question();
  engine::Run::Get<ServerEventManager>().Push("some.claim", &Heard::TakeCode);
  Receive("some.claim");
  // An error in the answer to a question changes nothing on the server that the player would have
  // to fetch, so the flag stays set. The handler gets the code either way, 0 for success.
  Receive("user.info.get", 209);
  EXPECT_EQ(AfterAFrame(), "0 209 ");
  EXPECT_TRUE(situation_.isOnGetUserAssets);
  Receive("some.claim", 312);
  EXPECT_EQ(AfterAFrame(), "312 ");
  EXPECT_FALSE(situation_.isOnGetUserAssets);
}

TEST_F(MessageGateTest, AnAnswerThatLacksWhatThePlayerHasDoneSinceIsNotHeard) {
  situation_.isInitModule = situation_.isOnGetUserAssets = true;
  engine::Run::Get<ServerEventManager>().Push("activity.get.info", &Heard::Take).Question().WholeState();
  // The order of these calls is the order of sending. Answer 1 was asked for before the reward and
  // may lack it, so it is dropped; question 3 came after it, so its answer is heard even though
  // the reward is still under way.
  engine::Run::Get<Underway>().Add({.event = "activity.get.info", .operation = "1"});
  engine::Run::Get<Underway>().Add({.event = "activity.get.reward", .operation = "2"});
  engine::Run::Get<Underway>().Add({.event = "activity.get.info", .operation = "3"});
  Receive("activity.get.info", 0, "1");
  EXPECT_EQ(AfterAFrame(), "");
  Receive("activity.get.info", 0, "3");
  EXPECT_EQ(AfterAFrame(), "activity.get.info ");
}

}  // namespace
}  // namespace game
