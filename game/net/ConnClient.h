// The connection to the social server. What goes over it, its owner knows.
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/StopScope.h"
#include "engine/core/TaskSource.h"
#include "engine/net/WebSocket.h"

namespace game {

using UrlParams = std::vector<std::pair<std::string, std::string>>;  // in their order, no name twice

struct ConnConfig {
  std::string url;  // may have a query
  std::string appId;
  std::string basicInfo;
  int pingInterval = 10'000;  // milliseconds
  float defaultWaitTime = 3;  // seconds before the second attempt to reconnect; later ones wait longer
  float nextWaitTimeStep = 5;
  UrlParams param;  // joins the query
};

enum class ConnStates { None, Connecting, Open, Closing, Closed, Reconnecting, MuteReconnecting };

class ConnClient {
 public:
  struct Callbacks {
    std::function<void(const std::string& bytes)> onMessage;
    std::function<void()> onConned;
    std::function<void(int code)> onClosed;
    // With a text, or with the name of the code when the connection didn't end normally.
    std::function<void(const std::string& error)> onError;
  };

  // Throws when the address names a parameter twice.
  static std::unique_ptr<ConnClient> Conn(ConnConfig config, Callbacks callbacks);

  ConnStates State() const { return state_; }

  // Only an open connection takes anything.
  void Send(std::string_view bytes);
  // Also waits, some seconds of game time, for what PushAwait gets for the event. Who asks again for the same
  // event takes the place of the one who asked before.
  Task<std::optional<std::string>> AwaitSend(std::string event, std::string bytes, double timeout);
  void PushAwait(const std::string& event, const std::string& bytes);
  // Once a frame: hands the received messages over.
  void DispatchMessageQueue();

  // For good. Nothing is heard of it any more.
  void Close();
  // Tries that often, but once at least, and tells whether it is open then. A mute one keeps quiet about the
  // connections that it doesn't get.
  Task<bool> Reconnect(int maxRetryTimes, bool mute);

 private:
  ConnClient(ConnConfig config, Callbacks callbacks)
      : connConfig_(std::move(config)), callbacks_(std::move(callbacks)) {}
  void Open(const std::string& url);
  Task<> Listen(std::stop_token stop);
  void HandleEvent(WebSocketEvent event);
  void HandleClose(int code);

  const ConnConfig connConfig_;
  const Callbacks callbacks_;
  ConnStates state_ = ConnStates::Connecting;
  std::unique_ptr<WebSocket> websocket_;
  std::vector<std::string> messages_;  // not handed over yet
  double nextPing_ = 0;
  int silentPings_ = 0;  // since anything was heard
  std::map<std::string, std::shared_ptr<TaskSource<std::string>>> awaitEvents_;
  TaskSource<bool> connected_;  // of the latest attempt
  StopScope listening_, stop_;
};

struct ConnExtension {
  // The address with these parameters in its query, in place of those of the same name.
  static std::string AddParams(const std::string& url, const UrlParams& params);
  static UrlParams ParseQueryString(std::string_view query);
  static std::string ToQueryString(const UrlParams& params);
};

}  // namespace game
