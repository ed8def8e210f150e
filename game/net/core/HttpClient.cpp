/*
 * Carries out the GET and POST calls of HttpClient as coroutines. Each merges the headers of the
 * settings and the request, then goes through Send, which turns a failed call or an error status
 * into a WebRequestError. PostText also logs the body with its secrets masked and runs body and
 * reply through the encoder, if the settings have one.
 */
#include "game/net/core/HttpClient.h"

#include <strings.h>

#include "engine/core/Log.h"
#include "engine/net/Network.h"

namespace game::Core {

namespace {

// The settings' headers, then the request's.
std::vector<std::pair<std::string, std::string>> BuildupRequest(const HttpSettings& settings,
                                                                const Req& req) {
  auto headers = settings.headers;
  for (const auto& header : req.Headers()) {
    // Header names are the same whatever their case: a request's "content-type" replaces the
    // settings' "Content-Type" in its place instead of going out beside it.
    const auto same = std::find_if(headers.begin(), headers.end(), [&](const auto& other) {
      return strcasecmp(other.first.c_str(), header.first.c_str()) == 0;
    });
    if (same == headers.end())
      headers.push_back(header);
    else
      *same = header;
  }
  return headers;
}

Task<HttpReply> Send(HttpRequest request, std::stop_token stop) {
  HttpReply reply = co_await Network::Get().Fetch(std::move(request), std::move(stop));
  // Without a reply the status is 0. From 400 on, the reply's body travels in the error, so
  // callers get only replies below 400.
  if (reply.error != HttpError::None) throw WebRequestError(0, reply.errorText, {});
  if (reply.status >= 400)
    throw WebRequestError(reply.status, fmt::format("HTTP status {}", reply.status), std::move(reply.body));
  co_return reply;
}

bool IsSecret(std::string name) {
  for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  // These match anywhere in the name, so "userToken" is masked. "code" must be the whole name, so
  // "errorCode" stays readable.
  for (const char* word : {"token", "credential", "password", "gamecenter"})
    if (name.find(word) != name.npos) return true;
  return name == "code";
}

JsonValue Mask(const JsonValue& value) {
  if (value.IsList()) {
    JsonValue masked(JsonValue::List{});
    for (const JsonValue& item : value.Items()) masked.Add(Mask(item));
    return masked;
  }
  if (!value.IsObject()) return value;
  JsonValue masked(JsonValue::Object{});
  // A secret member is replaced whole, even an object or a list. Null stays, so the log shows that
  // the value was absent.
  for (const auto& [name, member] : value.Members())
    masked.Set(name, IsSecret(name) && !member.IsNull() ? JsonValue("***") : Mask(member));
  return masked;
}

}  // namespace

std::string MaskCredentials(std::string_view json) {
  JsonValue value;
  // FromJson returns an error text, so empty means that it was read.
  return FromJson(json, value).empty() ? ToJson(Mask(value)) : std::string(json);
}

Req& Req::Set(Pairs& pairs, std::string_view key, std::string_view value) {
  for (auto& [known, old] : pairs) {
    // Compared exactly, unlike in BuildupRequest: "a" and "A" are two entries.
    if (known != key) continue;
    old = value;
    return *this;
  }
  pairs.emplace_back(key, value);
  return *this;
}

std::string Req::Uri() const {
  std::string uri = url_;
  // The first pair is known by its address, so key must stay a reference into params_. a=1 and b=2
  // give "?a=1&b=2"; without pairs the URL stays as it is.
  for (const auto& [key, value] : params_) uri += (&key == &params_[0].first ? "?" : "&") + key + "=" + value;
  return uri;
}

Task<Resp<std::string>> HttpClient::Get(Req req, std::stop_token stop) const {
  // The coroutine holds the settings itself, as the call may outlast the client.
  const Settings settings = settings_;
  HttpReply reply = co_await Send({.url = req.Uri(), .headers = BuildupRequest(*settings, req)}, stop);
  co_return {reply.status, {}, std::move(reply.body)};
}

Task<std::string> HttpClient::GetText(Settings settings, Req req, std::stop_token stop) {
  co_return (co_await Send({.url = req.Uri(), .headers = BuildupRequest(*settings, req)}, stop)).body;
}

Task<std::string> HttpClient::PostText(Settings settings, Req req, std::string body, std::stop_token stop) {
  // Logged before encoding, while the body can still be read and masked.
  if (settings->logBodies) LogInfo("vantor log -> [http]: {}", MaskCredentials(body));
  const auto encoder = settings->encoder;
  if (encoder) body = encoder->Encode(body).value_or(body);
  // Must come before BuildupRequest, which then puts it in place of the settings' header.
  req.AddHeader("Content-Type", "application/json");
  HttpReply reply = co_await Send({.url = req.Uri(),
                                   .method = "POST",
                                   .headers = BuildupRequest(*settings, req),
                                   .body = std::move(body)},
                                  stop);
  // A reply that can't be decoded is passed on as it came.
  if (encoder) reply.body = encoder->Decode(reply.body).value_or(reply.body);
  co_return std::move(reply.body);
}

}  // namespace game::Core
