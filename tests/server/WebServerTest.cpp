// What a client can't do to the server by the way it uses its connection.
#include "server/WebServer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "server/Realm.h"

namespace server {
namespace {

// The server gets on only when a test calls Wait, Poll or Settle, and its limits run on the
// engine's clock, so long spans pass at once. Clients are either bare sockets, which show what
// happens when the other side does nothing, or the engine's own websockets.
class WebServerTest : public testing::Test {
 protected:
  // The server owns the visit, so the count goes up when a door lets somebody in and down when the
  // server drops them. visits_ is how many are there now, not how many there have been.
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

  // bind and connect take the same arguments, so either can be passed in. The port is asked for at
  // each call.
  int AtItsPort(int (*call)(int, const sockaddr*, socklen_t), int socket) const {
    const sockaddr_in address{AF_INET, htons(uint16_t(web_.Port())), {htonl(INADDR_LOOPBACK)}};
    return call(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address);
  }
  // A connection on which nothing happens by itself.
  void Connect(std::string_view says) { Connect(socket_, says); }
  void Connect(int socket_, std::string_view says) {
    ASSERT_EQ(AtItsPort(connect, socket_), 0);
    ASSERT_EQ(send(socket_, says.data(), says.size(), 0), ssize_t(says.size()));
    // Accepting, reading and answering may take more than one round.
    for (int i = 0; i < 10; ++i) web_.Wait(0.002);
  }
  static constexpr std::string_view kUpgrade =
      "GET / HTTP/1.1\r\nHost: localhost\r\nConnection: upgrade\r\nUpgrade: websocket\r\n"
      "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n";
  // recv returns 0 only when the other side has closed and nothing is left to read; an open line
  // with nothing on it gives -1. A waiting byte is taken off the line.
  bool IsCut() const {
    char byte;
    return recv(socket_, &byte, 1, MSG_DONTWAIT) == 0;
  }
  // Goes in steps of a second with a Poll after each, so the server sees time pass gradually and
  // not in one leap. Part of a second counts as a whole one.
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
  // Must come after the routes it is given and after the counters: it is destroyed before them,
  // and visits that end with it still count themselves down.
  WebServer web_{routes_};
  const int socket_ = socket(AF_INET, SOCK_STREAM, 0);
};

// Its clients would meet whoever has got the port.
TEST_F(WebServerTest, NobodyTakesItsPlaceWhileItIsGone) {
  web_.Stop();
  // Binding must fail because the port is still held, and connecting because nobody is accepted
  // there.
  EXPECT_NE(AtItsPort(bind, socket_), 0);
  EXPECT_NE(AtItsPort(connect, socket_), 0);
  web_.Start();
  Connect(kUpgrade);
  EXPECT_EQ(visits_, 1);
}

TEST_F(WebServerTest, WhoeverDoesNotReadIsCut) {
  Connect(kUpgrade);
  ASSERT_EQ(visits_, 1);
  const std::string megabyte(1 << 20, 'x');
  // The system's buffers take the first of it although nobody reads. By 64 megabytes at the latest
  // the server must have given up.
  for (int sent = 0; sent < 64 && visits_ > 0; ++sent) {
    peer_->Send(megabyte);
    web_.Poll();
  }
  EXPECT_EQ(visits_, 0);
}

TEST_F(WebServerTest, WhatGoesWrongForOneEndsWithThem) {
  struct Broken : Visit {
    void Received(std::string_view) override { throw Refusal{1}; }
  };
  const engine::LogCapture log;
  int calls = 0;
  // The three clients meet three failures in turn: an ordinary exception at the door, a refusal at
  // the door, and a visit that throws at its first message. Only the third gets its connection
  // opened, as the list below expects.
  routes_.doors["/full"] = [&](const Request&, std::shared_ptr<Peer>) -> std::unique_ptr<Visit> {
    if (++calls == 1) throw std::runtime_error("the disk is full");
    if (calls == 2) throw Refusal{1};
    return std::make_unique<Broken>();
  };
  engine::Network& network = engine::Network::Get();
  for (const bool isOpen : {false, false, true}) {
    const auto client = network.Connect({.url = web_.Url("/full", "ws")});
    web_.Settle(network);
    EXPECT_EQ(client->GetState() == engine::WebSocket::State::Open, isOpen);
    client->Send("anything");
    for (int i = 0; i < 10; ++i) network.Poll(), web_.Wait(0.002);
    EXPECT_NE(client->GetState(), engine::WebSocket::State::Open);
  }
  EXPECT_TRUE(log.Has("the disk is full"));
  // After all three failures the server still lets the next one in.
  Connect(kUpgrade);
  EXPECT_EQ(visits_, 1);
}

TEST_F(WebServerTest, HalfARequestIsNotAwaitedForEver) {
  Connect("GET / HT");
  // Stops two seconds short of the limit, and the next four seconds end two seconds beyond it.
  Pass(WebServer::kLongestIdle - 2);
  EXPECT_FALSE(IsCut());
  Pass(4);
  EXPECT_TRUE(IsCut());
}

TEST_F(WebServerTest, ADeadWebsocketIsCutButNotForTheMachinesSleep) {
  Connect(kUpgrade);
  clock_.Sleep(3600);
  // Together with the later step this makes two seconds more than the longest silence. Had the
  // hour of sleep counted, the visit would be gone at the first check already.
  Pass(300);
  EXPECT_EQ(visits_, 1);
  Pass(WebServer::kLongestSilence - 298);
  EXPECT_EQ(visits_, 0);
}

TEST_F(WebServerTest, PagesOfOtherSitesAreRefused) {
  routes_.pages["/a"] = [](const Request&) { return Reply(); };
  const auto ask = [this](std::string_view headers, std::string_view path) {
    const int line = socket(AF_INET, SOCK_STREAM, 0);
    Connect(line, fmt::format("GET {} HTTP/1.1\r\n{}\r\n\r\n", path, headers));
    std::string answer(100, ' ');
    // With nothing to read recv returns -1, which would become a huge size; the answer is then
    // empty instead.
    answer.resize(size_t(std::max<ssize_t>(0, recv(line, answer.data(), answer.size(), MSG_DONTWAIT))));
    close(line);
    return answer.substr(0, answer.find("\r\n"));
  };
  constexpr std::string_view kSocket =
      "\r\nConnection: upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\n"
      "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==";
  for (const char* own : {"Host: localhost:1", "Host: 127.0.0.1:1\r\nOrigin: http://127.0.0.1:1"}) {
    EXPECT_EQ(ask(own, "/a"), "HTTP/1.1 200 OK") << own;
    EXPECT_EQ(ask(std::string(own).append(kSocket), "/"), "HTTP/1.1 101 Switching Protocols") << own;
  }
  // In the last case Origin and Host agree and it is refused all the same: the Host has to be one
  // of the machine's own names as well.
  for (const char* other : {"Host: localhost:1\r\nOrigin: https://farm.example", "Host: farm.example",
                            "Host: farm.example\r\nOrigin: http://farm.example"}) {
    EXPECT_EQ(ask(other, "/a"), "HTTP/1.1 403 Forbidden") << other;
    EXPECT_EQ(ask(std::string(other).append(kSocket), "/"), "HTTP/1.1 403 Forbidden") << other;
  }
}

TEST_F(WebServerTest, BehindAProxyNobodyChoosesTheirAddress) {
  web_.isBehindProxy = true;
  std::string address;
  routes_.pages["/a"] = [&](const Request& request) { return address = request.address, Reply(); };
  // The last address counts, even when the header comes twice, since a client can send earlier
  // ones itself. An IPv4 address wrapped in IPv6 is unwrapped, and of a real IPv6 address only the
  // first four groups stay.
  for (const auto& [named, expected] : std::map<std::string, std::string>{
           {"X-Forwarded-For: 6.6.6.6, 1.2.3.4", "1.2.3.4"},
           {"X-Forwarded-For: 6.6.6.6\r\nAccept: */*\r\nX-Forwarded-For: 1.2.3.4", "1.2.3.4"},
           {"X-Forwarded-For: ::ffff:1.2.3.4", "1.2.3.4"},
           {"X-Forwarded-For: 2001:db8:1:2:3:4:5:6", "2001:db8:1:2::"}}) {
    const int line = socket(AF_INET, SOCK_STREAM, 0);
    Connect(line, fmt::format("GET /a HTTP/1.1\r\nHost: localhost\r\n{}\r\n\r\n", named));
    close(line);
    EXPECT_EQ(address, expected) << named;
  }
}

TEST_F(WebServerTest, SilentConnectionsKeepNobodyOut) {
  // Room for a few files more than are open now.
  rlimit before;
  getrlimit(RLIMIT_NOFILE, &before);
  std::vector<int> silent;
  for (int i = 0; i < 20; ++i) silent.push_back(socket(AF_INET, SOCK_STREAM, 0));
  // F_DUPFD from 0 takes the lowest free number, which tells where the next file would go. With
  // the limit ten above it, the server can't accept all twenty silent lines. The test's own
  // sockets are opened before, so that they don't use up this room.
  const int next = fcntl(silent.back(), F_DUPFD, 0);
  close(next);
  const rlimit tight{rlim_t(next + 10), before.rlim_max};
  setrlimit(RLIMIT_NOFILE, &tight);
  for (const int line : silent) Connect(line, "G");
  Connect(kUpgrade);
  EXPECT_EQ(visits_, 0) << "there was room for all";
  // Five seconds on the clock must be enough for silent lines to make way for the one that has
  // asked properly.
  for (int i = 0; i < 10; ++i) {
    clock_.Step(0.5);
    web_.Wait(0.002);
  }
  EXPECT_EQ(visits_, 1);
  // The limit holds for the whole process and would hamper the tests that follow.
  setrlimit(RLIMIT_NOFILE, &before);
  for (const int line : silent) close(line);
}

TEST_F(WebServerTest, WhoeverOnlyListensStaysUntilTheySendTooMuch) {
  engine::Network& network = engine::Network::Get();
  const auto client = network.Connect({.url = web_.Url("/", "ws")});
  // The test sends nothing for twice the span after which a bare socket is cut. The engine's
  // client stays because Settle keeps it running.
  for (int second = 0; second < 2 * WebServer::kLongestSilence; ++second) {
    web_.Settle(network);
    Pass(1);
  }
  ASSERT_EQ(visits_, 1);

  // A message of exactly the longest length still arrives; one byte more ends the visit without
  // reaching Received, so one message is counted.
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
