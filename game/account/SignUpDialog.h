// Asks who plays.
#pragma once
#include <functional>
#include <string>

namespace game {

// Pending
class SignUpDialog {
 public:
  // Calls back with the user id and the token.
  static void ShowDialog(std::function<void(std::string, std::string)> signUp) {}
};

}  // namespace game
