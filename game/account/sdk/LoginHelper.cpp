#include "game/account/sdk/LoginHelper.h"

#include "engine/core/Cipher.h"
#include "engine/core/Files.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/account/sdk/AccountSDK.h"

namespace game {

namespace {

constexpr const char* kPrefKey = "UserAuth";
constexpr const char* kDigestKey = "UserAuthDigest";
constexpr const char* kGuestKey = "GuestKey";  // opens the guest file

struct CurrentUser {
  LoginUser user, linked;
};
LoginUser& Current() { return Run::Get<CurrentUser>().user; }

std::string GuestUserInfoPath() { return Files::DataFolder() + "/LoginUserInfo/UserInfo_Guest"; }

// A text that is damaged counts as none: the player can still sign in.
LoginUser ReadUser(const std::string& json) {
  if (json.empty()) return nullptr;
  auto user = std::make_shared<LoginUserInfo>();
  if (FromJson(json, *user).empty() && user->IsWhole()) return user;
  AccountSDK::Log("the stored user can't be read");
  return nullptr;
}

std::string StoredUser() {
  const auto& store = Run::Get<ProtectedStore>();
  const std::string user = store.GetString(kPrefKey);
  // Older versions kept the user where anybody can read it.
  if (user.empty()) return Run::Get<SettingsStore>().GetString(kPrefKey);
  // With one wrong digit it is still a record, but one that the server refuses at every start.
  if (!store.Has(kDigestKey) || store.GetString(kDigestKey) == Sha256(user)) return user;
  AccountSDK::Log("the stored user is damaged");
  return "";
}

std::string GuestKey() {
  auto& store = Run::Get<ProtectedStore>();
  if (!store.Has(kGuestKey)) {
    store.SetString(kGuestKey, RandomKey());
    store.Save();
  }
  return store.GetString(kGuestKey);
}

}  // namespace

LoginUser LoginHelper::GetLoginUserInfo() {
  if (!Current()) Current() = ReadUser(StoredUser());
  return Current();
}

LoginUser& LoginHelper::LinkUser() { return Run::Get<CurrentUser>().linked; }

LoginUser LoginHelper::GetGuestUserInfo() {
  const std::string file = Files::Read(GuestUserInfoPath()).value_or("");
  // A sealed file may begin with any byte, also with that of JSON, which older versions wrote.
  if (const auto opened = Unseal(file, GuestKey())) return ReadUser(*opened);
  return ReadUser(file.starts_with('{') ? file : "");
}

void LoginHelper::SaveUserInfo(LoginUser userInfo) {
  Current() = std::move(userInfo);
  AccountSDK::Log("save user info ===> " + Current()->JsonWithoutToken());
  auto& store = Run::Get<ProtectedStore>();
  const std::string json = Current()->Json();
  store.SetString(kPrefKey, json);
  store.SetString(kDigestKey, Sha256(json));
  store.Save();
  Run::Get<SettingsStore>().Delete(kPrefKey);
}

void LoginHelper::SaveGuestUserInfo(const LoginUser& userInfo) {
  if (!userInfo) return;
  AccountSDK::Log("save guest user info ===> " + userInfo->JsonWithoutToken());
  Files::WritePrivate(GuestUserInfoPath(), Seal(userInfo->Json(), GuestKey()));
}

void LoginHelper::DeleteUserInfo() {
  if (!GetLoginUserInfo()) return;
  auto& store = Run::Get<ProtectedStore>();
  store.Delete(kPrefKey);
  store.Delete(kDigestKey);
  store.Save();
  Run::Get<SettingsStore>().Delete(kPrefKey);
  Current() = nullptr;
}

void LoginHelper::DeleteGuestUserInfo() { Files::Delete(GuestUserInfoPath()); }

bool LoginHelper::IsLogin(int authType) {
  const LoginUser user = GetLoginUserInfo();
  if (!user) return false;
  return authType == AuthType::None || std::ranges::count(user->login_auth_types, authType) > 0;
}

std::string LoginHelper::GetUserId() { return Current() ? std::to_string(Current()->userId) : ""; }

}  // namespace game
