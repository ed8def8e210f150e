// Reaches the routes of a server in the same program without sockets, for tests in which the connection plays
// no part. Everything arrives in the next Poll().
//   Network::Use(std::make_unique<DirectNetwork>(server.routes));
#pragma once
#include <memory>
#include <vector>

#include "engine/net/Network.h"
#include "server/Routes.h"

namespace server {

class DirectNetwork : public engine::Network {
 public:
  // Serves every host and port.
  explicit DirectNetwork(const Routes& routes) : routes_(routes) {}
  ~DirectNetwork() override;

  void Poll() override;
  std::unique_ptr<engine::WebSocket> Connect(engine::WebSocketSettings settings) override;
  void Send(engine::HttpRequest request, std::function<void(engine::HttpReply)> done,
            std::stop_token stop) override;
  Traffic GetTraffic() const override;

 private:
  class Link;
  class Socket;
  class Line;
  struct Errand {
    engine::HttpRequest request;
    std::function<void(engine::HttpReply)> done;
    std::stop_token stop;
  };
  engine::HttpReply Run(const Errand& errand) const;

  const Routes& routes_;
  std::vector<std::shared_ptr<Link>> links_;
  std::vector<Errand> errands_;
};

}  // namespace server
