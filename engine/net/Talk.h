// An open websocket, at either end of it: what goes out in its order, what comes in, and the good-bye.
// It brings in Boost, as Wire.h does.
#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <string>

#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>

#include "engine/net/WebSocket.h"
#include "engine/net/Wire.h"

namespace engine {

class Talk : public std::enable_shared_from_this<Talk> {
 public:
  using State = WebSocket::State;

  explicit Talk(Wire::Socket socket, int64_t* budget = nullptr) : stream(std::move(socket), budget) {}

  boost::beast::websocket::stream<Wire> stream;  // the owner does the opening handshake on it

  // To be called after the handshake. `tell` gets what happens, Closed last.
  void Open(std::function<void(WebSocketEvent)> tell);
  State GetState() const { return state_; }
  bool Send(std::string_view bytes) { return Write(Kind::Message, bytes); }
  bool Ping() { return Write(Kind::Ping, {}); }
  // No more messages are read until ReadOn(). To be called from `tell`.
  void Pause() { isPaused_ = true; }
  void ReadOn();
  // Bytes that wait for the other end to take them; and with those of a message that hasn't come whole.
  size_t Unsent() const { return unsent_; }
  size_t Held() const { return unsent_ + buffer_.size(); }
  // Waits for the answer until `deadline`, a time on the clock of CheckTime.
  void Close(int code, std::string_view reason, double deadline);
  void CheckTime(double now);
  // Ends the connection without a word.
  void Abort() { End(CloseCode::Lost, {}); }

  // Messages, pings, pongs and good-byes. What a silent wire has swallowed doesn't count.
  int64_t sent = 0, received = 0;

 private:
  enum class Kind { Message, Ping, Close };
  struct Outgoing {
    Kind kind;
    std::string bytes;
  };
  bool Write(Kind kind, std::string_view bytes);
  void WriteNext();
  void Read();
  void Break(boost::system::error_code error);
  void End(int code, std::string reason);

  std::function<void(WebSocketEvent)> tell_;
  State state_ = State::Connecting;
  boost::beast::flat_buffer buffer_;
  std::deque<Outgoing> outgoing_;  // the first is on its way
  size_t unsent_ = 0;
  bool isPaused_ = false;
  int closeCode_ = 0;
  double deadline_ = 0;
};

}  // namespace engine
