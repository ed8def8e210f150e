// Talks JSON with one HTTP service:
//   Core::HttpClient client({.baseUrl = url});
//   Core::Resp<Weather> reply = co_await client.Post<Weather>(client.Request("weather"), question, stop);
//   if (reply.Successful()) Show(*reply.data);
#pragma once
#include <optional>
#include <stdexcept>
#include <stop_token>

#include "engine/core/Json.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Task.h"
#include "game/rules/HttpSettings.h"

namespace game::Core {

struct HttpCode {
  static constexpr int Success = 200;
};

// What a service answers. Without a reply text all is empty.
template <class T = JsonValue>
struct Resp {
  int code = 0;
  std::string msg;
  std::optional<T> data;
  FIELDS(code, msg, data)

  bool Successful() const { return code == HttpCode::Success; }
};

// No reply came, or one with an HTTP status that tells of an error.
struct WebRequestError : std::runtime_error {
  WebRequestError(int status, const std::string& error, std::string text)
      : std::runtime_error(error), status(status), text(std::move(text)) {}
  int status;        // 0 without a reply
  std::string text;  // the reply's
};

class Req {
 public:
  static Req Gen(std::string url) { return Req(std::move(url)); }
  // A name that is set again keeps its place. Nothing is escaped.
  Req& AddParam(std::string_view key, std::string_view value) { return Set(params_, key, value); }
  // Takes the place of the settings' header of that name.
  Req& AddHeader(std::string_view key, std::string_view value) { return Set(headers_, key, value); }

  std::string Uri() const;
  const auto& Headers() const { return headers_; }

 private:
  using Pairs = std::vector<std::pair<std::string, std::string>>;
  explicit Req(std::string url) : url_(std::move(url)) {}
  Req& Set(Pairs& pairs, std::string_view key, std::string_view value);

  std::string url_;
  Pairs params_, headers_;
};

// Calls go on when the client is gone. They have no time-out: the network gives up a connection that is dead.
class HttpClient {
 public:
  explicit HttpClient(HttpSettings settings)
      : settings_(std::make_shared<HttpSettings>(std::move(settings))) {}

  Req Request(std::string_view path) const { return Req::Gen(settings_->baseUrl + "/" + std::string(path)); }

  // The body as it came, with the HTTP status as the code.
  Task<Resp<std::string>> Get(Req req, std::stop_token stop = {}) const;
  template <class T>
  Task<Resp<T>> Get(Req req, std::stop_token stop = {}) const {
    return Parse<T>(GetText(settings_, std::move(req), std::move(stop)));
  }
  // The body goes out as JSON, or as it is when it's a text.
  template <class T, class Body>
  Task<Resp<T>> Post(Req req, const Body& body, std::stop_token stop = {}) const {
    if constexpr (std::is_convertible_v<Body, std::string_view>)
      return Parse<T>(PostText(settings_, std::move(req), std::string(body), std::move(stop)));
    else
      return Parse<T>(PostText(settings_, std::move(req), ToJson(body), std::move(stop)));
  }

 private:
  using Settings = std::shared_ptr<const HttpSettings>;
  static Task<std::string> GetText(Settings settings, Req req, std::stop_token stop);
  static Task<std::string> PostText(Settings settings, Req req, std::string body, std::stop_token stop);
  template <class T>
  static Task<Resp<T>> Parse(Task<std::string> text) {
    Resp<T> resp;
    const std::string json = co_await std::move(text);
    if (json.empty()) co_return resp;
    if (std::string error = FromJson(json, resp, "reply"); !error.empty()) throw std::runtime_error(error);
    co_return resp;
  }

  const Settings settings_;
};

// The JSON text with the values of sign-in tokens, verification codes and the like blotted out.
std::string MaskCredentials(std::string_view json);

}  // namespace game::Core
