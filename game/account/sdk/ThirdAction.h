// Signs in at outside services, for the identity that they vouch for.
#pragma once
#include "game/account/sdk/AccountSettings.h"
#include "game/account/sdk/LoginClient.h"

namespace game {

class ThirdAction {
 public:
  struct ThirdLinkResult {
    int code = 0;  // -1 after a failure of the outside service
    std::string msg;
    std::optional<ThirdBindInfo> thirdInfo;  // none after a failure
  };

  ThirdAction(std::shared_ptr<const LoginClient> client, const AccountSettings& settings)
      : client_(std::move(client)), testUserInfo_(settings.testUserInfo) {}

  // Guests and addresses need no outside service. Of those this device has none: only the identities of the
  // settings are there.
  bool Offers(int authType) const {
    return authType == AuthType::None || authType == AuthType::Guest || authType == AuthType::Email ||
           testUserInfo_.contains(authType);
  }
  // Throws for a kind that no outside service stands behind.
  Task<ThirdLinkResult> Login(int authType) const;
  // The address is proved by the code that was sent there.
  Task<ThirdLinkResult> EmailLogin(std::string email, std::string code, std::stop_token stop) const;

 private:
  const std::shared_ptr<const LoginClient> client_;
  const std::map<int, ThirdBindInfo> testUserInfo_;
};

}  // namespace game
