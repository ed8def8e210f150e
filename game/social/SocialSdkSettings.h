// Connects the game with the client of the social server.
#pragma once
#include <memory>
#include <string>

namespace game {

struct ClanConfig;
struct FriendConfig;

class SocialSdkSettings {
 public:
  static constexpr int kPerPageCountLimit = 50;

  // At each sign-in and each reconnect: sets the client up for that user, and connects it anew.
  static void Setup(const std::string& userId, const std::string& token);

  // Empty before the first sign-in.
  static std::string GetSelfUserId();
  static std::string GetSelfUserToken();
  static std::string GetWsUrl();
  static std::string GetWsUrlSuffix();
  static int GetServerId() { return 250; }
  static std::string GetAppId() { return std::to_string(GetServerId()); }
  // The same on every device.
  static std::string GetHttpHeader();

  static std::shared_ptr<ClanConfig> GetTestClanConfig();
  static FriendConfig GetTestFriendConfig();
};

}  // namespace game
