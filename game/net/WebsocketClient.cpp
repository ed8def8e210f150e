/*
 * Keeps the one websocket to the game server, hands its frames on and sends the player's requests.
 * Setup has to come first, since ConnectServer builds the address from what it stored. Listen then
 * empties the connection once a frame: HandleEvent sorts the events, and HandleMessage passes
 * answers through Underway to the MessageGate. Ask notes each request in Underway, and one that
 * couldn't leave goes out once the server's first frame has come. Pings run in the same loop, and
 * too many misses in a row end the connection.
 */
#include "game/net/WebsocketClient.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/Url.h"
#include "engine/net/Network.h"
#include "game/net/Underway.h"
#include "game/protocol/Bounds.h"
#include "game/protocol/FrameKinds.h"
#include "game/protocol/game/envelope.pb.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/MessageGate.h"
#include "game/shell/Reconnection.h"
#include "game/shell/Situation.h"

namespace game {

namespace {

// In seconds, as RealTime counts them.
constexpr double kHeartbeatSpan = 3;
constexpr int kMaxRetryCnt = 5;

constexpr int kOlderTls = TlsVersion::Tls10 | TlsVersion::Tls11 | TlsVersion::Tls12;

int64_t NowMillis() { return std::llround(Run::Get<Clock>().Utc() * 1000); }
// Measured by RealTime, the clock that sentAt was taken from, and not by Utc.
int64_t WaitMillis(const Underway::Request& request) {
  return std::llround((Run::Get<Clock>().RealTime() - request.sentAt) * 1000);
}

}  // namespace

void WebsocketClient::Setup(WsConnectInfo info) {
  // Compared before connectInfo_ is overwritten. The same player signing in again keeps what is
  // still waiting.
  if (info.userId != connectInfo_.userId) Run::Get<Underway>().Begin(info.userId);
  connectInfo_ = std::move(info);
}

void WebsocketClient::ConnectServer(bool reconnect, std::function<void()> opened,
                                    std::function<void(int)> closed) {
  if (IfWebSocketConnected()) return LogInfo("已存在工作中的连接，不重复连接");
  const WsConnectInfo& info = connectInfo_;
  const std::string header = UrlEncode(info.basicHeader);
  const auto address = [&](std::string_view token) {
    return fmt::format("{}?sendID={}&token={}&platformID={}&appId={}&cvc={}&lg={}&ip=&basicHeader={}{}{}",
                       info.wsUrl, info.userId, token, info.platformID, info.appId, info.version, info.lg,
                       header, info.kickOtherDevice ? "&flag=1" : "", reconnect ? "&reconnect=1" : "");
  };
  // Logged with an empty token, so that userToken doesn't end up in the log.
  LogInfo("连接服务器地址 {}", address(""));
  reconnect_ = reconnect;
  opened_ = std::move(opened);
  closed_ = std::move(closed);
  // Kept as a member because HandleClose may have to connect again with it. Assigning it anew also
  // takes back the older TLS versions of an earlier attempt.
  address_ = {.url = address(info.userToken), .headers = {{"Cookie", "Basic-Info=" + header}}};
  conn_ = Network::Get().Connect(address_);
  isGreeted_ = false;
  // Ends the Listen of the connection before, as two loops would take events from the same conn_.
  connection_.Stop();
  Forget(Listen(connection_.Token()));
}

void WebsocketClient::Disconnect(bool clearCallback) {
  // Has to be asked before conn_ is reset, after which the answer is no.
  const bool tells = !clearCallback && IfWebSocketConnected();
  connection_.Stop();
  conn_.reset();
  isGreeted_ = false;
  // Switches Heartbeat off until the next Opened event sets a time again.
  nextPing_ = 0;
  if (tells) HandleClose(CloseCode::NoStatus, "connect close");
  if (clearCallback) {
    opened_ = nullptr;
    closed_ = nullptr;
  }
}

bool WebsocketClient::IfWebSocketConnected() const {
  // Relies on the order of the states: those up to Open count as connected, those after it don't.
  return conn_ && conn_->GetState() <= WebSocket::State::Open;
}

Task<> WebsocketClient::Listen(std::stop_token stop) {
  for (;;) {
    co_await NextFrame(stop);
    // The token is checked before each Next because a handler may call Disconnect, which leaves
    // conn_ null. Heartbeat below is guarded for the same reason. A failure in one event is
    // logged, and the next event is still handled.
    while (auto event = stop.stop_requested() ? std::nullopt : conn_->Next()) {
      Guard([&] { HandleEvent(*event); },
            [](const Failure& failure) { LogError("the connection to the game server: {}", failure); });
    }
    if (!stop.stop_requested()) Heartbeat();
  }
}

void WebsocketClient::HandleEvent(const WebSocketEvent& event) {
  switch (event.kind) {
    case WebSocketEvent::Opened:
      LogInfo("Login Stage 0.1: connect success at {}, reconnect: {},", Run::Get<Clock>().RealTime(),
              reconnect_);
      retryCnt_ = 0;
      awaitsPong_ = false;
      nextPing_ = Run::Get<Clock>().RealTime() + kHeartbeatSpan;
      if (opened_) opened_();
      break;
    case WebSocketEvent::Binary:
      HandleMessage(event.data);
      break;
    case WebSocketEvent::Pong:
      awaitsPong_ = false;
      break;
    case WebSocketEvent::Failed:
      LogInfo("err {}", event.data);
      onErrorOccurs.Raise(event.data);
      break;
    case WebSocketEvent::Closed:
      HandleClose(event.code, event.data);
      break;
    case WebSocketEvent::Text:
      break;
  }
}

void WebsocketClient::HandleClose(int code, const std::string& reason) {
  // Happens once per ConnectServer: afterwards tlsVersions equals kOlderTls, so a second Tls close
  // takes the other branch. The running Listen goes on with the new conn_.
  if (code == CloseCode::Tls && address_.tlsVersions != kOlderTls) {
    // Some servers need to be asked for less.
    address_.tlsVersions = kOlderTls;
    conn_ = Network::Get().Connect(address_);
  } else {
    LogInfo("close {} {}", code, reason);
  }
  // Called through a copy, since the callback may itself connect or disconnect, and that replaces
  // closed_ while it runs.
  if (const auto closed = closed_) closed(code);
  onConnectionClosed.Raise(code);
}

void WebsocketClient::Heartbeat() {
  const double now = Run::Get<Clock>().RealTime();
  if (nextPing_ == 0 || now < nextPing_) return;
  nextPing_ = now + kHeartbeatSpan;
  // Whether the previous ping is still unanswered, read before the new ping overwrites it.
  const bool silent = awaitsPong_;
  awaitsPong_ = conn_->Ping();
  // A beat is good only if the last ping was answered and this one went out. If the server falls
  // silent right after opening, the first ping goes at 3 s, the misses count from 6 s on, and the
  // sixth, at 21 s, exceeds kMaxRetryCnt and gives up.
  if (!silent && awaitsPong_) {
    retryCnt_ = 0;
    return;
  }
  LogInfo("HeartBeatFailToReconnect retryCnt:{}", ++retryCnt_);
  if (retryCnt_ <= kMaxRetryCnt) return;
  retryCnt_ = 0;
  GiveUp();
}

void WebsocketClient::GiveUp() {
  // Nothing is closed here. The count was set to 0 before, so it takes six more misses to get here
  // again.
  if (Run::Get<Reconnection>().IfOverReconnectTime())
    return LogInfo("Place it in the background and disconnect the network");
  // Must precede Disconnect, which clears the callbacks, so that closed_ still hears the reason.
  HandleClose(kHeartBeatFail, "HeartBeatFail");
  Disconnect();
  Publish(ReconnectReload{});
}

void WebsocketClient::SendEvent(std::string_view event, const google::protobuf::MessageLite& request) {
  SendEvent(event, request.SerializeAsString());
}

void WebsocketClient::SendEvent(std::string_view event, std::string data) {
  Run::Get<WebsocketClient>().Ask(event, std::move(data));
}

void WebsocketClient::Ask(std::string_view event, std::string data) {
  if (connectInfo_.wsUrl.empty()) return;  // nobody has signed in yet
  const Situation& situation = Run::Get<Situation>();
  Underway::Request request{.event = std::string(event),
                            .operation = Run::Get<Underway>().NewOperation(connectInfo_.userId),
                            .data = std::move(data),
                            .isWatched = situation.isGetGameConfigResp};
  LogInfo("Event:{} OperationID:{}", event, request.operation);
  // Before the greeting nothing is sent and hasLeft stays false. The request is added all the
  // same, and HandleMessage sends what OnConnected returns.
  request.hasLeft = isGreeted_ && conn_->Send(request.Frame());
  Run::Get<Underway>().Add(std::move(request));
  if (IfWebSocketConnected()) return;
  // A connection that is still being made has returned above. With one that has closed, the player
  // is asked only once the main scene is loaded; with none at all, always.
  if (!conn_ || situation.isMainSceneLoaded) Forget(AskToReconnect(connection_.Token()));
}

// The dialog closes all others, and one of them may be the sender.
Task<> WebsocketClient::AskToReconnect(std::stop_token stop) {
  co_await NextFrame(stop);
  Reconnection::Ask();
}

void WebsocketClient::HandleMessage(const std::string& bytes) {
  ws::Resp resp;
  if (!resp.ParseFromString(bytes) || !IsEventName(resp.pushdata().event()))
    return LogError("{} bytes from the game server are no message", bytes.size());
  // Handled before the greeting, so this frame neither counts as one nor sets off the sending of
  // waiting requests.
  if (resp.identifier() == kSignedInElsewhereFrame) return Reconnection::OnPushUserOtherDeviceLogin();

  // True only for the first valid frame of a connection. OnGreeted comes first, so that Underway
  // has the server's heard number before it says what to send again.
  if (!std::exchange(isGreeted_, true)) {
    Run::Get<Underway>().OnGreeted(resp.heard());
    for (const Underway::Request* request : Run::Get<Underway>().OnConnected(Underway::Socket::Game))
      conn_->Send(request->Frame());
  }
  // Null for a message that nobody asked for. An answer already reported as late is reported once
  // more, now with its full wait.
  if (Underway::Request* request = Run::Get<Underway>().OnArrival(resp.operation()))
    if (request->isTimedOut) ReportTimeOut(true, *request);
  LogInfo("id:{}  msgIncr:{}  time:{} currentTime:{}", resp.pushdata().event(), resp.operation(),
          Run::Get<Clock>().RealTime(), NowMillis());
  // Comes last because resp is moved away here.
  Run::Get<MessageGate>().HandleMsgIncr(std::move(resp));
}

void WebsocketClient::SetCheckTime() {
  // A missing or unreadable number leaves the time-out as it was, 1000 ms at first.
  if (const auto time = ParseNumber<int>(Run::Get<GameManager>().ClientExCfg("timeOutTime")))
    timeOutMilliSeconds_ = *time;
}

void WebsocketClient::CheckTimeOutMsg() {
  // By reference, since isTimedOut is noted in the request itself and keeps it from being reported
  // every frame. With 1000 ms, a wait of 1000 isn't late yet, one of 1001 is.
  for (Underway::Request& request : Run::Get<Underway>().Requests()) {
    if (!request.isWatched || request.hasArrived || request.isTimedOut ||
        WaitMillis(request) <= timeOutMilliSeconds_)
      continue;
    request.isTimedOut = true;
    ReportTimeOut(false, request);
  }
}

void WebsocketClient::ReportTimeOut(bool answered, const Underway::Request& request) const {
  // The first field is 0 when the time runs out and 1 when the answer comes after that, so a late
  // answer gives two entries with the same operation.
  FirebaseAnalyticsUtil::LogServerTimeOutEvent(fmt::format("{}@{}@{}@{}@{}", answered ? 1 : 0, request.event,
                                                           request.operation, connectInfo_.userId,
                                                           WaitMillis(request)));
}

}  // namespace game
