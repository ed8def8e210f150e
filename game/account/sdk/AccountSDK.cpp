/*
 * Signs players in, registers them and binds outside identities to their accounts, with
 * LoginHelper as the store of who plays. Startup comes first, since Client and Third throw without
 * it. An outside sign-in first gets a Link, which holds the identity or the reason for having
 * none, and then asks the server. LoginGame and ThirdBindGame check with IsPlaying before they
 * store the answer, because the player may have changed during the wait.
 */
#include "game/account/sdk/AccountSDK.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "engine/core/TaskSource.h"
#include "game/account/sdk/LoginHelper.h"

namespace game {

namespace {

// Gives a copy of the user in the reply, or null when the data is absent or not whole, so callers
// have one pointer to test.
template <class Info>
LoginUser UserOf(const Core::Resp<Info>& reply) {
  return reply.data && reply.data->IsWhole() ? std::make_shared<Info>(*reply.data) : nullptr;
}

template <class T>
const T& Started(const std::shared_ptr<const T>& part) {
  if (!part) throw std::logic_error("the account SDK isn't started");
  return *part;
}

// An answer may come when somebody else has signed in already. Then it changes nothing here: whoever plays
// keeps their island.
bool IsPlaying(const LoginUser& asked) {
  const LoginUser now = LoginHelper::GetLoginUserInfo();
  // Compares ids, as the objects may differ for the same user. Null on both sides counts as
  // unchanged: nobody was signed in, and nobody is now.
  return now && asked ? now->userId == asked->userId : now == asked;
}

// A guest is stored twice. Logout deletes only the login record, and LaunchLogin can then find the
// guest again through the other.
void SaveUserInfo(const LoginUser& user) {
  LoginHelper::SaveUserInfo(user);
  if (user->authType == AuthType::Guest) LoginHelper::SaveGuestUserInfo(user);
}

}  // namespace

void AccountSDK::Log(std::string_view log) { LogInfo("vantor log -> [account]: {}", log); }

void AccountSDK::Startup(HttpSettings settings, HttpSettings emailSettings, AccountSettings acSettings) {
  settings_ = std::move(acSettings);
  client_ = std::make_shared<LoginClient>(std::move(settings), std::move(emailSettings));
  thirdAction_ = std::make_shared<ThirdAction>(client_, settings_);
}

const LoginClient& AccountSDK::Client() const { return Started(client_); }
const ThirdAction& AccountSDK::Third() const { return Started(thirdAction_); }

// Says no before Startup instead of throwing, so a view may ask at any time.
bool AccountSDK::Offers(int authType) const { return thirdAction_ && thirdAction_->Offers(authType); }

// Tries three sources in turn: the user signed in, the remembered guest, and a new guest
// registered under the device id. A guest passed over by PassOverAccount is skipped. After a
// failed registration the result is null.
Task<LoginUser> AccountSDK::LaunchLogin() {
  if (LoginUser user = LoginHelper::GetLoginUserInfo()) co_return user;
  if (LoginUser guest = LoginHelper::GetGuestUserInfo(); guest && guest->userId != passedOver_) {
    LoginHelper::SaveUserInfo(guest);
    co_return guest;
  }
  const auto reply = co_await Client().GuestRegister(settings_.deviceId, stop_.Token());
  // Somebody may have signed in while the registration ran. They go on playing, and the new guest
  // isn't stored.
  if (const LoginUser playing = LoginHelper::GetLoginUserInfo()) co_return playing;
  if (const LoginUser user = UserOf(reply); user && reply.Successful()) {
    Log(fmt::format("guest register success ===> {} {}", user->userId, user->authType));
    passedOver_ = 0;  // another world may give the new account the same id
    SaveUserInfo(user);
  } else {
    Log(fmt::format("guest register fail ===> code : {} msg : {}", reply.code, reply.msg));
  }
  co_return LoginHelper::GetLoginUserInfo();
}

Task<LoginResult> AccountSDK::Login(int authType) {
  if (authType != AuthType::Guest) co_return co_await LoginGame(authType, co_await Third().Login(authType));
  const auto reply = co_await Client().GuestRegister(settings_.deviceId, stop_.Token());
  const LoginUser user = UserOf(reply);
  if (!user || !reply.Successful()) {
    Log(fmt::format("guest register fail ===> code:{} msg:{}", reply.code, reply.msg));
    // userInfo may be set even though the login failed, so callers have to go by successful.
    co_return {.userInfo = user};
  }
  user->SetAuthType(AuthType::Guest);
  SaveUserInfo(user);
  co_return {.successful = true, .userInfo = user};
}

Task<LoginResult> AccountSDK::EmailLogin(std::string email, std::string code) {
  Link link = co_await Third().EmailLogin(email, code, stop_.Token());
  co_return co_await LoginGame(AuthType::Email, std::move(link));
}

Task<Core::Resp<>> AccountSDK::EmailLogin(std::string email) {
  return Client().EmailLogin(email, stop_.Token());
}

// Without an identity the link's own code and message are the result. The signed-in user is read
// before the first request and compared after the last one, so a change of player in between, even
// while a question is open, turns a good answer into a failure and stores nothing.
Task<LoginResult> AccountSDK::LoginGame(int authType, Link link) {
  if (!link.thirdInfo) co_return {.code = link.code, .msg = link.msg};
  const LoginUser asked = LoginHelper::GetLoginUserInfo();
  const auto reply = co_await Client().ThirdLogin(*link.thirdInfo, stop_.Token());
  LoginResult result{.code = reply.code, .successful = reply.Successful(), .userInfo = UserOf(reply)};
  if (reply.code == LoginClient::kNoAccount) result = co_await LoginFailedToGetNew(*link.thirdInfo);
  result.successful = result.successful && result.userInfo && IsPlaying(asked);
  if (result.successful) {
    result.userInfo->SetAuthType(authType);
    SaveUserInfo(result.userInfo);
  } else {
    Log(fmt::format("third login fail ===> code:{} msg:{}", reply.code, reply.msg));
  }
  co_return result;
}

// Reached when the server knows no account for the identity. With a remembered guest the player
// chooses: yes binds the identity to the guest, no registers a new account. Without a guest it
// registers at once.
Task<LoginResult> AccountSDK::LoginFailedToGetNew(ThirdBindInfo info) {
  if (const LoginUser guest = LoginHelper::GetGuestUserInfo()) {
    Log(fmt::format("account login game fail, OnThirdPartUnRegisterOrBind ===> guest id : {}",
                    guest->userId));
    if (co_await Ask(&IAccountIntegrator::WaitGuestBindChoose, info.authType))
      co_return co_await ThirdPartBind(info, guest);
  }
  co_return co_await ThirdPartRegister(info);
}

void AccountSDK::Logout() { LoginHelper::DeleteUserInfo(); }

Task<LoginResult> AccountSDK::ThirdPartBind(ThirdBindInfo info, LoginUser guest) {
  const auto fresh = co_await Refresh(info);
  if (!fresh) co_return {};
  const BindResult bound = co_await BindGame(*fresh, guest);
  co_return {.successful = bound.isBind, .userInfo = bound.userInfo};
}

Task<LoginResult> AccountSDK::ThirdPartRegister(ThirdBindInfo info) {
  Log(fmt::format("account login game fail, do register ===> acType : {}", info.authType));
  const auto fresh = co_await Refresh(info);
  if (!fresh) co_return {};
  const auto reply = co_await Client().ThirdRegister(*fresh, stop_.Token());
  co_return {.successful = reply.Successful(), .userInfo = UserOf(reply)};
}

// The identity has already been sent to the server once. Google's is fetched anew by a second
// login, others are used again. If that login brings none, the result is empty and the callers
// give up.
Task<std::optional<ThirdBindInfo>> AccountSDK::Refresh(ThirdBindInfo info) {
  if (info.authType != AuthType::Google) co_return info;
  co_return (co_await Third().Login(AuthType::Google)).thirdInfo;
}

Task<BindResult> AccountSDK::BindPlatform(int authType, LoginUser userInfo) {
  co_return co_await ThirdBindGame(co_await Third().Login(authType), userInfo);
}

Task<BindResult> AccountSDK::EmailBind(std::string email, std::string code, LoginUser userInfo) {
  co_return co_await ThirdBindGame(co_await Third().EmailLogin(email, code, stop_.Token()), userInfo);
}

Task<BindResult> AccountSDK::ThirdBindGame(Link link, LoginUser userInfo) {
  if (!link.thirdInfo) co_return {};
  BindResult result = co_await BindGame(*link.thirdInfo, userInfo);
  if (!IsPlaying(userInfo)) co_return {};
  if (result.userInfo) result.userInfo->SetAuthType(link.thirdInfo->authType);
  if (result.isBind && result.userInfo) LoginHelper::SaveUserInfo(result.userInfo);
  co_return result;
}

// userInfo must not be null, as its token goes with the request. Say user 7 binds an identity: if
// it was free or is 7's own, it counts as bound and 7 is returned. If it belongs to user 9, the
// player is asked about switching; 9 is returned either way, and isBind holds the answer.
// ThirdBindGame stores 9 only after a yes.
Task<BindResult> AccountSDK::BindGame(ThirdBindInfo info, LoginUser userInfo) {
  const auto reply = co_await Client().ThirdBind(info, userInfo->token, stop_.Token());
  if (!reply.Successful()) {
    Log(fmt::format("bind third part fail ===> code : {}", reply.code));
    co_return {};
  }
  const LoginUser owner = reply.data && reply.data->IsBind() ? UserOf(reply) : nullptr;
  const bool isOwn = owner && owner->userId == userInfo->userId;
  if (isOwn || !reply.data || !reply.data->IsBind()) co_return {.isBind = true, .userInfo = userInfo};
  Log("bind third part success ===> account isBind, start switch account");
  const bool change = co_await Ask(&IAccountIntegrator::WaitAccountSwitch, info.authType);
  co_return {.isBind = change, .userInfo = owner};
}

// Tries to link a guest to Google without asking about a switch. A free identity turns the guest
// into a Google account. One that belongs to another account leaves the player where they are:
// that account goes to LinkUser and the integrator, and the key stops further tries. Failures
// don't set the key, so a later call tries again.
Task<> AccountSDK::AutoLink() {
  constexpr std::string_view kAutoBindPlatformKey = "auto_bind_platform";
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  if (!user || user->authType != AuthType::Guest ||
      Run::Get<SettingsStore>().GetInt(kAutoBindPlatformKey) == 1)
    co_return;
  Log(fmt::format("link platform ===> {}", user->authType));
  const Link link = co_await Third().Login(AuthType::Google);
  if (!link.thirdInfo) co_return;
  const auto reply = co_await Client().ThirdBind(*link.thirdInfo, user->token, stop_.Token());
  if (!reply.Successful())
    co_return Log(
        fmt::format("bind error ===> authType:{} code:{} msg:{}", user->authType, reply.code, reply.msg));
  if (!reply.data || !reply.data->IsBind()) {
    user->SetAuthType(AuthType::Google);
    LoginHelper::SaveUserInfo(user);
  } else if (const LoginUser other = UserOf(reply)) {
    Run::Get<SettingsStore>().SetInt(kAutoBindPlatformKey, 1);
    other->SetAuthType(AuthType::Google);
    LoginHelper::LinkUser() = other;
    settings_.integrator->OnAutoLinkUser(other);
  }
}

// Turns the integrator's two callbacks into one awaited answer. Both lambdas share the source, so
// it outlives this coroutine if the wait is stopped before the player answers.
Task<bool> AccountSDK::Ask(Question question, int authType) {
  auto reply = std::make_shared<TaskSource<bool>>();
  ((*settings_.integrator).*question)(
      authType, [reply] { reply->SetResult(true); }, [reply] { reply->SetResult(false); });
  co_return co_await reply->Get(stop_.Token());
}

Task<Core::Resp<>> AccountSDK::AccountDelete() {
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  if (!user) throw std::logic_error("nobody is signed in");
  auto reply = co_await Client().AccountDelete(*user, stop_.Token());
  if (!reply.Successful()) co_return reply;
  // The player may have signed in as somebody else meanwhile.
  if (IsPlaying(user)) LoginHelper::DeleteUserInfo();
  const LoginUser guest = LoginHelper::GetGuestUserInfo();
  // The guest record of a deleted account has to go too, or LaunchLogin would sign in with it
  // again.
  if (guest && guest->userId == user->userId) LoginHelper::DeleteGuestUserInfo();
  co_return reply;
}

// Has to be called while the user is still signed in, as it takes the id from there. The id holds
// until LaunchLogin has registered a new guest.
void AccountSDK::PassOverAccount() {
  if (const LoginUser user = LoginHelper::GetLoginUserInfo()) passedOver_ = user->userId;
}

}  // namespace game
