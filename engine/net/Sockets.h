// Websockets over real connections, for the real network.
#pragma once
#include <memory>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/net/HttpTransfers.h"
#include "engine/net/Network.h"

namespace engine {

class Sockets {
 public:
  // Connections are made through `transfers`, which must outlive it.
  explicit Sockets(HttpTransfers& transfers);
  ~Sockets();

  std::unique_ptr<WebSocket> Connect(WebSocketSettings settings);
  void Poll();
  // What its sockets add to the network's traffic.
  void Count(Network::Traffic& traffic) const;

 private:
  class Session;
  class Handle;
  struct Loop;

  HttpTransfers& transfers_;
  const Clock& clock_;
  std::shared_ptr<Loop> loop_;
  std::vector<std::shared_ptr<Session>> sessions_;
};

}  // namespace engine
