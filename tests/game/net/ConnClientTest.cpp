/*
 * Connects a ConnClient to a server in the same process and checks what it reports while it opens,
 * carries messages, breaks and comes back. The fixture's door keeps the last request and the
 * server's end of the line, so that a test can read the one and close the other, while the
 * client's callbacks write texts into one list. In the fixture, time passes only in Play, which
 * empties that list first: a test reads just what its latest frames have brought. Silence is tried
 * on a TestServer instead, and address parameters need no connection.
 */
#include "game/net/ConnClient.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "game/net/ReliableSender.h"
#include "server/DirectNetwork.h"
#include "tests/TestServer.h"

namespace game {
namespace {

using testing::ElementsAre;

class ConnClientTest : public testing::Test {
 public:
  struct Echo : server::Visit {
    std::shared_ptr<server::Peer> peer;
    void Received(std::string_view bytes) override { peer->Send("re " + std::string(bytes)); }
  };
  ConnClientTest() {
    // Counts before it looks at open_, so attempts that are turned away count too. Returning no
    // visit is what refuses them.
    routes_.doors["/chat"] = [this](const server::Request& request, std::shared_ptr<server::Peer> peer) {
      ++attempts_;
      request_ = request;
      peer_ = peer;
      auto visit = std::make_unique<Echo>();
      visit->peer = peer;
      return open_ ? std::move(visit) : nullptr;
    };
    Network::Use(std::make_unique<server::DirectNetwork>(routes_));
  }
  ConnConfig Config() {
    // The token stands both here and in param: the server has to see "x y", so the parameter
    // replaces the old value and its space survives the encoding.
    return {.url = "ws://host/chat?a=1&token=old",
            .appId = "7",
            .basicInfo = "info",
            .param = {{"token", "x y"}}};
  }
  std::unique_ptr<ConnClient> Connect() {
    return ConnClient::Conn(
        Config(), {.onMessage = [this](const std::string& bytes) { events_.push_back(bytes); },
                   .onConned = [this] { events_.emplace_back("conned"); },
                   .onClosed = [this](int code) { events_.push_back("closed " + std::to_string(code)); },
                   .onError = [this](const std::string& error) { events_.push_back("error " + error); }});
  }
  std::vector<std::string> Play(double seconds, ConnClient* client = nullptr) {
    events_.clear();
    // A frame is a tenth of a second, so 0.2 gives two frames.
    for (int frame = 0; frame < seconds * 10; ++frame) {
      engine::Run::Get<Clock>().Step(0.1);
      Network::Get().Poll();
      engine::Run::Get<Scheduler>().Step();
      // Without a client, received messages stay in its queue, while opening, closing and errors
      // are reported all the same.
      if (client) client->DispatchMessageQueue();
    }
    return events_;
  }

 protected:
  engine::Run run_;
  LogCapture log_;
  server::Routes routes_;
  server::Request request_;
  std::shared_ptr<server::Peer> peer_;
  bool open_ = true;
  int attempts_ = 0;
  std::vector<std::string> events_;
};

TEST_F(ConnClientTest, CarriesMessagesWhileItIsOpen) {
  auto client = Connect();
  // This one is dropped, not kept for later: once the line is open, "re hi" is the only answer
  // that comes.
  client->Send("early");
  EXPECT_TRUE(log_.Has("You are trying to send message when connection is not open, state: Connecting"));
  EXPECT_THAT(Play(0.2), ElementsAre("conned"));
  EXPECT_EQ(client->State(), ConnStates::Open);
  EXPECT_EQ(request_.Query("a"), "1");
  EXPECT_EQ(request_.Query("token"), "x y");
  EXPECT_EQ(request_.Header("cookie"), "Basic-Info=info");
  EXPECT_EQ(request_.Header("appid"), "7");

  client->Send("hi");
  EXPECT_THAT(Play(0.2), ElementsAre());  // held until they are asked for
  EXPECT_THAT(Play(0.1, client.get()), ElementsAre("re hi"));

  client->Close();
  // Closing from this side calls no onClosed, and the state is still Closing a second later.
  EXPECT_THAT(Play(1), ElementsAre());
  EXPECT_EQ(client->State(), ConnStates::Closing);
}

TEST_F(ConnClientTest, TellsOfEveryEndThatIsNotNormal) {
  const auto end = [&](int code) {
    auto client = Connect();
    Play(0.2);
    peer_->Close(code);
    return Play(0.2);
  };
  EXPECT_THAT(end(1000), ElementsAre("closed 1000"));
  EXPECT_THAT(end(1011), ElementsAre("error ServerError", "closed 1011"));
  // A close with 0 carries no status, which the client reports as 1005.
  EXPECT_THAT(end(0), ElementsAre("error NoStatus", "closed 1005"));
  Network::Get().isOnline = false;
  // Offline, the callbacks run within Conn itself. Play would throw their events away, so the list
  // is emptied by hand and read without a frame.
  events_.clear();
  auto client = Connect();
  EXPECT_THAT(events_, ElementsAre("error Abnormal", "closed 1006"));
  EXPECT_EQ(client->State(), ConnStates::Closed);
}

TEST_F(ConnClientTest, AwaitedAnswerGoesToTheLastWhoAsked) {
  auto client = Connect();
  Play(0.2);
  // Has its full size from the start, because the running tasks hold references to its elements.
  std::vector<std::string> answers(2, "waiting");
  auto ask = [](ConnClient& client, std::string& answer) -> Task<> {
    answer = (co_await client.AwaitSend("event", "x", 1)).value_or("none");
  };
  Task<> first = ask(*client, answers[0]);
  Play(0.5);
  Task<> second = ask(*client, answers[1]);
  // Now 1.2 seconds have passed since the first question and 0.7 since the second: with a limit of
  // 1, only the first has given up.
  Play(0.7);
  EXPECT_THAT(answers, ElementsAre("none", "waiting"));
  // An answer to another event leaves the waiting one alone.
  client->PushAwait("other", "?");
  client->PushAwait("event", "answer");
  EXPECT_THAT(answers, ElementsAre("none", "answer"));
}

TEST_F(ConnClientTest, ReconnectsWithGrowingWaits) {
  auto client = Connect();
  Play(0.2);
  peer_->Close(1001);
  Play(0.2);
  open_ = false;
  attempts_ = 0;

  std::optional<bool> result;
  auto reconnect = [](ConnClient& client, int times, bool mute, std::optional<bool>& result) -> Task<> {
    result = co_await client.Reconnect(times, mute);
  };
  Task<> task = reconnect(*client, 5, true, result);
  // Attempts after 0, 3, 6, 14 and 32 seconds.
  for (auto [seconds, attempts] : {std::pair{2.5, 1}, {3, 2}, {3, 3}, {8, 4}, {10, 4}, {9, 5}}) {
    for (const std::string& event : Play(seconds)) EXPECT_TRUE(event.starts_with("error refused")) << event;
    EXPECT_EQ(attempts_, attempts);
  }
  EXPECT_EQ(result, false);
  EXPECT_EQ(request_.Query("reconnect"), "1");

  open_ = true;
  // Even with 0 times it tries and gets through. The result was false until here, so true comes
  // from this run.
  Task<> again = reconnect(*client, 0, false, result);
  Play(0.2);
  EXPECT_EQ(result, true);
  EXPECT_EQ(client->State(), ConnStates::Open);

  peer_->Close(1001);
  open_ = false;
  Play(0.2);
  Task<> stopped = reconnect(*client, 5, false, result);
  // Long enough for the first attempt to fail, and too short for the second: Close meets the task
  // while it waits, and ends it without another frame.
  Play(1);
  client->Close();
  EXPECT_EQ(result, false);
}

TEST(ConnSilenceTest, ALineThatHasDiedWithoutAWordCountsAsClosed) {
  struct Listener : server::Visit {
    // Answers nothing, so the line's staying open at first doesn't hang on replies to messages.
    void Received(std::string_view) override {}
  };
  TestServer test;
  LogCapture log;
  test.server.routes.doors["/talk"] = [](const auto&, const auto&) { return std::make_unique<Listener>(); };
  int closed = 0;
  const auto client = ConnClient::Conn({.url = test.web.Url("/talk", "ws"), .pingInterval = 1000},
                                       {.onClosed = [&](int) { ++closed; }});
  test.Play(10);
  EXPECT_EQ(client->State(), ConnStates::Open);
  test.web.faults.budget = 0;
  test.Play(10);
  EXPECT_EQ(client->State(), ConnStates::Closed);
  EXPECT_EQ(closed, 1);
}

TEST(ConnExtensionTest, AddsParametersToAnAddress) {
  EXPECT_EQ(ConnExtension::AddParams("ws://h/?b=%41&x=1=2=3&flag&c=", {}), "ws://h/?b=%41&x=1=2=3&flag&c=");
  // With something to add, the whole query is written anew: b keeps its place with the new value,
  // x ends at its second equals sign, flag goes for want of one, and d comes last. With nothing to
  // add, the address above stays as it was.
  EXPECT_EQ(ConnExtension::AddParams("ws://h/?b=%41&x=1=2=3&flag&c=", {{"b", "ä&"}, {"d", "1 2"}}),
            "ws://h/?b=%c3%a4%26&x=1&c=&d=1+2");
  EXPECT_EQ(ConnExtension::AddParams("ws://h/", {{"d", "1"}}), "ws://h/?d=1");
  // A name that occurs twice in the address is refused.
  EXPECT_THROW(ConnExtension::AddParams("ws://h/?a=1&a=2", {{"d", "1"}}), std::invalid_argument);
}

TEST_F(ConnClientTest, ReliableSenderRepeatsWhatNobodyHasConfirmed) {
  auto client = Connect();
  Play(0.2);
  ReliableSender sender(*client);
  sender.Send(0, "0");
  for (const char* text : {"1", "2", "3"}) sender.Send(sender.IncrId(), text);
  sender.OnAck(2);  // comes too early: 1 hasn't been confirmed yet
  sender.OnAck(1);
  // Takes the echoes of the first sending out of the way, so that the list below holds only
  // repeats. The message with id 0 isn't among them.
  Play(0.2, client.get());
  sender.Resend();
  EXPECT_THAT(Play(0.2, client.get()), ElementsAre("re 2", "re 3"));
}

}  // namespace
}  // namespace game
