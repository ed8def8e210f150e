// What a client can't do to the server by the way it uses its connection.
#include "server/WebServer.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"

namespace server {
namespace {

class WebServerTest : public testing::Test {
 protected:
  struct Listener : Visit {
    explicit Listener(WebServerTest& test) : test(test) { ++test.visits_; }
    ~Listener() override { --test.visits_; }
    void Received(std::string_view) override { ++test.messages_; }
    WebServerTest& test;
  };

  WebServerTest() {
    routes_.doors["/"] = [this](const Request&, std::shared_ptr<Peer> peer) {
      peer_ = std::move(peer);
      return std::make_unique<Listener>(*this);
    };
  }
  ~WebServerTest() override { close(socket_); }

  // A connection on which nothing happens by itself.
  void Connect(std::string_view says) {
    const sockaddr_in address{AF_INET, htons(uint16_t(web_.Port())), {htonl(INADDR_LOOPBACK)}};
    ASSERT_EQ(connect(socket_, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    ASSERT_EQ(send(socket_, says.data(), says.size(), 0), ssize_t(says.size()));
    for (int i = 0; i < 10; ++i) web_.Wait(0.002);
  }
  static constexpr std::string_view kUpgrade =
      "GET / HTTP/1.1\r\nHost: here\r\nConnection: upgrade\r\nUpgrade: websocket\r\n"
      "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n";
  bool IsCut() const {
    char byte;
    return recv(socket_, &byte, 1, MSG_DONTWAIT) == 0;
  }
  void Pass(double seconds) {
    for (int second = 0; second < seconds; ++second) {
      clock_.Step(1);
      web_.Poll();
    }
  }

  engine::Run run_;
  engine::Clock& clock_ = engine::Run::Get<engine::Clock>();
  int visits_ = 0, messages_ = 0;
  std::shared_ptr<Peer> peer_;
  Routes routes_;
  WebServer web_{routes_};
  const int socket_ = socket(AF_INET, SOCK_STREAM, 0);
};

TEST_F(WebServerTest, WhoeverDoesNotReadIsCut) {
  Connect(kUpgrade);
  ASSERT_EQ(visits_, 1);
  const std::string megabyte(1 << 20, 'x');
  for (int sent = 0; sent < 64 && visits_ > 0; ++sent) {
    peer_->Send(megabyte);
    web_.Poll();
  }
  EXPECT_EQ(visits_, 0);
}

TEST_F(WebServerTest, HalfARequestIsNotAwaitedForEver) {
  Connect("GET / HT");
  Pass(WebServer::kLongestIdle - 2);
  EXPECT_FALSE(IsCut());
  Pass(4);
  EXPECT_TRUE(IsCut());
}

TEST_F(WebServerTest, ADeadWebsocketIsCutButNotForTheMachinesSleep) {
  Connect(kUpgrade);
  clock_.Sleep(3600);
  Pass(300);
  EXPECT_EQ(visits_, 1);
  Pass(WebServer::kLongestSilence - 298);
  EXPECT_EQ(visits_, 0);
}

TEST_F(WebServerTest, WhoeverOnlyListensStaysUntilTheySendTooMuch) {
  engine::Network& network = engine::Network::Get();
  const auto client = network.Connect({.url = web_.Url("/", "ws")});
  for (int second = 0; second < 2 * WebServer::kLongestSilence; ++second) {
    web_.Settle(network);
    Pass(1);
  }
  ASSERT_EQ(visits_, 1);

  client->Send(std::string(WebServer::kLongestMessage, 'x'));
  web_.Settle(network);
  client->Send(std::string(WebServer::kLongestMessage + 1, 'x'));
  for (int i = 0; i < 1000 && visits_ > 0; ++i) {
    network.Poll();
    web_.Wait(0.002);
  }
  EXPECT_EQ(messages_, 1);
  EXPECT_EQ(visits_, 0);
}

}  // namespace
}  // namespace server
