// What a server offers, apart from how it is reached: by sockets (WebServer.h) or inside the program
// (DirectNetwork.h).
#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace server {

struct Request {
  std::string method, path;
  std::map<std::string, std::string> query;    // unescaped
  std::map<std::string, std::string> headers;  // names in lower case
  std::string body;
  std::string address;  // of the machine that asks, where it is known

  // The values, or an empty text.
  const std::string& Query(const std::string& name) const;
  const std::string& Header(const std::string& lowerCaseName) const;
};

struct Reply {
  int status = 200;
  std::string body;
  std::string type = "application/json";
  std::shared_ptr<const std::string> file = {};  // in place of the body
  size_t from = 0;                               // the bytes before that one are left out

  std::string_view Bytes() const { return std::string_view(file ? *file : body).substr(from); }
};

// What is sent as it stands, by path. However many fetch it, it is in memory once.
struct KeptFiles : std::map<std::string, std::shared_ptr<const std::string>> {
  Reply Answer(const Request& request) const;
};

// The other end of one websocket. After the connection has ended it takes everything and does nothing.
class Peer {
 public:
  virtual ~Peer() = default;
  virtual void Send(std::string_view bytes) = 0;
  virtual void Close(int code) = 0;
};

// What the server does with one websocket. It is destroyed when the connection ends.
class Visit {
 public:
  virtual ~Visit() = default;
  // The player who is there, or 0.
  virtual int Who() const { return 0; }
  virtual void Opened() {}
  virtual void Received(std::string_view bytes) = 0;
};

struct Routes {
  using Page = std::function<Reply(const Request&)>;
  // A door that returns no visit refuses the websocket with status 401.
  using Door = std::function<std::unique_ptr<Visit>(const Request&, std::shared_ptr<Peer>)>;

  // By path. A path that ends in "/" stands for everything below it that has no entry of its own.
  std::map<std::string, Page> pages;
  std::map<std::string, Door> doors;

  // The page's reply; 404 for an unknown path, 500 when the page throws.
  Reply Answer(const Request& request) const;
  // None when the path is unknown, or the door stays shut or throws.
  std::unique_ptr<Visit> Admit(const Request& request, std::shared_ptr<Peer> peer) const;
};

// Takes "/path?name=value&..." apart.
Request ParseTarget(std::string_view target);

}  // namespace server
