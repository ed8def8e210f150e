/*
 * Joins the account SDK to the rest of the game. Sign-ins, binding and deletion go to the run's
 * one AccountSDK, and the game hears of the outcome through EventSyncUserData and EventLogout.
 * AccountInit has to run first, as it gives the SDK its endpoints and integrator. When a sign-in
 * brings another user, GoOnWith publishes a logout and then a login, so that listeners drop the
 * old data and load the new.
 */
#include "game/account/flow/AccountFlow.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/SettingsStore.h"
#include "game/account/login/ChoiceDialog.h"
#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/ConfigManager.h"
#include "game/rules/HttpEncoder.h"
#include "game/shell/PlatformAPI.h"
#include "game/shell/Reconnection.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

namespace {

// SaveUser writes the token under both spellings and Logout deletes both, so a key added here is
// covered by the two.
constexpr const char* kTokenKeys[] = {"token", "Token"};

// A guest joins the identity that they sign in with. Whoever ties an identity that has an account stays with
// their own, until they have said "yes" to ChoiceDialog.
class HalcyraAccountIntegrator : public IAccountIntegrator {
 public:
  void OnAutoLinkUser(const LoginUser& userInfo) override { Publish(EventBindLink{userInfo}); }
  void WaitGuestBindChoose(int, std::function<void()> positive, std::function<void()>) override {
    // Answers at once, without asking the player.
    positive();
  }
  void WaitAccountSwitch(int, std::function<void()>, std::function<void()> negative) override { negative(); }
};

AccountSDK& Sdk() { return Run::Get<AccountSDK>(); }

HttpSettings SettingsFor(const std::string& url) {
  LogInfo("http header: {}", Run::Get<PlatformAPI>().GetHttpHeader());
  // Each call makes its own encoder, so the two endpoints share none.
  return {.baseUrl = url,
          .headers = Run::Get<PlatformAPI>().RequestHeaders(),
          .encoder = std::make_shared<HttpEncoder>()};
}

// Runs detached, so exceptions are caught here, where no caller could see them. A plain false is
// only logged, while an exception leads to the question about reconnecting.
Task<> FindAccount() {
  try {
    if (co_await Sdk().LaunchLogin())
      AccountFlow::Login();
    else
      LogError("AccountFlow LaunchLogin error");
  } catch (const std::exception& error) {
    LogError("Login error: {}", error.what());
    Reconnection::Ask(true);
  }
}

bool IsOther(const LoginUser& now, const LoginUser& before) {
  // With user 7 before, 7 again is no change and 8 is one. Nobody before and 7 now is a change
  // too; nobody now never is.
  return now && (!before || now->userId != before->userId);
}

// Views and settings of the account before are out of date.
void ChangeAccount() {
  // False keeps the tokens and the SDK's session, which belong to the new user by now; only the
  // settings go.
  AccountFlow::Logout(false);
  AccountFlow::Login();
}

LoginResult GoOnWith(LoginResult result, const LoginUser& before) {
  if (result.successful && IsOther(result.userInfo, before)) ChangeAccount();
  return result;
}

// The screen looks the same after a failure, so the player is told of it.
Task<> Delete() {
  Core::Resp<> reply;
  try {
    reply = co_await Sdk().AccountDelete();
  } catch (const std::exception& error) {
    // The exception's text takes the place of the reply's message and so reaches the log below.
    reply.msg = error.what();
  }
  AccountSDK::Log(fmt::format("delete account ===> code: {}, msg: {}", reply.code, reply.msg));
  if (reply.Successful())
    AccountFlow::Logout(true);
  else
    Toast("account_delete_error");
}

}  // namespace

void AccountFlow::AccountInit() {
  const auto& servers = ConfigManager::CurrentConfig();
  Sdk().Startup(SettingsFor(servers.baseUrl), SettingsFor(servers.emailUrl),
                {.deviceId = Run::Get<PlatformAPI>().GetDeviceId(),
                 .testUserInfo = Run::Get<TestUsers>().byKind,
                 .integrator = std::make_shared<HalcyraAccountIntegrator>()});
}

void AccountFlow::LaunchLogin() { Forget(FindAccount()); }
// Signs nobody in: it only tells listeners to fetch the current user's data.
void AccountFlow::Login() { Publish(EventSyncUserData{}); }

Task<LoginResult> AccountFlow::Login(int accountType) {
  // Taken before the SDK is asked, since afterwards the user from before could no longer be
  // compared.
  const LoginUser before = LoginHelper::GetLoginUserInfo();
  co_return GoOnWith(co_await Sdk().Login(accountType), before);
}

Task<LoginResult> AccountFlow::EmailLink(std::string email, std::string code) {
  const LoginUser before = LoginHelper::GetLoginUserInfo();
  co_return GoOnWith(co_await Sdk().EmailLogin(email, code), before);
}

Task<BindResult> AccountFlow::BindPlatform(int acType, LoginUser userInfo) {
  const BindResult result = co_await Sdk().BindPlatform(acType, userInfo);
  // A failure that names a user means that the identity has an account, so the player chooses.
  // Without a user there is nothing to choose and a toast tells of the failure.
  if (!result.isBind && result.userInfo) {
    LogInfo("AccountFlow BindPlatform ReLogin");
    ChoiceDialog::ShowDialog(result.userInfo);
  } else if (!result.isBind) {
    Toast("account_link_failed");
  }
  LogInfo("AccountFlow BindPlatform result:{} result meg:{}", result.isBind, result.msg);
  co_return result;
}

// Somebody must be signed in, as the user is read without a check. User 42 without a name is
// stored as "Player_42".
void AccountFlow::SaveUser() {
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  auto& settings = Run::Get<SettingsStore>();
  settings.SetString("UserName", user->name.empty() ? fmt::format("Player_{}", user->userId) : user->name);
  settings.SetString("UserId", std::to_string(user->userId));
  for (const char* key : kTokenKeys) Run::Get<ProtectedStore>().SetString(key, user->token);
  LogInfo("signed in as {}", user->userId);
}

void AccountFlow::Logout(bool clearData) {
  // Published before this method deletes anything.
  Publish(EventLogout{clearData});
  if (clearData) {
    Sdk().Logout();
    for (const char* key : kTokenKeys) Run::Get<ProtectedStore>().Delete(key);
    Run::Get<ProtectedStore>().Save();
  }
  auto& settings = Run::Get<SettingsStore>();
  // Happens in both cases and also removes the UserName and UserId that SaveUser wrote.
  settings.DeleteAll();
  settings.Save();
}

void AccountFlow::ReLogin() { ChangeAccount(); }

void AccountFlow::ApplyLinkUser(LoginUser userInfo) {
  // Saved first, so that the new user is in place when ReLogin publishes its events.
  LoginHelper::SaveUserInfo(std::move(userInfo));
  ReLogin();
}

void AccountFlow::DeleteAccount() { Forget(Delete()); }

}  // namespace game
