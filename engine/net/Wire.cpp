/*
 * Passes reads, writes and the teardown either to TLS or to the bare socket, and can let a plain
 * connection fall silent once its budget of bytes is spent.
 */
#include "engine/net/Wire.h"

#include <boost/asio/post.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/buffers_prefix.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <boost/beast/websocket/teardown.hpp>

namespace engine {

namespace asio = boost::asio;
using boost::system::error_code;

void Wire::Read(const std::vector<asio::mutable_buffer>& buffers, Done done) {
  if (secure_)
    secure_->async_read_some(buffers, std::move(done));
  else
    socket_.async_read_some(buffers, std::move(done));
}

void Wire::Write(const std::vector<asio::const_buffer>& buffers, Done done) {
  if (secure_) return secure_->async_write_some(buffers, std::move(done));
  // No budget, or a negative one, means no limit. TLS has returned above, so its bytes are never
  // counted.
  if (!budget_ || *budget_ < 0) return socket_.async_write_some(buffers, std::move(done));

  const size_t size = asio::buffer_size(buffers), out = std::min(size, static_cast<size_t>(*budget_));
  error_code error;
  if (out > 0) asio::write(socket_, boost::beast::buffers_prefix(out, buffers), error);
  *budget_ -= static_cast<int64_t>(out);
  // With 10 bytes left and 25 to write, 10 go out, the budget drops to 0 and the wire is silent.
  silent_ = out < size;
  // Reports the full size, so that Beast takes everything as written. Posted, because a handler
  // must not run inside the call that started the write.
  asio::post(get_executor(), [done = std::move(done), error, size] { done(error, size); });
}

void Wire::TearDown(boost::beast::role_type role, std::function<void(error_code)> done) {
  if (secure_)
    boost::beast::async_teardown(role, *secure_, std::move(done));
  else
    boost::beast::websocket::async_teardown(role, socket_, std::move(done));
}

}  // namespace engine
