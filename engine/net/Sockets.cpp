/*
 * Opens websockets and moves them on in Poll(). Connect() makes a Session and a Handle to it; the
 * session gets a connected socket from HttpTransfers, puts it into a Talk, shakes hands for TLS if
 * the address is wss, and then for the websocket. Events wait in the session until Next() takes
 * them. The list, the handle and callbacks under way share the session, which leaves the list once
 * it is Closed. The io_context runs only in Poll() and the destructor, so its callbacks come from
 * there.
 */
#include "engine/net/Sockets.h"

#include <deque>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>

#include "engine/core/Run.h"
#include "engine/net/Curl.h"
#include "engine/net/Talk.h"

namespace engine {

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using boost::system::error_code;

namespace {

// In seconds; how long a good-bye may take.
constexpr double kCloseTimeout = 3;

struct Address {
  bool valid = false, secure = false;
  std::string host, target;
  int port = 0;
};

Address ParseAddress(const std::string& url) {
  CURLU* parser = Curl().curl_url();
  auto part = [&](CURLUPart which) {
    char* text = nullptr;
    // A part that the address lacks leaves the pointer null and gives an empty string.
    Curl().curl_url_get(parser, which, &text, 0);
    std::string result = text ? text : "";
    Curl().curl_free(text);
    return result;
  };
  Address address;
  // The flag lets ws and wss through even where libcurl itself doesn't speak them.
  const bool parsed =
      Curl().curl_url_set(parser, CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME) == CURLUE_OK;
  const std::string scheme = part(CURLUPART_SCHEME), port = part(CURLUPART_PORT),
                    query = part(CURLUPART_QUERY);
  address.secure = scheme == "wss";
  address.valid = parsed && (address.secure || scheme == "ws");
  address.host = part(CURLUPART_HOST);
  address.port = !port.empty() ? std::stoi(port) : address.secure ? 443 : 80;
  address.target = part(CURLUPART_PATH) + (query.empty() ? "" : "?" + query);
  Curl().curl_url_cleanup(parser);
  return address;
}

// OpenSSL takes a range, so the steps must stay in rising order: the first bit that is set gives
// the lowest version, the last one the highest. Tls12 with Tls13 gives 1.2 to 1.3.
void ChooseVersions(SSL* connection, int versions) {
  constexpr std::pair<int, int> steps[] = {{TlsVersion::Tls10, TLS1_VERSION},
                                           {TlsVersion::Tls11, TLS1_1_VERSION},
                                           {TlsVersion::Tls12, TLS1_2_VERSION},
                                           {TlsVersion::Tls13, TLS1_3_VERSION}};
  int lowest = 0, highest = 0;
  for (auto [bit, version] : steps) {
    if (!(versions & bit)) continue;
    if (!lowest) lowest = version;
    highest = version;
  }
  SSL_set_min_proto_version(connection, lowest);
  SSL_set_max_proto_version(connection, highest);
}

}  // namespace

struct Sockets::Loop {
  asio::io_context io{1};
};

// One connection. It lives on after its handle is gone, until the good-bye is said.
class Sockets::Session : public std::enable_shared_from_this<Session> {
 public:
  using State = WebSocket::State;

  Session(std::shared_ptr<Loop> loop, const Clock& clock, WebSocketSettings settings)
      : loop_(std::move(loop)), clock_(clock), settings_(std::move(settings)), started_(clock.RealTime()) {}

  // Needs a shared_ptr to the session already, for shared_from_this(), so the constructor can't do
  // this.
  void Start(HttpTransfers& transfers) {
    address_ = ParseAddress(settings_.url);
    if (!address_.valid) return Fail(CloseCode::Lost, "not a websocket address");
    transfers.Connect(
        address_.host, address_.port,
        [self = shared_from_this()](int socket, const HttpReply& reply) {
          if (socket >= 0)
            self->TakeSocket(socket);
          else
            self->Fail(CloseCode::Lost, reply.errorText);
        },
        stop_.get_token());
  }

  State GetState() const {
    // Comes first, since a session can end before it has a Talk or while its Talk is still
    // connecting.
    if (ended_) return State::Closed;
    return talk_ ? talk_->GetState() : State::Connecting;
  }
  void CheckTime() {
    // Counted from the constructor, so looking up the host, connecting and both handshakes share
    // one openTimeout.
    if (GetState() == State::Connecting && clock_.RealTime() - started_ > settings_.openTimeout)
      Fail(CloseCode::Lost, "not open in time");
    if (talk_) talk_->CheckTime(clock_.RealTime());
  }
  std::optional<WebSocketEvent> Next() {
    if (events_.empty()) return std::nullopt;
    WebSocketEvent event = std::move(events_.front());
    events_.pop_front();
    return event;
  }
  Talk* GetTalk() { return talk_.get(); }
  void Close(int code, std::string_view reason) {
    // Nobody is there yet to say good-bye to, so it ends at once; code 0 is told as NoStatus.
    if (GetState() == State::Connecting)
      End(code ? code : CloseCode::NoStatus, {});
    else if (talk_)
      talk_->Close(code, reason, clock_.RealTime() + kCloseTimeout);
  }
  void Leave() {
    // Set before Close(), so that the events which that causes are dropped too.
    left_ = true;
    events_.clear();
    Close(0, {});
  }
  void Abort() { End(CloseCode::Lost, {}); }

 private:
  void TakeSocket(int descriptor) {
    // asio must be told the protocol of a socket that it didn't open, so the family is read from
    // the socket's own address.
    sockaddr_storage name{};
    socklen_t size = sizeof name;
    getsockname(descriptor, reinterpret_cast<sockaddr*>(&name), &size);
    const auto protocol = name.ss_family == AF_INET6 ? asio::ip::tcp::v6() : asio::ip::tcp::v4();
    talk_ = std::make_shared<Talk>(Wire::Socket(loop_->io, protocol, descriptor));
    if (address_.secure)
      Secure();
    else
      Shake();
  }

  void Secure() {
    asio::ssl::context context(asio::ssl::context::tls_client);
    error_code error;
    // Certificates that are given replace the system's; they aren't added to them.
    if (settings_.certificates.empty())
      context.set_default_verify_paths(error);
    else
      context.add_certificate_authority(asio::buffer(settings_.certificates), error);
    auto& secure = talk_->stream.next_layer().Secure(context);
    // This checks the chain of certificates, the callback below the name. Without the callback a
    // valid certificate for another host would do.
    secure.set_verify_mode(asio::ssl::verify_peer);
    secure.set_verify_callback(asio::ssl::host_name_verification(address_.host));
    if (settings_.tlsVersions) ChooseVersions(secure.native_handle(), settings_.tlsVersions);
    // Names the host in the handshake, so that a server with several can choose the right
    // certificate. It has to be set before the handshake starts.
    SSL_set_tlsext_host_name(secure.native_handle(), address_.host.c_str());
    secure.async_handshake(asio::ssl::stream_base::client, [self = shared_from_this()](error_code error) {
      if (error)
        self->Fail(CloseCode::Tls, error.message());
      else
        self->Shake();
    });
  }

  void Shake() {
    // The headers are copied into the decorator. set() replaces a header of the same name that the
    // library has put there.
    talk_->stream.set_option(
        websocket::stream_base::decorator([headers = settings_.headers](websocket::request_type& request) {
          for (const auto& [name, value] : headers) request.set(name, value);
        }));
    const std::string host = fmt::format("{}:{}", address_.host, address_.port);
    talk_->stream.async_handshake(
        response_, host, address_.target, [self = shared_from_this()](error_code error) {
          // End() breaks off a handshake under way; its outcome has been told by then.
          if (self->ended_) return;
          // A 401 gets a code of its own, so that a refused login can be told from a lost
          // connection.
          if (error == websocket::error::upgrade_declined)
            self->Fail(self->response_.result_int() == 401 ? CloseCode::Refused : CloseCode::Lost,
                       fmt::format("refused with status {}", self->response_.result_int()));
          else if (error)
            self->Fail(CloseCode::Lost, error.message());
          else
            self->talk_->Open([self](WebSocketEvent event) { self->Tell(std::move(event)); });
        });
  }

  void Fail(int code, std::string text) {
    if (ended_) return;
    // Failed goes out before the Closed that End() may add, as nothing should follow Closed.
    Tell({WebSocketEvent::Failed, text});
    End(code, std::move(text));
  }
  // For a socket that isn't open yet, or to end one without a good-bye.
  void End(int code, std::string text) {
    if (ended_) return;
    // If the host is still being connected to, the callback comes later with Cancelled, and Fail()
    // ignores it because ended_ is set.
    stop_.request_stop();
    // Read before Abort(), which may change the state.
    const bool open = talk_ && talk_->GetState() != State::Connecting;
    if (talk_) talk_->Abort();
    if (!open) Tell({WebSocketEvent::Closed, std::move(text), code});
  }
  void Tell(WebSocketEvent event) {
    // Noted even after Leave(), or Poll() would never drop a session whose handle is gone.
    if (event.kind == WebSocketEvent::Closed) ended_ = true;
    if (!left_) events_.push_back(std::move(event));
  }

  const std::shared_ptr<Loop> loop_;  // outlives the stream, also when the network is gone before the handle
  const Clock& clock_;
  const WebSocketSettings settings_;
  Address address_;
  const double started_;
  std::stop_source stop_;  // of the attempt to connect
  std::shared_ptr<Talk> talk_;
  websocket::response_type response_;
  std::deque<WebSocketEvent> events_;
  bool ended_ = false, left_ = false;
};

class Sockets::Handle : public WebSocket {
 public:
  explicit Handle(std::shared_ptr<Session> session) : session_(std::move(session)) {}
  ~Handle() override { session_->Leave(); }
  State GetState() const override { return session_->GetState(); }
  std::optional<WebSocketEvent> Next() override { return session_->Next(); }
  bool Send(std::string_view bytes) override {
    // False as long as there is no Talk; nothing is kept for later.
    return session_->GetTalk() && session_->GetTalk()->Send(bytes);
  }
  bool Ping() override { return session_->GetTalk() && session_->GetTalk()->Ping(); }
  void Close(int code, std::string_view reason) override { session_->Close(code, reason); }

 private:
  const std::shared_ptr<Session> session_;
};

Sockets::Sockets(HttpTransfers& transfers)
    : transfers_(transfers), clock_(Run::Get<Clock>()), loop_(std::make_shared<Loop>()) {}

Sockets::~Sockets() {
  Poll();  // what was sent last still goes out
  for (auto& session : sessions_) session->Abort();
  // Runs the handlers of what was just aborted, so that they let go of their sessions.
  loop_->io.restart();
  loop_->io.poll();
}

std::unique_ptr<WebSocket> Sockets::Connect(WebSocketSettings settings) {
  auto session = std::make_shared<Session>(loop_, clock_, std::move(settings));
  // The handle keeps a session that fails at once, so its events can still be read after the list
  // has dropped it.
  sessions_.push_back(session);
  session->Start(transfers_);
  return std::make_unique<Handle>(std::move(session));
}

void Sockets::Poll() {
  // An io_context that ran out of work counts as stopped, and poll() would do nothing without
  // this.
  loop_->io.restart();
  loop_->io.poll();
  // After the loop has run, so that what has arrived counts before a time limit strikes.
  for (auto& session : sessions_) session->CheckTime();
  std::erase_if(sessions_, [](auto& session) { return session->GetState() == WebSocket::State::Closed; });
}

void Sockets::Count(Network::Traffic& traffic) const {
  for (const auto& session : sessions_) {
    // A session can have closed since the last Poll() and still be listed.
    if (session->GetState() == WebSocket::State::Closed) continue;
    if (session->GetState() == WebSocket::State::Connecting) {
      ++traffic.awaited;
      continue;
    }
    // Neither closed nor connecting means that there is a Talk, so GetTalk() isn't null here.
    ++traffic.sockets;
    traffic.sent += session->GetTalk()->sent;
    traffic.received += session->GetTalk()->received;
  }
}

}  // namespace engine
