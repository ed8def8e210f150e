// The connection to the game server.
#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace google::protobuf {
class MessageLite;
}

namespace game {

struct WsConnectInfo {
  std::string wsUrl, userToken, userId, appId, platformID, basicHeader, version, lg;
};

// Pending
class WebsocketClient {
 public:
  // The one way to ask the server for something. Its answer comes as an event of that name.
  static void SendEvent(std::string_view event, const google::protobuf::MessageLite& request) {}

  void Setup(WsConnectInfo info) {}
  // Each is called on the main thread; `closed` gets the close code.
  void ConnectServer(bool reconnect, std::function<void()> opened, std::function<void(int)> closed) {}
  void Disconnect() {}
  bool IfWebSocketConnected() const { return false; }
  // Takes its time-out from the configuration.
  void SetCheckTime() {}
  // Once a frame: reports requests that wait too long.
  void CheckTimeOutMsg() {}

  int64_t resourceTag = 0;  // number of the last level-up that was accepted
};

}  // namespace game
