// One websocket to a server. Network::Connect makes it.
//   while (auto event = socket->Next()) ...
#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// TLS versions as bits of a set.
struct TlsVersion {
  static constexpr int Tls10 = 192, Tls11 = 768, Tls12 = 3072, Tls13 = 12288;
};

struct WebSocketSettings {
  std::string url;                                           // ws:// or wss://, with its query
  std::vector<std::pair<std::string, std::string>> headers;  // of the opening handshake
  double openTimeout = 15;                                   // seconds from the start until it is open
  int tlsVersions = 0;  // a set of TlsVersion; 0 leaves the choice to the system, whose policy always holds
  std::string certificates;  // trusted in place of the system's, as PEM text
};

struct CloseCode {
  static constexpr int Normal = 1000;
  static constexpr int NoStatus = 1005;  // closed, and nobody gave a reason
  static constexpr int Lost = 1006;      // the connection broke, or never came about
  static constexpr int Refused = 4401;   // never came about, since the server knows no such sign-in
  static constexpr int Tls = 1015;       // no secure connection: also when the certificate is not the host's
};

struct WebSocketEvent {
  enum Kind { Opened, Binary, Text, Pong, Failed, Closed };
  Kind kind;
  std::string data;  // a message's bytes; what failed; the reason for closing. Never holds the URL's query.
  int code = 0;      // Closed: a CloseCode, or whatever number the other side gave
};

class WebSocket {
 public:
  enum class State { Connecting, Open, Closing, Closed };

  // Closes it, when it still is open, without a status. What was sent before still goes out.
  virtual ~WebSocket() = default;

  virtual State GetState() const = 0;
  // What happened since the last question, one by one in its order. Closed comes once and is the last; after
  // a failure, Failed comes just before it.
  virtual std::optional<WebSocketEvent> Next() = 0;

  // Sends one binary message. False, and nothing is sent, when it isn't open.
  virtual bool Send(std::string_view bytes) = 0;
  // Asks the other side for a sign of life, which comes as Pong. False when it isn't open.
  virtual bool Ping() = 0;
  // Says good-bye, with a code or without (0), and waits for the answer, 3 s at most.
  virtual void Close(int code = 0, std::string_view reason = {}) = 0;
};

}  // namespace engine
