/*
 * Gets an identity, either from the settings by kind or by trading an e-mailed code for a token.
 * Both ways answer with a ThirdLinkResult, whose thirdInfo is empty after a failure.
 */
#include "game/account/sdk/ThirdAction.h"

#include "engine/core/Lookup.h"
#include "game/account/sdk/AccountSDK.h"

namespace game {

Task<ThirdAction::ThirdLinkResult> ThirdAction::Login(int authType) const {
  AccountSDK::Log(fmt::format("start login third part platform, acType: {}", authType));
  constexpr int kOutside[] = {AuthType::Facebook, AuthType::Google, AuthType::AppleId,
                              AuthType::AppleGameCenter};
  // Guest, Email and None end here with an exception, while an outside kind without an identity
  // gives code -1.
  if (std::ranges::find(kOutside, authType) == std::end(kOutside))
    throw std::invalid_argument(fmt::format("no outside sign-in of kind {}", authType));
  if (const auto* identity = FindValue(testUserInfo_, authType)) co_return {0, "", *identity};
  co_return {-1, "not available on this device", std::nullopt};
}

Task<ThirdAction::ThirdLinkResult> ThirdAction::EmailLogin(std::string email, std::string code,
                                                           std::stop_token stop) const {
  const auto reply = co_await client_->VelqUserLoginApi({email, code}, stop);
  ThirdLinkResult result{reply.code, reply.msg, std::nullopt};
  // A successful reply without data leaves thirdInfo empty though its code tells of no failure, so
  // callers must look at thirdInfo too.
  if (reply.Successful() && reply.data)
    result.thirdInfo =
        ThirdBindInfo{.authType = AuthType::Email, .email = email, .credential = reply.data->token};
  co_return result;
}

}  // namespace game
