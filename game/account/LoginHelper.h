// The signed-in account, as this device remembers it.
#pragma once
#include <optional>
#include <string>

namespace game {

struct LoginUserInfo {
  int userId = 0;
  std::string token;
};

// Pending
class LoginHelper {
 public:
  static std::optional<LoginUserInfo> GetLoginUserInfo() { return std::nullopt; }
};

}  // namespace game
