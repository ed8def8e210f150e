// How one HTTP service is talked to.
#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

// Changes bodies on their way. A result of nothing leaves the text as it was.
class IEncoder {
 public:
  virtual ~IEncoder() = default;
  virtual std::optional<std::string> Encode(std::string_view text) const = 0;
  virtual std::optional<std::string> Decode(std::string_view bytes) const = 0;
};

struct HttpSettings {
  std::string baseUrl;                                       // without a "/" at its end
  std::vector<std::pair<std::string, std::string>> headers;  // of every request
  std::shared_ptr<const IEncoder> encoder;                   // of what is posted, and of the replies to it
  bool logBodies = true;                                     // what is posted, without its credentials
};

}  // namespace game
