// Talks with the account service and with the service for logins by e-mail. Judges no reply.
#pragma once
#include "game/account/sdk/Defines.h"
#include "game/net/core/HttpClient.h"

namespace game {

class LoginClient {
 public:
  static constexpr int kNoAccount = 303;  // nobody has that identity

  // Every request goes out with the headers and the encoding of the account settings.
  LoginClient(HttpSettings settings, HttpSettings emailSettings);

  Task<Core::Resp<LoginUserInfo>> GuestRegister(const std::string& deviceId, std::stop_token stop) const;
  Task<Core::Resp<LoginUserInfo>> ThirdLogin(const ThirdBindInfo& info, std::stop_token stop) const;
  Task<Core::Resp<LoginUserInfo>> ThirdRegister(const ThirdBindInfo& info, std::stop_token stop) const;
  // To the account that the token belongs to.
  Task<Core::Resp<BindUserInfo>> ThirdBind(const ThirdBindInfo& info, const std::string& token,
                                           std::stop_token stop) const;
  Task<Core::Resp<>> AccountDelete(const LoginUserInfo& info, std::stop_token stop) const;

  // Sends a code to that address. With the code, VelqUserLoginApi gets the token that proves the address.
  Task<Core::Resp<>> EmailLogin(const std::string& email, std::stop_token stop) const;
  Task<Core::Resp<VelqBindInfo>> VelqUserLoginApi(const VelqLoginInfo& login, std::stop_token stop) const;

 private:
  const Core::HttpClient httpClient_, emailClient_;
};

}  // namespace game
