/*
 * Keeps one web socket alive and passes what it brings to the owner's callbacks. Open() starts a
 * Listen() loop that reads events once a frame and sends pings; HandleEvent() turns the events
 * into states and queued messages, which wait for DispatchMessageQueue(). Every attempt reports
 * its outcome through connected_, on which Reconnect() waits before it tries again. Two stop
 * scopes divide the work: listening_ ends the loop of one socket, stop_ ends the waiting of the
 * whole client.
 */
#include "game/net/ConnClient.h"

#include <stdexcept>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/Url.h"
#include "engine/net/Network.h"

namespace game {

namespace {

constexpr int kMostSilentPings = 3;  // that may remain without an answer

constexpr const char* kStateNames[] = {"None",         "Connecting",      "Open", "Closing", "Closed",
                                       "Reconnecting", "MuteReconnecting"};

// The table covers 1000 to 1011: 1002 gives ProtocolError, while 1012 comes back as its digits.
std::string CodeName(int code) {
  constexpr const char* kNames[] = {"Normal",          "Away",     "ProtocolError",      "UnsupportedData",
                                    "Undefined",       "NoStatus", "Abnormal",           "InvalidData",
                                    "PolicyViolation", "TooBig",   "MandatoryExtension", "ServerError"};
  if (code == CloseCode::Tls) return "TlsHandshakeFailure";
  if (code < 1000 || code >= 1000 + static_cast<int>(std::size(kNames))) return std::to_string(code);
  return kNames[code - 1000];
}

// A known name keeps its place and gets the new value; a new one goes to the end. So no name
// appears twice.
void Set(UrlParams& params, const std::string& name, std::string value) {
  for (auto& [known, old] : params) {
    if (known != name) continue;
    old = std::move(value);
    return;
  }
  params.emplace_back(name, std::move(value));
}

}  // namespace

std::unique_ptr<ConnClient> ConnClient::Conn(ConnConfig config, Callbacks callbacks) {
  std::unique_ptr<ConnClient> client(new ConnClient(std::move(config), std::move(callbacks)));
  // When the device is offline, Open() closes at once, so onError and onClosed may run before the
  // caller has the client in hand.
  client->Open(ConnExtension::AddParams(client->connConfig_.url, client->connConfig_.param));
  return client;
}

void ConnClient::Open(const std::string& url) {
  // Whoever still waits for an answer can't get it over the new connection and runs into the
  // timeout.
  awaitEvents_.clear();
  connected_ = {};
  // The old loop has to end before websocket_ changes, or two loops would read the new socket.
  listening_.Stop();
  if (!Network::Get().isOnline) {
    websocket_ = nullptr;
    return HandleClose(CloseCode::Lost);
  }
  websocket_ = Network::Get().Connect(
      {.url = url,
       .headers = {{"Cookie", "Basic-Info=" + connConfig_.basicInfo}, {"appId", connConfig_.appId}}});
  Forget(Listen(listening_.Token()));
}

Task<> ConnClient::Listen(std::stop_token stop) {
  const Clock& clock = Run::Get<Clock>();
  for (;;) {
    co_await NextFrame(stop);
    // The stop is checked before each event, because a callback may have called Close(), which
    // leaves websocket_ null.
    while (auto event = stop.stop_requested() ? std::nullopt : websocket_->Next()) {
      silentPings_ = 0;
      // A callback that throws costs only its own event; the loop goes on.
      Guard([&] { HandleEvent(std::move(*event)); },
            [](const Failure& failure) { LogError("the connection to the social server: {}", failure); });
    }
    if (stop.stop_requested() || state_ != ConnStates::Open || clock.RealTime() < nextPing_) continue;
    nextPing_ = clock.RealTime() + connConfig_.pingInterval / 1000.0;
    websocket_->Ping();
    // The fourth ping without a sign of life is one too many: at 10 seconds apart, a line that
    // falls silent on opening is given up after about 40.
    if (++silentPings_ <= kMostSilentPings) continue;
    LogWarning("the connection to the social server has died without a word");
    // Stopped before HandleClose(), whose callbacks might open a new connection: a later stop
    // would hit that one's loop.
    listening_.Stop();
    websocket_ = nullptr;
    HandleClose(CloseCode::Lost);
  }
}

void ConnClient::HandleEvent(WebSocketEvent event) {
  if (event.kind == WebSocketEvent::Opened) {
    // Set before onConned, so that the owner can already send from there.
    state_ = ConnStates::Open;
    nextPing_ = Run::Get<Clock>().RealTime() + connConfig_.pingInterval / 1000.0;
    if (callbacks_.onConned) callbacks_.onConned();
    connected_.SetResult(true);
  } else if (event.kind == WebSocketEvent::Binary) {
    messages_.push_back(std::move(event.data));
  } else if (event.kind == WebSocketEvent::Failed) {
    if (callbacks_.onError) callbacks_.onError(event.data);
  } else if (event.kind == WebSocketEvent::Closed) {
    HandleClose(event.code);
  }
}

void ConnClient::HandleClose(int code) {
  // The old state tells whether this was a mute attempt, so it is read as it is replaced. Once
  // such an attempt has opened, the state is Open, and a later loss is reported as usual.
  const bool mute = std::exchange(state_, ConnStates::Closed) == ConnStates::MuteReconnecting;
  if (!mute) {
    if (code != CloseCode::Normal && callbacks_.onError) callbacks_.onError(CodeName(code));
    if (callbacks_.onClosed) callbacks_.onClosed(code);
  }
  connected_.SetResult(false);
}

void ConnClient::DispatchMessageQueue() {
  // The queue is emptied first: whatever arrives during a callback waits for the next call and
  // doesn't disturb this loop.
  for (const std::string& message : std::exchange(messages_, {}))
    if (callbacks_.onMessage) callbacks_.onMessage(message);
}

void ConnClient::Send(std::string_view bytes) {
  if (state_ != ConnStates::Open)
    return LogWarning("You are trying to send message when connection is not open, state: {}",
                      kStateNames[static_cast<int>(state_)]);
  websocket_->Send(bytes);
}

Task<std::optional<std::string>> ConnClient::AwaitSend(std::string event, std::string bytes, double timeout) {
  if (state_ != ConnStates::Open) co_return std::nullopt;
  auto answer = std::make_shared<TaskSource<std::string>>();
  // Registered before sending, so that no answer can come too early to be matched.
  awaitEvents_[event] = answer;
  Send(bytes);
  const std::stop_token stop = stop_.Token();
  const auto result = co_await WhenAny(answer->Get(stop), Delay(timeout, stop));
  // A later request for the same event may have taken the entry over; only one's own is removed.
  if (const auto waiting = awaitEvents_.find(event);
      waiting != awaitEvents_.end() && waiting->second == answer)
    awaitEvents_.erase(waiting);
  co_return result;
}

void ConnClient::PushAwait(const std::string& event, const std::string& bytes) {
  // Taken out before the result is set, so a waiter that asks again at once doesn't lose its new
  // entry.
  if (const auto waiting = awaitEvents_.extract(event)) waiting.mapped()->SetResult(bytes);
}

void ConnClient::Close() {
  if (state_ != ConnStates::Closing && state_ != ConnStates::Closed) {
    state_ = ConnStates::Closing;
    listening_.Stop();
    websocket_ = nullptr;
    // Frees a Reconnect() that waits for its attempt. The state stays Closing, so it returns
    // false.
    connected_.SetResult(false);
  }
  stop_.Stop();  // a reconnect between two attempts, too
}

Task<bool> ConnClient::Reconnect(int maxRetryTimes, bool mute) {
  // A call during another's attempts starts no second loop.
  if (state_ == ConnStates::Open || state_ == ConnStates::Reconnecting ||
      state_ == ConnStates::MuteReconnecting)
    co_return true;
  UrlParams params = connConfig_.param;
  Set(params, "reconnect", "1");
  const std::string url = ConnExtension::AddParams(connConfig_.url, params);
  const std::stop_token stop = stop_.Token();
  float wait = connConfig_.defaultWaitTime;
  for (int attempt = 1;; ++attempt) {
    LogInfo("Reconnect......{}", attempt);
    // Set anew for each attempt, since a failed one has left Closed behind.
    state_ = mute ? ConnStates::MuteReconnecting : ConnStates::Reconnecting;
    Open(url);
    if (co_await connected_.Get({}) || attempt >= maxRetryTimes || stop.stop_requested()) break;
    try {
      co_await Delay(wait, stop);
    } catch (const Cancelled&) {
      break;
    }
    // With the default settings the pauses are 3, 3, 8 and 18 seconds: the first step is
    // multiplied by zero.
    wait += connConfig_.nextWaitTimeStep * static_cast<float>(attempt - 1);
  }
  co_return state_ == ConnStates::Open;
}

std::string ConnExtension::AddParams(const std::string& url, const UrlParams& params) {
  if (params.empty()) return url;
  // Without a question mark this is the whole length, and the query below is empty. For x?a=1&b=2
  // with b=3 and c=4 the result is x?a=1&b=3&c=4.
  const size_t mark = std::min(url.find('?'), url.size());
  UrlParams all = ParseQueryString(std::string_view(url).substr(std::min(mark + 1, url.size())));
  for (const auto& [name, value] : params) Set(all, name, value);
  return url.substr(0, mark) + "?" + ToQueryString(all);
}

UrlParams ConnExtension::ParseQueryString(std::string_view query) {
  UrlParams params;
  while (!query.empty()) {
    const std::string_view piece = query.substr(0, query.find('&'));
    query.remove_prefix(std::min(piece.size() + 1, query.size()));
    const size_t equals = piece.find('=');
    // A piece without an equals sign is left out, and so are empty ones.
    if (equals == piece.npos) continue;
    const std::string name = UrlDecode(piece.substr(0, equals));
    // Compared after decoding, so a and %61 count as the same name.
    if (std::ranges::any_of(params, [&](const auto& param) { return param.first == name; }))
      throw std::invalid_argument("the address names " + name + " twice");
    const std::string_view value = piece.substr(equals + 1);
    params.emplace_back(name, UrlDecode(value.substr(0, value.find('='))));
  }
  return params;
}

std::string ConnExtension::ToQueryString(const UrlParams& params) {
  std::string query;
  for (const auto& [name, value] : params)
    query += (query.empty() ? "" : "&") + UrlEncode(name) + "=" + UrlEncode(value);
  return query;
}

}  // namespace game
