// A connection that is plain or secured by TLS: one type for both, so that Beast's templates are compiled
// once. It brings in Boost: only source files that speak websocket themselves include it.
#pragma once
#include <optional>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/buffers_prefix.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/beast/websocket/teardown.hpp>

namespace engine {

class Wire {
 public:
  using Socket = boost::asio::ip::tcp::socket;
  using next_layer_type = Socket;
  using executor_type = Socket::executor_type;

  // With a budget, that many more bytes go out; then the connection falls silent and takes whatever is
  // written.
  explicit Wire(Socket socket, int64_t* budget = nullptr) : socket_(std::move(socket)), budget_(budget) {}
  Wire(const Wire&) = delete;

  // From here on everything goes through TLS; the caller does the handshake.
  boost::asio::ssl::stream<Socket&>& Secure(boost::asio::ssl::context& context) {
    return secure_.emplace(socket_, context);
  }

  // Whether the last thing written went out in part only, or not at all.
  bool IsSilent() const { return silent_; }
  bool CanWrite(size_t size) const {
    return !budget_ || *budget_ < 0 || *budget_ >= static_cast<int64_t>(size);
  }

  executor_type get_executor() { return socket_.get_executor(); }
  Socket& next_layer() { return socket_; }
  const Socket& next_layer() const { return socket_; }

  template <class Buffers, class Handler>
  void async_read_some(const Buffers& buffers, Handler&& handler) {
    if (secure_)
      secure_->async_read_some(buffers, std::forward<Handler>(handler));
    else
      socket_.async_read_some(buffers, std::forward<Handler>(handler));
  }
  template <class Buffers, class Handler>
  void async_write_some(const Buffers& buffers, Handler&& handler) {
    if (secure_)
      secure_->async_write_some(buffers, std::forward<Handler>(handler));
    else if (!budget_ || *budget_ < 0)
      socket_.async_write_some(buffers, std::forward<Handler>(handler));
    else
      WriteWithin(*budget_, buffers, std::forward<Handler>(handler));
  }

  // How Beast ends the connection after the closing handshake.
  template <class Handler>
  friend void async_teardown(boost::beast::role_type role, Wire& wire, Handler&& handler) {
    using boost::beast::async_teardown;
    using boost::beast::websocket::async_teardown;
    if (wire.secure_)
      async_teardown(role, *wire.secure_, std::forward<Handler>(handler));
    else
      async_teardown(role, wire.socket_, std::forward<Handler>(handler));
  }

 private:
  template <class Buffers, class Handler>
  void WriteWithin(int64_t& budget, const Buffers& buffers, Handler&& handler) {
    const size_t size = boost::asio::buffer_size(buffers), out = std::min(size, static_cast<size_t>(budget));
    boost::system::error_code error;
    if (out > 0) boost::asio::write(socket_, boost::beast::buffers_prefix(out, buffers), error);
    budget -= static_cast<int64_t>(out);
    silent_ = out < size;
    boost::asio::post(get_executor(),
                      boost::beast::bind_front_handler(std::forward<Handler>(handler), error, size));
  }

  Socket socket_;
  std::optional<boost::asio::ssl::stream<Socket&>> secure_;
  int64_t* budget_;
  bool silent_ = false;
};

}  // namespace engine
