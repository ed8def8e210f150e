/*
 * Joins HTTP transfers and websockets into the run's network, which stays until Use() replaces it.
 * Poll() moves the transfers first, so a socket connected there reaches its websocket before the
 * sockets are polled. Fetch() wraps Send() for coroutines.
 */
#include "engine/net/Network.h"

#include "engine/core/Run.h"
#include "engine/core/TaskSource.h"
#include "engine/net/HttpTransfers.h"
#include "engine/net/Sockets.h"

namespace engine {

namespace {

class RealNetwork : public Network {
 public:
  void Poll() override {
    transfers_.Poll();
    sockets_.Poll();
  }
  std::unique_ptr<WebSocket> Connect(WebSocketSettings settings) override {
    return sockets_.Connect(std::move(settings));
  }
  void Send(HttpRequest request, std::function<void(HttpReply)> done, std::stop_token stop) override {
    transfers_.Send(std::move(request), std::move(done), std::move(stop));
  }
  Traffic GetTraffic() const override {
    Traffic traffic;
    traffic.awaited = transfers_.Requests();
    sockets_.Count(traffic);
    return traffic;
  }

 private:
  HttpTransfers transfers_;
  // Must stay below transfers_, which it refers to: members are destroyed in reverse order.
  Sockets sockets_{transfers_};
};

struct Place {
  std::unique_ptr<Network> network = std::make_unique<RealNetwork>();
};

}  // namespace

Network& Network::Get() { return *Run::Get<Place>().network; }
void Network::Use(std::unique_ptr<Network> network) { Run::Get<Place>().network = std::move(network); }

Task<HttpReply> Network::Fetch(HttpRequest request, std::stop_token stop) {
  // Shared, as the callback may outlive the coroutine's wait or go before it.
  auto reply = std::make_shared<TaskSource<HttpReply>>();
  Send(
      std::move(request), [reply](HttpReply arrived) { reply->SetResult(std::move(arrived)); }, stop);
  co_return co_await reply->Get(stop);
}

}  // namespace engine
