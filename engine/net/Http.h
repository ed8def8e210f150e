// Requests over HTTP and HTTPS. Network::Send starts them.
#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace engine {

struct HttpRequest {
  std::string url;
  std::string method = "GET";
  std::vector<std::pair<std::string, std::string>> headers;
  std::string body;
  // When given, the reply's body goes straight there: into a file beside it, which takes its place once it is
  // whole. Missing folders are made. After a failure or a status other than 2xx the file is as it was.
  std::string file;
  bool resume = false;      // goes on with what an earlier attempt has left of the file; check the whole then
  double timeout = 0;       // seconds for the whole transfer; 0 for as long as it takes
  double idleTimeout = 30;  // seconds without a single byte
  std::function<void(int64_t done, int64_t total)> progress;  // of the reply's body; total is 0 when unknown
  std::string certificates;                                   // trusted in place of the system's, as PEM text
  int64_t largest = 256 << 20;  // bytes of the reply's body; a longer one is broken off
};

enum class HttpError { None, Cancelled, TimedOut, NoHost, NoConnection, Tls, Broken, TooLong, File };

struct HttpReply {
  HttpError error = HttpError::None;  // a reply with whatever status is no error here
  std::string errorText;              // for people; never holds the URL's query
  int status = 0;
  std::string body;
  bool Ok() const { return error == HttpError::None && status >= 200 && status < 300; }
};

}  // namespace engine
