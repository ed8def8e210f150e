/*
 * Joins a client to the server's routes within one process, without real sockets. Requests wait in
 * errands_ and websockets in links_ until Poll, which answers the former and admits, feeds and
 * ends the latter. A Link is the state that both ends share: the client's Socket puts frames in
 * and takes events out, and the server's Line adds events. Apart from pongs, which come at once,
 * nothing is answered unless Poll is called.
 */
#include "server/DirectNetwork.h"

#include <deque>

#include "engine/core/Files.h"

namespace server {

using engine::CloseCode;
using engine::WebSocketEvent;

namespace {

Request MakeRequest(const std::string& url, const std::vector<std::pair<std::string, std::string>>& headers) {
  const size_t host = url.find("://"), path = url.find('/', host == url.npos ? 0 : host + 3);
  Request request = ParseTarget(path == url.npos ? "/" : std::string_view(url).substr(path));
  for (auto [name, value] : headers) {
    // Header names are stored in lower case; of two that differ only in case, the later one wins.
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    request.headers[std::move(name)] = std::move(value);
  }
  return request;
}

}  // namespace

// One websocket, both ends of it.
class DirectNetwork::Link {
 public:
  using State = engine::WebSocket::State;

  explicit Link(engine::WebSocketSettings settings) : settings(std::move(settings)) {}

  void Tell(WebSocketEvent event) { events.push_back(std::move(event)); }
  // Only marks the link, for either end; Poll ends it after handing over the frames that are
  // already queued. The first code stays when both ends close.
  void Close(int code) {
    if (state > State::Open) return;
    state = State::Closing;
    closeCode = code ? code : CloseCode::NoStatus;
  }
  void End(int code, std::string reason = {}) {
    // The state changes first, so the client gets one Closed event, and a Close that comes while
    // the visit is destroyed does nothing.
    if (std::exchange(state, State::Closed) == State::Closed) return;
    Tell({WebSocketEvent::Closed, std::move(reason), code});
    visit.reset();
  }

  const engine::WebSocketSettings settings;
  State state = State::Connecting;
  std::unique_ptr<Visit> visit;
  std::deque<WebSocketEvent> events;  // for the client
  std::deque<std::string> frames;     // for the server
  int closeCode = 0;
};

class DirectNetwork::Line : public Peer {
 public:
  // Weak, because the link owns the visit, and a visit that keeps its Line would otherwise keep
  // the link alive in a circle.
  explicit Line(std::weak_ptr<Link> link) : link_(std::move(link)) {}
  void Send(std::string_view bytes) override {
    if (const auto link = link_.lock(); link && link->state == Link::State::Open)
      link->Tell({WebSocketEvent::Binary, std::string(bytes)});
  }
  void Close(int code) override {
    if (const auto link = link_.lock()) link->Close(code);
  }

 private:
  const std::weak_ptr<Link> link_;
};

class DirectNetwork::Socket : public engine::WebSocket {
 public:
  // Shared, so the last events can still be read after Poll has removed the link from the network.
  explicit Socket(std::shared_ptr<Link> link) : link_(std::move(link)) {}
  ~Socket() override { Close(0, {}); }
  State GetState() const override { return link_->state; }
  std::optional<WebSocketEvent> Next() override {
    if (link_->events.empty()) return std::nullopt;
    WebSocketEvent event = std::move(link_->events.front());
    link_->events.pop_front();
    return event;
  }
  bool Send(std::string_view bytes) override {
    if (link_->state != State::Open) return false;
    link_->frames.emplace_back(bytes);
    return true;
  }
  bool Ping() override {
    if (link_->state != State::Open) return false;
    link_->Tell({WebSocketEvent::Pong, {}});
    return true;
  }
  void Close(int code, std::string_view) override { link_->Close(code); }

 private:
  const std::shared_ptr<Link> link_;
};

DirectNetwork::~DirectNetwork() {
  for (const auto& link : links_) link->End(CloseCode::Lost);
}

std::unique_ptr<engine::WebSocket> DirectNetwork::Connect(engine::WebSocketSettings settings) {
  links_.push_back(std::make_shared<Link>(std::move(settings)));
  return std::make_unique<Socket>(links_.back());
}

void DirectNetwork::Send(engine::HttpRequest request, std::function<void(engine::HttpReply)> done,
                         std::stop_token stop) {
  errands_.push_back({std::move(request), std::move(done), std::move(stop)});
}

void DirectNetwork::Poll() {
  // The queue is emptied first: a request that `done` sends waits for the next Poll instead of
  // changing the list under the loop.
  for (const Errand& errand : std::exchange(errands_, {})) errand.done(Run(errand));

  // A copy, since a callback may call Connect and so make links_ grow.
  for (const auto& link : std::vector(links_)) {
    if (link->state == Link::State::Connecting) {
      const Request request = MakeRequest(link->settings.url, link->settings.headers);
      link->visit = routes_.Admit(request, std::make_shared<Line>(link));
      if (!link->visit) {
        link->Tell({WebSocketEvent::Failed, "refused with status 401"});
        link->End(CloseCode::Refused, "refused with status 401");
        continue;
      }
      // Line::Send drops what is sent before the link is open, so the state has to change before
      // the visit may greet the client. The Opened event is queued first, too, so that it precedes
      // that greeting.
      link->state = Link::State::Open;
      link->Tell({WebSocketEvent::Opened, {}});
      link->visit->Opened();
    }
    for (const std::string& frame : std::exchange(link->frames, {}))
      if (link->visit) link->visit->Received(frame);
    if (link->state == Link::State::Closing) link->End(link->closeCode);
  }
  std::erase_if(links_, [](const auto& link) { return link->state == Link::State::Closed; });
}

engine::HttpReply DirectNetwork::Run(const Errand& errand) const {
  engine::HttpReply result;
  if (errand.stop.stop_requested()) {
    result.error = engine::HttpError::Cancelled;
    return result;
  }
  Request request = MakeRequest(errand.request.url, errand.request.headers);
  request.method = errand.request.method;
  request.body = errand.request.body;
  const Reply reply = routes_.Answer(request);
  result.status = reply.status;
  result.body = reply.Bytes();
  // A download to a file reports its progress once, at full size, and leaves the reply's body
  // empty. Failed replies keep their body and write no file.
  if (errand.request.file.empty() || !result.Ok()) return result;
  if (errand.request.progress) {
    const auto size = static_cast<int64_t>(result.body.size());
    errand.request.progress(size, size);
  }
  if (!engine::Files::Write(errand.request.file, std::exchange(result.body, {})))
    result.error = engine::HttpError::File;
  return result;
}

engine::Network::Traffic DirectNetwork::GetTraffic() const {
  Traffic traffic;
  traffic.awaited = static_cast<int>(errands_.size());
  // Two requests, one link that is connecting and one that is open count as 3 awaited and 1
  // socket.
  for (const auto& link : links_)
    ++(link->state == Link::State::Connecting ? traffic.awaited : traffic.sockets);
  return traffic;
}

}  // namespace server
