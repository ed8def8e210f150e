/*
 * Serves HTTP requests and websockets on the thread that calls Poll(). An accepted connection
 * reads a request, queues it with Turns under its asker and, when the turn comes, replies or
 * becomes a websocket, whose messages wait for turns likewise. Parts holds connections only
 * weakly: the handlers of whatever is under way keep them alive. Replies and messages go out
 * through Later(), which can delay them but keeps their order. Poll() also applies the limits on
 * silence and held bytes, and takes up accepting again after a failure.
 */
#include "server/WebServer.h"

#include <chrono>
#include <deque>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/http.hpp>

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/net/Talk.h"
#include "server/Turns.h"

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
  // With the host "localhost:80" the name is "localhost", and an origin has to end with
  // "//localhost:80", so that a page from another port is refused, too. A request without an
  // origin passes on its host alone.
  const std::string &host = request.Header("host"), &origin = request.Header("origin");
  const std::string name = host.substr(0, host.rfind(':'));
  const bool isHere = name == "127.0.0.1" || name == "localhost";
  return !isHere || (!origin.empty() && !origin.ends_with("//" + host));
}

// One household can have any number of the newer addresses. The older ones are written as newer ones, too.
std::string Household(const std::string& address) {
  error_code error;
  const auto parsed = asio::ip::make_address(address, error);
  // Text that is no address still serves as a name for Turns, but is cut to 64 characters, since a
  // client may have written it.
  if (error || parsed.is_v4()) return address.substr(0, 64);
  if (parsed.to_v6().is_v4_mapped())
    return asio::ip::make_address_v4(asio::ip::v4_mapped, parsed.to_v6()).to_string();
  auto bytes = parsed.to_v6().to_bytes();
  // The last 8 of the 16 bytes become zero, so addresses that differ only there share one asker.
  std::fill(bytes.begin() + bytes.size() / 2, bytes.end(), 0);
  return asio::ip::address_v6(bytes).to_string();
}

}  // namespace

struct WebServer::Parts {
  const Routes& routes;
  const engine::Clock& clock = engine::Run::Get<engine::Clock>();
  // Declared before the sockets, so that it is destroyed after them: they need it to the end.
  asio::io_context io{1};
  std::optional<asio::ssl::context> tls;
  // Never listens. Keeps the port while the acceptor is closed, or clients would meet whoever has got it
  // then.
  Tcp::socket place{io};
  Tcp::acceptor acceptor{io};
  Tcp::endpoint endpoint;
  std::vector<std::weak_ptr<Connection>> connections;
  struct Delayed {
    double due;
    std::function<void()> action;
  };
  // Ordered by due time, which Later() sees to, so Poll() need only look at the front.
  std::deque<Delayed> later;
  double polled = clock.RealTime();
  std::optional<double> full;  // since when there has been no room for one more
  Turns turns;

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
    // The handler holds the connection. When the handshake fails nothing else is started, and the
    // connection goes with its last handler.
    secure.async_handshake(asio::ssl::stream_base::server, [self = shared_from_this()](error_code error) {
      if (!error) self->ReadRequest();
    });
  }

  void Send(std::string_view bytes) {
    Faults& faults = server_.faults;
    if (faults.lose > 0) {
      --faults.lose;
    } else {
      // The bytes are copied, as the caller's may be gone when a delayed action runs.
      Later([self = shared_from_this(), bytes = std::string(bytes)] { self->talk_->Send(bytes); });
    }
  }
  void Close(int code) {
    Later([self = shared_from_this(), code] {
      self->talk_->Close(code, {}, self->server_.parts_->clock.RealTime() + 3);
    });
  }
  void Abort() {
    // Turns that are still queued look at this and at the visit, and do nothing when both are
    // gone.
    awaited_ = false;
    message_.reset();
    // The swap gives the memory back; clear() may keep the capacity.
    std::string().swap(request_.body());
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
    // MSG_PEEK leaves the byte for the next read and MSG_DONTWAIT returns at once. Only 0 means
    // that the other end has closed; -1, when nothing has come yet, changes nothing.
    if (awaited_ &&
        recv(talk_->stream.next_layer().next_layer().native_handle(), &byte, 1, MSG_PEEK | MSG_DONTWAIT) == 0)
      Abort();
    return awaited_;
  }
  // Ends a connection that asks for nothing, so that it keeps nobody out.
  void MakeWay() {
    // A new connection has at least a second to ask for something before it must go.
    if (!visit_ && !awaited_ && silence_ >= 1) Abort();
  }
  const Turns::Asker* Asker() const { return asker_.get(); }
  // Bytes that wait for the other end.
  size_t Held() const {
    // The body grows inside the parser while it comes in and lies in request_ afterwards, so only
    // one of them is counted.
    return talk_->Held() + (message_ ? message_->size() : 0) + buffer_.size() + reply_.body.size() +
           (parser_ ? parser_->get() : request_).body().size();
  }
  void CheckTime(double now, double passed) {
    talk_->CheckTime(now);
    // Takes back the Pause() of Handle(), once the message has been served and the client has read
    // enough of what it was sent.
    if (!message_ && talk_->Unsent() <= kMostUnread) talk_->ReadOn();
    if (std::exchange(heard_, talk_->received) != talk_->received) silence_ = 0;
    // The ping goes out only in the check where the silence passes 60 seconds: 59.9 and 0.2 more
    // make 60.1, and from then on wasIdle is true until a frame or a request sets the silence
    // back.
    const bool wasIdle = silence_ > kLongestIdle;
    silence_ += passed;
    if (silence_ > kLongestSilence) return Abort();
    // A client that only listens still answers a ping.
    if (!wasIdle && silence_ > kLongestIdle && !awaited_ && !talk_->Ping()) Abort();
  }

 private:
  void ReadRequest() {
    // A parser is good for one message only, so each request gets a new one. The buffer stays, as
    // it may already hold the start of the next request.
    parser_.emplace();
    const auto readBody = [self = shared_from_this()](error_code error, size_t) {
      if (error) return;
      // Known before the body is read, so that its bytes count for this asker while they come in.
      self->address_ = self->Address();
      self->asker_ = self->server_.parts_->turns.Of(self->address_);
      http::async_read(self->talk_->stream.next_layer(), self->buffer_, *self->parser_,
                       [self](error_code error, size_t) {
                         if (!error) self->TakeRequest();
                       });
    };
    http::async_read_header(talk_->stream.next_layer(), buffer_, *parser_, readBody);
  }

  std::string Address() const {
    // The proxy's word comes last, behind whatever the client says of itself, there or in lines before.
    const auto [first, end] = parser_->get().equal_range("X-Forwarded-For");
    if (server_.isBehindProxy && first != end) {
      // "a, b" gives "b". With a single entry find_last_of finds nothing, and npos + 1 is 0: the
      // whole text.
      const std::string all(std::prev(end)->value());
      return Household(all.substr(all.find_last_of(", ") + 1));
    }
    // When the client has already gone this gives the address of an empty endpoint instead of
    // throwing.
    error_code ignored;
    return talk_->stream.next_layer().next_layer().remote_endpoint(ignored).address().to_string();
  }

  void TakeRequest() {
    // Has to be set before the turn is queued, which otherwise would take the connection for
    // ended.
    awaited_ = true;
    silence_ = 0;
    request_ = parser_->release();
    parser_.reset();
    // A bare `this` is enough, because AwaitTurn() holds the connection for as long as the
    // function.
    AwaitTurn([this] { AnswerRequest(); });
  }

  // Whatever goes wrong for one ends with their connection.
  void AwaitTurn(std::function<void()> serve) {
    server_.parts_->turns.Add(asker_, [self = shared_from_this(), serve = std::move(serve)] {
      if (!self->awaited_ && !self->visit_) return;  // it has ended meanwhile
      const bool isDone = engine::Guard(
          serve, [](const engine::Failure& failure) { engine::LogError("a connection: {}", failure); });
      if (!isDone) self->Abort();
    });
  }

  void AnswerRequest() {
    Request request = ParseTarget({request_.target().data(), request_.target().size()});
    request.method = std::string(request_.method_string());
    for (const auto& field : request_) {
      std::string name(field.name_string());
      // Header names ignore case, and the lookups use small letters. The unsigned char matters:
      // tolower is undefined for negative values.
      std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
      request.headers[std::move(name)] = std::string(field.value());
    }
    // Only the body moves out. The head in request_ is still needed for the reply and for the
    // websocket's handshake.
    request.body = std::move(request_.body());
    request.address = address_;
    // Comes before both the doors and the routes, so that neither sees such a request.
    if (IsFromAnotherSite(request)) return Answer({403, "refused", "text/plain"});
    if (beast::websocket::is_upgrade(request_)) {
      visit_ = Admit(request);
      if (visit_) {
        // From here on the player is charged instead of the address, so several connections of one
        // player share one account.
        asker_ = server_.parts_->turns.Of(fmt::format("player {}", visit_->Who()));
        return Later([self = shared_from_this()] { self->OpenSocket(); });
      }
      // 401 when there is a door at that path that let nobody in, 404 when there is none.
      const bool isKnown = server_.parts_->routes.doors.contains(request.path);
      return Answer({isKnown ? 401 : 404, "refused", "text/plain"});
    }
    Answer(server_.parts_->routes.Answer(request));
  }

  std::unique_ptr<Visit> Admit(const Request& request);

  void Answer(Reply reply) {
    reply_ = std::move(reply);
    // Head and body go out separately, so the body needs no copy. Both stay in members, because
    // the writes go on after this method has returned.
    response_ = {};
    response_.result(static_cast<unsigned>(reply_.status));
    response_.set(http::field::content_type, reply_.type);
    response_.keep_alive(request_.keep_alive());
    // Set by hand, since an empty_body knows nothing of the bytes that follow. A HEAD request gets
    // this length, too, but no bytes.
    response_.content_length(reply_.Bytes().size());
    Later([self = shared_from_this()] {
      http::async_write(self->talk_->stream.next_layer(), self->response_, [self](error_code error, size_t) {
        const bool isAll = error || self->request_.method() == http::verb::head;
        const std::string_view bytes = isAll ? std::string_view() : self->reply_.Bytes();
        asio::async_write(self->talk_->stream.next_layer(), asio::buffer(bytes),
                          [self, error](error_code later, size_t) { self->EndReply(error ? error : later); });
      });
    });
  }
  void EndReply(error_code error) {
    reply_ = {};
    // awaited_ stays set, as the client hasn't got its whole reply.
    if (error || talk_->stream.next_layer().IsSilent()) return;
    awaited_ = false;
    if (response_.keep_alive()) return ReadRequest();
    Abort();
  }

  void OpenSocket() {
    // request_ must stay as it is until the handshake is over.
    talk_->stream.async_accept(request_, [self = shared_from_this()](error_code error) {
      if (error || self->talk_->stream.next_layer().IsSilent()) return;
      self->awaited_ = false;
      self->talk_->Open([self](WebSocketEvent event) { self->Handle(std::move(event)); });
    });
  }
  void Handle(WebSocketEvent event) {
    if (event.kind == WebSocketEvent::Closed) return visit_.reset();
    const bool isOpening = event.kind == WebSocketEvent::Opened;
    if (!isOpening && (event.kind != WebSocketEvent::Binary || server_.faults.deaf)) return;
    // Only one message fits into message_, and another would replace it before its turn.
    // CheckTime() reads on later.
    talk_->Pause();
    message_ = std::move(event.data);
    AwaitTurn([this, isOpening] {
      // Emptied before the visit gets it, so that it no longer counts as waiting or held.
      const std::string bytes = std::exchange(message_, {}).value();
      isOpening ? visit_->Opened() : visit_->Received(bytes);
    });
  }

  void Later(std::function<void()> action) {
    Parts& parts = *server_.parts_;
    // While anything waits the new action has to wait as well, or it would overtake. One queued at
    // 9 with a delay of 2 is due at 11; if the delay then ends, one queued at 10 is also due at
    // 11, behind it.
    if (server_.faults.delay <= 0 && parts.later.empty()) return action();
    const double due = parts.clock.RealTime() + server_.faults.delay;
    parts.later.push_back(
        {parts.later.empty() ? due : std::max(due, parts.later.back().due), std::move(action)});
  }

  WebServer& server_;
  const std::shared_ptr<Talk> talk_;
  beast::flat_buffer buffer_;
  std::optional<http::request_parser<http::string_body>> parser_;  // while a request comes in
  http::request<http::string_body> request_;
  http::response<http::empty_body> response_;  // its head
  Reply reply_;
  std::string address_;
  std::shared_ptr<Turns::Asker> asker_;  // at that address, and then the player
  std::unique_ptr<Visit> visit_;
  bool awaited_ = false;                // a request came, and its reply isn't out
  std::optional<std::string> message_;  // one that waits for its turn; empty for the greeting
  double silence_ = 0;                  // seconds
  int64_t heard_ = 0;                   // frames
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

// Defined only here because it makes a Line, which has to be a complete class by then.
std::unique_ptr<Visit> WebServer::Connection::Admit(const Request& request) {
  return server_.parts_->routes.Admit(request, std::make_shared<Line>(weak_from_this()));
}

WebServer::WebServer(const Routes& routes, int port, Identity identity) : parts_(new Parts{routes}) {
  if (!identity.certificate.empty()) {
    parts_->tls.emplace(asio::ssl::context::tls_server);
    parts_->tls->use_certificate_chain(asio::buffer(identity.certificate));
    parts_->tls->use_private_key(asio::buffer(identity.key), asio::ssl::context::pem);
  }
  // This socket picks the port, and the acceptor then binds to the same endpoint. Both need
  // reuse_address for that, set before they bind.
  parts_->place.open(Tcp::v4());
  parts_->place.set_option(Tcp::socket::reuse_address(true));
  parts_->place.bind({asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)});
  // With port 0 this is where the number becomes known; each Start() uses it again.
  parts_->endpoint = parts_->place.local_endpoint();
  Start();
}

WebServer::~WebServer() {
  Stop();
  // These actions hold connections that refer to this server, so they must go before it does.
  parts_->later.clear();
  // Closing leaves handlers in the queue that hold connections, too. They run now, while the
  // server still exists; without restart() a context that had run out of work would return at
  // once.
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
  parts_->Accept(*this);
}

void WebServer::Parts::Accept(WebServer& server) {
  acceptor.async_accept([this, &server](error_code error, Tcp::socket socket) {
    // Stop() has closed the acceptor. Start() begins a new round, so this one must not go on.
    if (error == asio::error::operation_aborted) return;
    if (error) {
      // Trying again at once would most likely fail the same way, over and over, so no accept is
      // pending until Poll() starts one.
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
  // Not until nothing is left: a client that floods would stop the server's clock.
  constexpr int kMostAtOnce = 200;
  constexpr double kSlice = 0.01;
  // Looked at only between turns: a long one overruns it, and what is left waits for the next
  // call. At least one turn is served if any is waiting.
  const double end = parts_->clock.Watch() + kSlice;
  parts_->io.restart();
  do {
    // Who has asked meanwhile may come first.
    for (int done = 0; done < kMostAtOnce && parts_->io.poll_one() > 0;) ++done;
  } while (parts_->turns.Next() && parts_->clock.Watch() < end);
  // Each call adds at most 1 second of silence: after a gap of 300 seconds it is 1, not 300, and
  // no connection is cut for it.
  const double now = parts_->clock.RealTime();
  // Nobody was silent while the machine slept.
  const double passed = std::min(now - std::exchange(parts_->polled, now), 1.0);
  while (!parts_->later.empty() && parts_->later.front().due <= now) {
    const auto action = std::move(parts_->later.front().action);
    // Popped before it runs, so that the queue is in order should the action add to it.
    parts_->later.pop_front();
    action();
  }
  std::erase_if(parts_->connections, [](auto& connection) { return connection.expired(); });
  constexpr double kPause = 0.1;
  // An accept that failed at 5.0 is tried again from 5.1 on, after idle connections have made way
  // below.
  const bool isFull = parts_->full && now >= *parts_->full + kPause;
  // Added up per asker before anything is cut. Connections whose first header isn't in yet have no
  // asker and share the entry for null.
  std::map<const Turns::Asker*, size_t> held;
  for (auto& weak : parts_->connections)
    if (const auto connection = weak.lock()) held[connection->Asker()] += connection->Held();
  for (auto& weak : parts_->connections) {
    constexpr size_t kLittle = 4096;
    const auto connection = weak.lock();
    if (!connection) continue;
    connection->CheckTime(now, passed);
    // With three connections of 3 MB each an asker holds 9 MB, which is over the limit, and loses
    // all three; a fourth that holds 100 bytes stays.
    if (held[connection->Asker()] > kMostHeld && connection->Held() > kLittle) connection->Abort();
    if (isFull) connection->MakeWay();
  }
  if (isFull && parts_->acceptor.is_open()) {
    parts_->full.reset();
    parts_->Accept(*this);
  }
}

void WebServer::Wait(double seconds) {
  parts_->io.restart();
  // Waiting requests need no event from outside, so there is no sleep then. Otherwise one handler
  // ends the wait, and Poll() does the rest.
  if (parts_->turns.IsEmpty())
    parts_->io.run_one_for(std::chrono::milliseconds(static_cast<int>(seconds * 1000)));
  Poll();
}

void WebServer::Cut() {
  for (auto& weak : parts_->connections)
    if (auto connection = weak.lock()) connection->Abort();
}

void WebServer::Stop() {
  error_code ignored;
  // Only the acceptor closes; `place` keeps the port for the next Start().
  parts_->acceptor.close(ignored);
  Cut();
}

void WebServer::SendAll(std::string_view bytes) {
  for (auto& weak : parts_->connections)
    if (auto connection = weak.lock()) connection->Send(bytes);
}

void WebServer::Settle(engine::Network& client) {
  // Turns are counted, not seconds: a busy machine gives few of them in a second.
  constexpr int kTurnsInVain = 1'000'000;
  engine::Network::Traffic traffic;
  int inVain = 0;
  do {
    client.Poll();
    Poll();
    // Any change in the client's counts starts the count of vain turns anew.
    const engine::Network::Traffic before = std::exchange(traffic, client.GetTraffic());
    inVain = traffic == before ? inVain + 1 : 0;
    if (inVain > kTurnsInVain) throw std::runtime_error("client and server don't come to rest");
  } while (!IsQuiet(traffic));
}

bool WebServer::IsQuiet(const engine::Network::Traffic& client) const {
  if (!parts_->turns.IsEmpty()) return false;
  engine::Network::Traffic own;
  for (auto& weak : parts_->connections) {
    const auto connection = weak.lock();
    if (!connection) continue;
    // Asked before the state is read, since it aborts a connection whose client has gone.
    if (connection->IsAwaited()) ++own.awaited;
    const auto state = connection->GetTalk().GetState();
    if (state != Talk::State::Open && state != Talk::State::Closing) continue;
    ++own.sockets;
    own.sent += connection->GetTalk().sent;
    own.received += connection->GetTalk().received;
  }
  // Compared crosswise: what one side sent the other must have received. Awaited replies need only
  // be equal in number, not zero, so one that a fault holds back counts as rest.
  return own.sockets == client.sockets && own.awaited == client.awaited && own.sent == client.received &&
         own.received == client.sent;
}

}  // namespace server
