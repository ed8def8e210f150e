/*
 * Runs an open websocket on Beast's asynchronous calls. The handler of a read passes the message
 * to `tell_` and starts the next read, while messages, pings and the good-bye share one queue
 * whose first entry is being written. The handlers of reads and writes share ownership of the
 * talk, which keeps it alive until they have run. However the connection ends, End reports it,
 * once.
 */
#include "engine/net/Talk.h"

#include <boost/beast/core/buffers_to_string.hpp>

namespace engine {

namespace websocket = boost::beast::websocket;
using boost::system::error_code;

void Talk::Open(std::function<void(WebSocketEvent)> tell) {
  tell_ = std::move(tell);
  state_ = State::Open;
  stream.auto_fragment(false);
  stream.binary(true);
  stream.control_callback([this](websocket::frame_type kind, boost::beast::string_view bytes) {
    ++received;
    if (kind == websocket::frame_type::pong)
      tell_({WebSocketEvent::Pong, {}});
    else if (state_ == State::Open && stream.next_layer().CanWrite(2 + bytes.size()))
      ++sent;  // Beast answers pings and good-byes by itself
  });
  // Told before the first read starts, so that no message can come ahead of it.
  tell_({WebSocketEvent::Opened, {}});
  Read();
}

void Talk::ReadOn() {
  // Without a pause this does nothing, since the reads then follow each other by themselves.
  if (std::exchange(isPaused_, false) && state_ == State::Open) Read();
}

void Talk::Read() {
  if (isPaused_) return;
  stream.async_read(buffer_, [self = shared_from_this()](error_code error, size_t) {
    if (self->state_ == State::Closed) return;
    if (error) return self->Break(error);
    ++self->received;
    std::string bytes = boost::beast::buffers_to_string(self->buffer_.data());
    // Emptied before the listener is called: Held() no longer counts this message, and the next
    // read, which appends, starts afresh.
    self->buffer_ = {};
    self->tell_({self->stream.got_text() ? WebSocketEvent::Text : WebSocketEvent::Binary, std::move(bytes)});
    if (self->state_ != State::Closed) self->Read();
  });
}

bool Talk::Write(Kind kind, std::string_view bytes) {
  if (state_ != State::Open) return false;
  // The bytes are copied because the write outlives this call. A deque's push_back leaves its
  // other elements in place, so the entry being written stays valid.
  outgoing_.push_back({kind, std::string(bytes)});
  unsent_ += bytes.size();
  ++sent;
  if (outgoing_.size() == 1) WriteNext();
  return true;
}

void Talk::WriteNext() {
  const Outgoing& next = outgoing_.front();
  auto then = [self = shared_from_this()](error_code error, size_t = 0) {
    if (self->state_ == State::Closed) return;
    if (error) return self->Break(error);
    // A silent wire reports success for what it swallowed, so the count made in Write is taken
    // back.
    if (self->stream.next_layer().IsSilent()) --self->sent;
    self->unsent_ -= self->outgoing_.front().bytes.size();
    self->outgoing_.pop_front();
    if (!self->outgoing_.empty()) self->WriteNext();
  };
  if (next.kind == Kind::Message) {
    stream.async_write(boost::asio::buffer(next.bytes), then);
  } else if (next.kind == Kind::Ping) {
    stream.async_ping({}, then);
  } else {
    websocket::close_reason reason(next.bytes);
    // NoStatus is only a number for the listener; on the wire it becomes a good-bye without a
    // code. Close(0) thus sends none and reports 1005.
    reason.code = closeCode_ == CloseCode::NoStatus ? static_cast<uint16_t>(websocket::close_code::none)
                                                    : static_cast<uint16_t>(closeCode_);
    stream.async_close(reason, [self = shared_from_this()](error_code) { self->End(self->closeCode_, {}); });
  }
}

void Talk::Close(int code, std::string_view reason, double deadline) {
  // Set before Write, which may send the good-bye at once and reads the code then. The state
  // changes only afterwards, since Write refuses everything unless it is Open.
  closeCode_ = code ? code : CloseCode::NoStatus;
  if (!Write(Kind::Close, reason)) return;
  state_ = State::Closing;
  deadline_ = deadline;
}

void Talk::CheckTime(double now) {
  if (state_ == State::Closing && now > deadline_) End(closeCode_, {});
}

void Talk::Break(error_code error) {
  // After our own good-bye an error is just the end of the wait, not a failure to report.
  if (state_ == State::Closing) return End(closeCode_, {});
  if (error == websocket::error::closed) {
    const websocket::close_reason& reason = stream.reason();
    const bool silent = reason.code == websocket::close_code::none;
    return End(silent ? CloseCode::NoStatus : reason.code, {reason.reason.data(), reason.reason.size()});
  }
  tell_({WebSocketEvent::Failed, error.message()});
  End(CloseCode::Lost, error.message());
}

void Talk::End(int code, std::string reason) {
  if (state_ == State::Closed) return;
  // Comes before the socket is closed: the handlers which that cancels find Closed and return
  // without another report.
  state_ = State::Closed;
  error_code ignored;
  stream.next_layer().next_layer().close(ignored);
  // Closed is the last event: the listener may destroy this talk.
  if (auto tell = std::exchange(tell_, nullptr)) tell({WebSocketEvent::Closed, std::move(reason), code});
}

}  // namespace engine
