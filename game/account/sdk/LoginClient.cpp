/*
 * Turns each operation on an account into one POST and hands the reply back as it came. Requests
 * to the account service are built by httpClient_, those about e-mail by emailClient_, but
 * httpClient_ posts them all. Nothing is kept between calls, so a token has to come in with each
 * call that needs one.
 */
#include "game/account/sdk/LoginClient.h"

namespace game {

using Core::Resp;

namespace {

// All bodies here hold credentials.
HttpSettings Quiet(HttpSettings settings) {
  // The settings came by value, so the caller's own still log as before.
  settings.logBodies = false;
  return settings;
}

std::string Body(const ThirdBindInfo& info) { return TypedJson("ThirdBindInfo", ToJson(info)); }

}  // namespace

LoginClient::LoginClient(HttpSettings settings, HttpSettings emailSettings)
    : httpClient_(Quiet(std::move(settings))), emailClient_(Quiet(std::move(emailSettings))) {}

Task<Resp<LoginUserInfo>> LoginClient::GuestRegister(const std::string& deviceId,
                                                     std::stop_token stop) const {
  // The bare device id is the body, with no record around it.
  return httpClient_.Post<LoginUserInfo>(httpClient_.Request("passport/guest/register"), deviceId, stop);
}

Task<Resp<LoginUserInfo>> LoginClient::ThirdLogin(const ThirdBindInfo& info, std::stop_token stop) const {
  return httpClient_.Post<LoginUserInfo>(httpClient_.Request("passport/third/login"), Body(info), stop);
}

Task<Resp<LoginUserInfo>> LoginClient::ThirdRegister(const ThirdBindInfo& info, std::stop_token stop) const {
  return httpClient_.Post<LoginUserInfo>(httpClient_.Request("passport/third/register"), Body(info), stop);
}

Task<Resp<BindUserInfo>> LoginClient::ThirdBind(const ThirdBindInfo& info, const std::string& token,
                                                std::stop_token stop) const {
  // The token says which account gets the identity, and the body says which identity that is.
  return httpClient_.Post<BindUserInfo>(httpClient_.Request("passport/third/bind").AddParam("token", token),
                                        Body(info), stop);
}

Task<Resp<>> LoginClient::AccountDelete(const LoginUserInfo& info, std::stop_token stop) const {
  // The token goes out twice: as a parameter, and within the record in the body.
  return httpClient_.Post<JsonValue>(
      httpClient_.Request("passport/account/delete").AddParam("token", info.token),
      TypedJson("LoginUserInfo", ToJson(info)), stop);
}

Task<Resp<>> LoginClient::EmailLogin(const std::string& email, std::stop_token stop) const {
  return httpClient_.Post<JsonValue>(emailClient_.Request("user/verification/code"),
                                     std::map<std::string, std::string>{{"email", email}}, stop);
}

Task<Resp<VelqBindInfo>> LoginClient::VelqUserLoginApi(const VelqLoginInfo& login,
                                                       std::stop_token stop) const {
  // The token in this reply is what ThirdAction::EmailLogin passes on as the credential of an
  // identity.
  return httpClient_.Post<VelqBindInfo>(emailClient_.Request("user/login"),
                                        TypedJson("velqLoginInfo", ToJson(login)), stop);
}

}  // namespace game
