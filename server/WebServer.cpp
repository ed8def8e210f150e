#include "server/WebServer.h"

#include <chrono>
#include <deque>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/http.hpp>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/net/Talk.h"

namespace server {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using boost::system::error_code;
using engine::Talk;
using engine::WebSocketEvent;
using Tcp = asio::ip::tcp;

namespace {

// A page of another site, open in a browser on this machine, reaches the server as well: by the address, or
// by a name of its own that leads here.
bool IsFromAnotherSite(const Request& request) {
  const std::string &host = request.Header("host"), &origin = request.Header("origin");
  const std::string name = host.substr(0, host.rfind(':'));
  const bool isHere = name == "127.0.0.1" || name == "localhost";
  return !isHere || (!origin.empty() && !origin.ends_with("//" + host));
}

}  // namespace

struct WebServer::Parts {
  const Routes& routes;
  const engine::Clock& clock = engine::Run::Get<engine::Clock>();
  asio::io_context io{1};
  std::optional<asio::ssl::context> tls;
  Tcp::acceptor acceptor{io};
  Tcp::endpoint endpoint;
  std::vector<std::weak_ptr<Connection>> connections;
  struct Delayed {
    double due;
    std::function<void()> action;
  };
  std::deque<Delayed> later;
  double polled = clock.RealTime();
  std::optional<double> full;  // since when there has been no room for one more

  void Accept(WebServer& server);
};

// One connection: any number of requests, then perhaps a websocket.
class WebServer::Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(WebServer& server, Tcp::socket socket)
      : server_(server), talk_(std::make_shared<Talk>(std::move(socket), &server.faults.budget)) {
    talk_->stream.read_message_max(kLongestMessage);
  }

  void Start() {
    if (!server_.parts_->tls) return ReadRequest();
    auto& secure = talk_->stream.next_layer().Secure(*server_.parts_->tls);
    secure.async_handshake(asio::ssl::stream_base::server, [self = shared_from_this()](error_code error) {
      if (!error) self->ReadRequest();
    });
  }

  void Send(std::string_view bytes) {
    Faults& faults = server_.faults;
    if (faults.lose > 0) {
      --faults.lose;
    } else {
      Later([self = shared_from_this(), bytes = std::string(bytes)] {
        // A clogged connection is cut in the next poll and not here, as it may be the one that is being
        // served.
        self->isClogged_ |= self->talk_->Unsent() > kMostUnsent;
        if (!self->isClogged_) self->talk_->Send(bytes);
      });
    }
  }
  void Close(int code) {
    Later([self = shared_from_this(), code] {
      self->talk_->Close(code, {}, self->server_.parts_->clock.RealTime() + 3);
    });
  }
  void Abort() {
    awaited_ = false;
    if (talk_->GetState() == Talk::State::Connecting) {
      error_code ignored;
      talk_->stream.next_layer().next_layer().close(ignored);
    }
    talk_->Abort();
  }

  const Talk& GetTalk() const { return *talk_; }
  // Whether somebody still waits for the reply.
  bool IsAwaited() {
    char byte;
    if (awaited_ &&
        recv(talk_->stream.next_layer().next_layer().native_handle(), &byte, 1, MSG_PEEK | MSG_DONTWAIT) == 0)
      Abort();
    return awaited_;
  }
  // Ends a connection that asks for nothing, so that it keeps nobody out.
  void MakeWay() {
    if (!visit_ && !awaited_ && silence_ >= 1) Abort();
  }
  void CheckTime(double now, double passed) {
    talk_->CheckTime(now);
    if (std::exchange(heard_, talk_->received) != talk_->received) silence_ = 0;
    const bool wasIdle = silence_ > kLongestIdle;
    silence_ += passed;
    if (isClogged_ || silence_ > kLongestSilence) return Abort();
    // A client that only listens still answers a ping.
    if (!wasIdle && silence_ > kLongestIdle && !awaited_ && !talk_->Ping()) Abort();
  }

 private:
  void ReadRequest() {
    request_ = {};
    const auto take = [self = shared_from_this()](error_code error, size_t) {
      if (!error) self->TakeRequest();
    };
    http::async_read(talk_->stream.next_layer(), buffer_, request_, take);
  }

  void TakeRequest() {
    awaited_ = true;
    silence_ = 0;
    Request request = ParseTarget({request_.target().data(), request_.target().size()});
    request.method = std::string(request_.method_string());
    for (const auto& field : request_) {
      std::string name(field.name_string());
      std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
      request.headers[std::move(name)] = std::string(field.value());
    }
    request.body = std::move(request_.body());
    if (IsFromAnotherSite(request)) return Answer({403, "refused", "text/plain"});
    if (beast::websocket::is_upgrade(request_)) {
      visit_ = Admit(request);
      if (visit_) return Later([self = shared_from_this()] { self->OpenSocket(); });
      const bool isKnown = server_.parts_->routes.doors.contains(request.path);
      return Answer({isKnown ? 401 : 404, "refused", "text/plain"});
    }
    Answer(server_.parts_->routes.Answer(request));
  }

  std::unique_ptr<Visit> Admit(const Request& request);

  void Answer(Reply reply) {
    response_ = {};
    response_.result(static_cast<unsigned>(reply.status));
    response_.set(http::field::content_type, reply.type);
    response_.body() = std::move(reply.body);
    response_.keep_alive(request_.keep_alive());
    response_.prepare_payload();
    Later([self = shared_from_this()] {
      http::async_write(self->talk_->stream.next_layer(), self->response_, [self](error_code error, size_t) {
        if (error || self->talk_->stream.next_layer().IsSilent()) return;
        self->awaited_ = false;
        if (self->response_.keep_alive()) return self->ReadRequest();
        self->Abort();
      });
    });
  }

  void OpenSocket() {
    talk_->stream.async_accept(request_, [self = shared_from_this()](error_code error) {
      if (error || self->talk_->stream.next_layer().IsSilent()) return;
      self->awaited_ = false;
      self->talk_->Open([self](WebSocketEvent event) { self->Handle(std::move(event)); });
    });
  }
  void Handle(WebSocketEvent event) {
    if (event.kind == WebSocketEvent::Opened) visit_->Opened();
    if (event.kind == WebSocketEvent::Binary && !isClogged_ && !server_.faults.deaf)
      visit_->Received(event.data);
    if (event.kind == WebSocketEvent::Closed) visit_.reset();
  }

  void Later(std::function<void()> action) {
    Parts& parts = *server_.parts_;
    if (server_.faults.delay <= 0 && parts.later.empty()) return action();
    const double due = parts.clock.RealTime() + server_.faults.delay;
    parts.later.push_back(
        {parts.later.empty() ? due : std::max(due, parts.later.back().due), std::move(action)});
  }

  WebServer& server_;
  const std::shared_ptr<Talk> talk_;
  beast::flat_buffer buffer_;
  http::request<http::string_body> request_;
  http::response<http::string_body> response_;
  std::unique_ptr<Visit> visit_;
  bool awaited_ = false;  // a request came, and its reply isn't out
  bool isClogged_ = false;
  double silence_ = 0;  // seconds
  int64_t heard_ = 0;   // frames
};

// What visits hold of a connection, so that they don't keep it alive.
class WebServer::Line : public Peer {
 public:
  explicit Line(std::weak_ptr<Connection> connection) : connection_(std::move(connection)) {}
  void Send(std::string_view bytes) override {
    if (const auto connection = connection_.lock()) connection->Send(bytes);
  }
  void Close(int code) override {
    if (const auto connection = connection_.lock()) connection->Close(code);
  }

 private:
  const std::weak_ptr<Connection> connection_;
};

std::unique_ptr<Visit> WebServer::Connection::Admit(const Request& request) {
  return server_.parts_->routes.Admit(request, std::make_shared<Line>(weak_from_this()));
}

WebServer::WebServer(const Routes& routes, int port, Identity identity) : parts_(new Parts{routes}) {
  if (!identity.certificate.empty()) {
    parts_->tls.emplace(asio::ssl::context::tls_server);
    parts_->tls->use_certificate_chain(asio::buffer(identity.certificate));
    parts_->tls->use_private_key(asio::buffer(identity.key), asio::ssl::context::pem);
  }
  parts_->endpoint = {asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)};
  Start();
}

WebServer::~WebServer() {
  Stop();
  parts_->later.clear();
  parts_->io.restart();
  parts_->io.poll();
}

int WebServer::Port() const { return parts_->endpoint.port(); }

std::string WebServer::Url(std::string_view path, std::string_view scheme) const {
  return fmt::format("{}{}://127.0.0.1:{}{}", scheme, parts_->tls ? "s" : "", Port(), path);
}

void WebServer::Start() {
  if (parts_->acceptor.is_open()) return;
  parts_->full.reset();
  parts_->acceptor.open(Tcp::v4());
  parts_->acceptor.set_option(Tcp::acceptor::reuse_address(true));
  parts_->acceptor.bind(parts_->endpoint);
  parts_->acceptor.listen();
  parts_->endpoint = parts_->acceptor.local_endpoint();
  parts_->Accept(*this);
}

void WebServer::Parts::Accept(WebServer& server) {
  acceptor.async_accept([this, &server](error_code error, Tcp::socket socket) {
    if (error == asio::error::operation_aborted) return;
    if (error) {
      full = clock.RealTime();  // Poll goes on
      return;
    }
    error_code ignored;
    socket.set_option(Tcp::no_delay(true), ignored);
    auto connection = std::make_shared<Connection>(server, std::move(socket));
    connections.push_back(connection);
    connection->Start();
    Accept(server);
  });
}

void WebServer::Poll() {
  constexpr int kMostAtOnce = 1000;
  parts_->io.restart();
  // Not until nothing is left: a client that floods would stop the server's clock.
  for (int done = 0; done < kMostAtOnce && parts_->io.poll_one() > 0;) ++done;
  const double now = parts_->clock.RealTime();
  // Nobody was silent while the machine slept.
  const double passed = std::min(now - std::exchange(parts_->polled, now), 1.0);
  while (!parts_->later.empty() && parts_->later.front().due <= now) {
    const auto action = std::move(parts_->later.front().action);
    parts_->later.pop_front();
    action();
  }
  std::erase_if(parts_->connections, [](auto& connection) { return connection.expired(); });
  constexpr double kPause = 0.1;
  const bool isFull = parts_->full && now >= *parts_->full + kPause;
  for (auto& weak : parts_->connections) {
    const auto connection = weak.lock();
    if (!connection) continue;
    connection->CheckTime(now, passed);
    if (isFull) connection->MakeWay();
  }
  if (isFull && parts_->acceptor.is_open()) {
    parts_->full.reset();
    parts_->Accept(*this);
  }
}

void WebServer::Wait(double seconds) {
  parts_->io.restart();
  parts_->io.run_one_for(std::chrono::milliseconds(static_cast<int>(seconds * 1000)));
  Poll();
}

void WebServer::Cut() {
  for (auto& weak : parts_->connections)
    if (auto connection = weak.lock()) connection->Abort();
}

void WebServer::Stop() {
  error_code ignored;
  parts_->acceptor.close(ignored);
  Cut();
}

void WebServer::SendAll(std::string_view bytes) {
  for (auto& weak : parts_->connections)
    if (auto connection = weak.lock()) connection->Send(bytes);
}

void WebServer::Settle(engine::Network& client) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
  do {
    client.Poll();
    Poll();
    if (std::chrono::steady_clock::now() > end)
      throw std::runtime_error("client and server don't come to rest");
  } while (!IsQuiet(client.GetTraffic()));
}

bool WebServer::IsQuiet(const engine::Network::Traffic& client) const {
  engine::Network::Traffic own;
  for (auto& weak : parts_->connections) {
    const auto connection = weak.lock();
    if (!connection) continue;
    if (connection->IsAwaited()) ++own.awaited;
    const auto state = connection->GetTalk().GetState();
    if (state != Talk::State::Open && state != Talk::State::Closing) continue;
    ++own.sockets;
    own.sent += connection->GetTalk().sent;
    own.received += connection->GetTalk().received;
  }
  return own.sockets == client.sockets && own.awaited == client.awaited && own.sent == client.received &&
         own.received == client.sent;
}

}  // namespace server
