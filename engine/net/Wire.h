// A connection that is plain or secured by TLS: one type for both, so that Beast's templates are compiled
// once. It brings in Boost: only source files that speak websocket themselves include it.
#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/role.hpp>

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
  void async_read_some(const Buffers& buffers, Handler handler) {
    Read({boost::asio::buffer_sequence_begin(buffers), boost::asio::buffer_sequence_end(buffers)},
         Erased(std::move(handler)));
  }
  template <class Buffers, class Handler>
  void async_write_some(const Buffers& buffers, Handler handler) {
    Write({boost::asio::buffer_sequence_begin(buffers), boost::asio::buffer_sequence_end(buffers)},
          Erased(std::move(handler)));
  }
  // How Beast ends the connection after the closing handshake.
  template <class Handler>
  friend void async_teardown(boost::beast::role_type role, Wire& wire, Handler handler) {
    wire.TearDown(role, Erased(std::move(handler)));
  }

 private:
  // Beast has dozens of handler types, and TLS would be compiled anew for each. They can't be copied.
  template <class Handler>
  static auto Erased(Handler handler) {
    return [kept = std::make_shared<Handler>(std::move(handler))](auto... results) { (*kept)(results...); };
  }
  using Done = std::function<void(boost::system::error_code, size_t)>;
  void Read(const std::vector<boost::asio::mutable_buffer>& buffers, Done done);
  void Write(const std::vector<boost::asio::const_buffer>& buffers, Done done);
  void TearDown(boost::beast::role_type role, std::function<void(boost::system::error_code)> done);

  Socket socket_;
  std::optional<boost::asio::ssl::stream<Socket&>> secure_;
  int64_t* budget_;
  bool silent_ = false;
};

}  // namespace engine
