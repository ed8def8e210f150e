// The run's way to its servers. Everything moves on in Poll(), on the main thread: no call blocks, also not
// for the name of a host, and no callback comes from anywhere else.
#pragma once
#include <functional>
#include <memory>
#include <stop_token>

#include "engine/core/Task.h"
#include "engine/net/Http.h"
#include "engine/net/WebSocket.h"

namespace engine {

class Network {
 public:
  virtual ~Network() = default;
  // Real sockets, unless something else was put in their place.
  static Network& Get();
  // Puts another network in the place of the run's, as a test does with a server inside the program.
  static void Use(std::unique_ptr<Network> network);

  // Once a frame.
  virtual void Poll() = 0;
  // Never null and always connecting at first; what goes wrong comes as an event.
  virtual std::unique_ptr<WebSocket> Connect(WebSocketSettings settings) = 0;
  // `done` runs once, in a later Poll(): after a stop was asked for, with HttpError::Cancelled. It doesn't
  // run when the run ends before.
  virtual void Send(HttpRequest request, std::function<void(HttpReply)> done, std::stop_token stop = {}) = 0;

  // The same for coroutines: a stop throws Cancelled, as everywhere.
  Task<HttpReply> Fetch(HttpRequest request, std::stop_token stop);

  // Whether the device has any network at all. Tests take it away.
  bool isOnline = true;

  // What the open websockets carried and what is awaited. A server that counts too tells from it whether
  // anything is under way; see server/WebServer.h.
  struct Traffic {
    int64_t sent = 0, received = 0;  // messages, pings, pongs and good-byes
    int sockets = 0;                 // open or closing
    int awaited = 0;                 // requests without a reply, websockets not yet open
    friend bool operator==(const Traffic&, const Traffic&) = default;
  };
  virtual Traffic GetTraffic() const = 0;
};

}  // namespace engine
