/*
 * Runs the game's websocket client against a server inside the test and checks what reaches the
 * game through callbacks, bound events and the log. The fixture binds its handlers, wraps the
 * server's door to keep the request and the peer, makes a guest and sets the client up. A test
 * then calls Connect and moves time on with Play, which returns what was heard in that span alone.
 * From the server's side a test can starve, cut, close or stop the connection.
 */
#include "game/net/WebsocketClient.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/shell/MessageGate.h"
#include "game/shell/Reconnection.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/Situation.h"
#include "tests/Certificate.h"
#include "tests/TestServer.h"

namespace game {
namespace {

using testing::ElementsAre;

// What the bound events brought.
struct Heard {
  std::vector<std::string> events;
  void State(const ws::GetUserAssetResp& state) {
    events.push_back(fmt::format("state of level {}", state.levelinfo().userlevel()));
  }
  void Enter() { events.emplace_back("enter"); }
};

class WebsocketClientTest : public testing::Test {
 public:
  WebsocketClientTest() {
    onReload_ = Subscribe<ReconnectReload>([this](const auto&) { heard_.events.emplace_back("reload"); });
    auto& on = engine::Run::Get<ServerEventManager>();
    on.Push("user.asset.get", &Heard::State);
    engine::Run::Get<Situation>().isInitModule = true;
    on.Push("game.enter.v2", &Heard::Enter).Urgent();
    // The capture copies the old door before the assignment replaces it, so the wrapper can pass
    // the call on without calling itself.
    server_.server.routes.doors["/game"] = [this, door = server_.server.routes.doors["/game"]](
                                               const server::Request& request,
                                               std::shared_ptr<server::Peer> peer) {
      request_ = request;
      peer_ = peer;
      return door(request, peer);
    };
    // Must be done before Setup, which reads the guest's token and number.
    server_.server.realm.Do([this] { guest_ = server_.server.accounts.MakeGuest(); });
    client_.Setup({.wsUrl = server_.web.Url("/game", "ws"),
                   .userToken = guest_.token,
                   .userId = std::to_string(guest_.player),
                   .appId = "250",
                   .platformID = "1",
                   .basicHeader = "a b/c",
                   .version = "100",
                   .lg = "en"});
  }
  void Connect(bool reconnect = false) {
    client_.ConnectServer(
        reconnect, [this] { heard_.events.emplace_back("opened"); },
        [this](int code) { heard_.events.push_back(fmt::format("closed {}", code)); });
  }
  // Clears first, so anything heard before this call is dropped. DequeueMsg comes after the
  // server's play, so that messages waiting at the gate still count in this result.
  std::vector<std::string> Play(double seconds) {
    heard_.events.clear();
    server_.Play(seconds);
    engine::Run::Get<MessageGate>().DequeueMsg();
    return heard_.events;
  }

 protected:
  TestServer server_;
  LogCapture log_;
  server::Accounts::Guest guest_;
  server::Request request_;
  std::shared_ptr<server::Peer> peer_;
  WebsocketClient& client_ = engine::Run::Get<WebsocketClient>();
  Heard& heard_ = engine::Run::Get<Heard>();
  Subscription onReload_;
};

TEST_F(WebsocketClientTest, SignsInByTheAddressAndGetsTheState) {
  EXPECT_FALSE(client_.IfWebSocketConnected());
  Connect();
  // Already true before any time has passed, though "opened" is only heard in the Play below.
  EXPECT_TRUE(client_.IfWebSocketConnected());
  Connect();
  EXPECT_TRUE(log_.Has("已存在工作中的连接，不重复连接"));
  EXPECT_THAT(Play(0.2), ElementsAre("opened", "enter", "state of level 1"));
  // The server sees the decoded value, while the cookie and the logged address carry the escaped
  // one: the space becomes + and the slash %2f.
  EXPECT_EQ(request_.Query("basicHeader"), "a b/c");
  EXPECT_EQ(request_.Header("cookie"), "Basic-Info=a+b%2fc");
  EXPECT_TRUE(log_.Has(fmt::format(
      "?sendID={}&token=&platformID=1&appId=250&cvc=100&lg=en&ip=&basicHeader=a+b%2fc", guest_.player)));
  EXPECT_FALSE(log_.Has(guest_.token));

  WebsocketClient::SendEvent("user.asset.get", ws::GetUserAssetReq());
  EXPECT_THAT(Play(0.2), ElementsAre("state of level 1"));

  client_.Disconnect();
  EXPECT_THAT(Play(0.2), ElementsAre());
  // A reconnect brings the state again but no "enter", unlike the first connection.
  Connect(true);
  EXPECT_THAT(Play(0.2), ElementsAre("opened", "state of level 1"));
}

TEST_F(WebsocketClientTest, GivesUpAfterSixSilentPings) {
  Connect();
  Play(0.2);
  server_.web.faults.budget = 0;
  // With a ping every three seconds, 15.5 seconds hold five unanswered ones, one short of giving
  // up.
  Play(3 * 5 + 0.5);
  server_.web.faults.budget = -1;
  EXPECT_THAT(Play(10), ElementsAre());
  EXPECT_TRUE(log_.Has("retryCnt:5"));  // but no sixth in a row

  server_.web.faults.budget = 0;
  // 24 seconds leave room for six pings in a row (18 seconds) counted afresh after the answered
  // ones.
  EXPECT_THAT(Play(3 * 8), ElementsAre("closed 2001", "reload"));
  EXPECT_FALSE(client_.IfWebSocketConnected());
  EXPECT_THAT(Play(30), ElementsAre());
}

TEST_F(WebsocketClientTest, TellsWhyTheConnectionEnded) {
  Connect();
  Play(0.2);
  server_.web.Cut();
  // 1006 stands for a connection that ended without a close frame.
  EXPECT_THAT(Play(0.2), ElementsAre("closed 1006"));
  EXPECT_FALSE(client_.IfWebSocketConnected());

  client_.Disconnect();
  Connect(true);
  Play(0.2);
  peer_->Close(0);
  // 1005 means that a close frame came but carried no status code.
  EXPECT_THAT(Play(0.2), ElementsAre("closed 1005"));

  client_.Disconnect();
  server_.web.Stop();
  Connect(true);
  // With nobody listening the attempt fails before opening, so no "opened" comes first.
  EXPECT_THAT(Play(0.2), ElementsAre("closed 1006"));
}

TEST_F(WebsocketClientTest, TriesOnceMoreWhenThereIsNoSecureConnection) {
  server::WebServer secure(server_.server.routes, 0, MakeCertificate("IP:127.0.0.1"));  // nobody trusts it
  client_.Setup({.wsUrl = secure.Url("/game", "ws")});
  Connect();
  // Play would not settle the second server, so the frames are stepped by hand: clock, network,
  // then scheduler.
  for (int frame = 0; frame < 5; ++frame) {
    server_.clock.Step(0.05);
    secure.Settle(Network::Get());
    engine::Run::Get<Scheduler>().Step();
  }
  // 1015 is a failed TLS handshake. Two reports mean the first attempt and a single retry, though
  // five frames were played.
  EXPECT_THAT(heard_.events, ElementsAre("closed 1015", "closed 1015"));
  EXPECT_FALSE(client_.IfWebSocketConnected());
}

TEST_F(WebsocketClientTest, ABrokenFrameHarmsNoOther) {
  Connect();
  Play(0.2);
  ws::Resp enter;
  enter.mutable_pushdata()->set_event("game.enter.v2");
  peer_->Send("\x0a");
  for (int i = 0; i < 10'000; ++i) peer_->Send(enter.SerializeAsString());
  // The exact count shows that the unreadable frame added no event and cost none of those behind
  // it, all within a tenth of a second.
  EXPECT_EQ(Play(0.1).size(), 10'000u);
  EXPECT_TRUE(log_.Has("no message"));
}

}  // namespace
}  // namespace game
