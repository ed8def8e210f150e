// The connection to the game server.
#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/net/WebSocket.h"
#include "game/net/Underway.h"

namespace google::protobuf {
class MessageLite;
}

namespace game {

struct WsConnectInfo {
  std::string wsUrl, userToken, userId, appId, platformID, basicHeader, version, lg;
  bool kickOtherDevice = false;
};

class WebsocketClient {
 public:
  // The one way to ask the server for something:
  //   WebsocketClient::SendEvent("trade.unshelve", ws::UserTradeUnshelveReq({.slotid = slot}));
  // Its answer comes as an event of that name, and a refusal brings the server's state back (see
  // MessageGate.h). What has no answer yet is in Underway.h.
  //
  // Nothing opens or closes before it returns. Without a connection the player is asked to reconnect a frame
  // later, and the request waits for that.
  static void SendEvent(std::string_view event, const google::protobuf::MessageLite& request);
  // The same for a request that is there as its bytes.
  static void SendEvent(std::string_view event, std::string data);

  // Sign-in is by the address: whoever connects is that player. Whoever reconnects keeps the running game.
  void Setup(WsConnectInfo info);
  // Does nothing while there is a connection. `closed` gets a CloseCode, or kHeartBeatFail.
  void ConnectServer(bool reconnect, std::function<void()> opened, std::function<void(int)> closed);
  // What was sent still goes out. Only without clearCallback does anybody hear that it is closed.
  void Disconnect(bool clearCallback = true);
  // Also while it is still being made.
  bool IfWebSocketConnected() const;
  // The server has said something on this connection. Nothing is asked before: it may be that somebody else
  // has played meanwhile.
  bool IsGreeted() const { return isGreeted_; }

  // For others than the one who connects.
  Signal<const std::string&> onErrorOccurs;
  Signal<int> onConnectionClosed;

  // Takes its time-out from the configuration.
  void SetCheckTime();
  // Once a frame: reports requests that wait too long.
  void CheckTimeOutMsg();

  static constexpr int kHeartBeatFail = 2001;  // the server didn't answer six pings in a row

 private:
  void Ask(std::string_view event, std::string data);
  Task<> AskToReconnect(std::stop_token stop);
  void ReportTimeOut(bool answered, const Underway::Request& request) const;

  Task<> Listen(std::stop_token stop);
  void HandleEvent(const WebSocketEvent& event);
  void HandleMessage(const std::string& bytes);
  void HandleClose(int code, const std::string& reason);
  void Heartbeat();
  void GiveUp();

  WsConnectInfo connectInfo_;
  WebSocketSettings address_;
  bool reconnect_ = false;
  std::function<void()> opened_;
  std::function<void(int)> closed_;
  std::unique_ptr<WebSocket> conn_;
  bool isGreeted_ = false;

  double nextPing_ = 0;  // 0 before the connection is open
  bool awaitsPong_ = false;
  int retryCnt_ = 0;

  int timeOutMilliSeconds_ = 1000;
  StopScope connection_;
};

}  // namespace game
