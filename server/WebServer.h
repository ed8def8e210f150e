// Offers routes over HTTP and websocket on a port of this machine that only this machine reaches, and no page
// of another site in its browser. Everything happens in Poll() or Wait(), on the thread that calls them, by
// the time of the run's clock. Who asks for much waits for those who ask for little: see Turns.h.
#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/net/Network.h"
#include "server/Routes.h"

namespace server {

// A certificate and its key, as PEM texts.
struct Identity {
  std::string certificate, key;
};

class WebServer {
 public:
  // A connection is cut that sends a longer message, or is silent for longer: a websocket for more than a
  // game may be in the background, any other without asking for something.
  static constexpr size_t kLongestMessage = 1 << 20;
  static constexpr double kLongestSilence = 360, kLongestIdle = 60;
  // Nothing more is heard on a websocket that leaves so many bytes unread. Who has made the server hold more,
  // with what is unread and what hasn't come whole, loses the connections that it is for.
  static constexpr size_t kMostUnread = 1 << 20, kMostHeld = 8 << 20;

  // Port 0 takes a free one. With an identity it speaks HTTPS and wss only. `routes` outlives it. Throws
  // std::system_error when the port is taken.
  explicit WebServer(const Routes& routes, int port = 0, Identity identity = {});
  ~WebServer();

  // Whoever asks is at the address that a proxy before the server names, the last one of X-Forwarded-For.
  // Without a proxy anybody could name any.
  bool isBehindProxy = false;

  int Port() const;
  // "http://127.0.0.1:1234" + path, or with another scheme.
  std::string Url(std::string_view path = "", std::string_view scheme = "http") const;

  void Poll();
  // Waits for something to do, at most that long, and does it.
  void Wait(double seconds);

  // How it misbehaves, for tests; each holds until it is changed back.
  struct Faults {
    double delay = 0;     // everything that it sends waits so many seconds
    int lose = 0;         // so many more messages never go out
    bool deaf = false;    // messages that come in are dropped
    int64_t budget = -1;  // after so many more bytes it falls silent, though it still listens; -1: never
  } faults;
  // Ends every connection without a word.
  void Cut();
  // As if it were gone: cuts every connection and refuses new ones, until Start().
  void Stop();
  void Start();
  // To every open websocket.
  void SendAll(std::string_view bytes);

  // Lets the server and its only client talk until nothing is under way any more: all that either has sent
  // has arrived, and the client awaits nothing but what a fault holds back. Throws when something is awaited
  // and nothing moves any more.
  void Settle(engine::Network& client);

 private:
  bool IsQuiet(const engine::Network::Traffic& client) const;

  class Connection;
  class Line;
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace server
