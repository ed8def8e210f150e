// Connects the game with the client of the social server.
#pragma once
#include <string>

namespace game {

// Pending
class SocialSdkSettings {
 public:
  static void Setup(const std::string& userId, const std::string& token) {}
};

}  // namespace game
