// Signs the player in, and ties outside identities to accounts. Start it up before anything else. An
// operation throws when the account service can't be reached or makes no sense; then nothing is stored.
#pragma once
#include "engine/core/StopScope.h"
#include "game/account/sdk/AccountSettings.h"
#include "game/account/sdk/ThirdAction.h"

namespace game {

class AccountSDK {
 public:
  // May be called again. What is under way goes on with the old settings.
  void Startup(HttpSettings settings, HttpSettings emailSettings, AccountSettings acSettings);

  // Whether one can sign in that way on this device.
  bool Offers(int authType) const;

  // Who is to play when the game starts: the stored user, else the guest of this device, else a new guest.
  // Null when the account service refuses.
  Task<LoginUser> LaunchLogin();
  // Always makes a new account when it's for a guest.
  Task<LoginResult> Login(int authType);
  Task<LoginResult> EmailLogin(std::string email, std::string code);
  // Has a code sent to that address.
  Task<Core::Resp<>> EmailLogin(std::string email);
  // The guest account stays on this device.
  void Logout();

  // Ties an outside identity, or an e-mail address, to the account. When another account has it already, the
  // integrator says whether that one is stored in its place; if not, `isBind` is false, and `userInfo` is it.
  Task<BindResult> BindPlatform(int authType, LoginUser userInfo);
  Task<BindResult> EmailBind(std::string email, std::string code, LoginUser userInfo);
  // Ties a guest to the device's Google identity without asking. If another account has that identity, the
  // integrator is told, once on each device.
  Task<> AutoLink();

  // Deletes the signed-in account for good.
  Task<Core::Resp<>> AccountDelete();
  // The server doesn't know the signed-in account. This device tries it again at its next start, unless the
  // player has begun anew meanwhile: perhaps the wrong server was running.
  void PassOverAccount();

  static void Log(std::string_view log);

 private:
  using Link = ThirdAction::ThirdLinkResult;
  const LoginClient& Client() const;
  const ThirdAction& Third() const;
  Task<LoginResult> LoginGame(int authType, Link link);
  Task<LoginResult> LoginFailedToGetNew(ThirdBindInfo info);
  Task<LoginResult> ThirdPartBind(ThirdBindInfo info, LoginUser guest);
  Task<LoginResult> ThirdPartRegister(ThirdBindInfo info);
  Task<BindResult> ThirdBindGame(Link link, LoginUser userInfo);
  Task<BindResult> BindGame(ThirdBindInfo info, LoginUser userInfo);
  // A Google identity is good for one request only.
  Task<std::optional<ThirdBindInfo>> Refresh(ThirdBindInfo info);

  using Question = void (IAccountIntegrator::*)(int, std::function<void()>, std::function<void()>);
  Task<bool> Ask(Question question, int authType);

  int passedOver_ = 0;  // the id of that account

  AccountSettings settings_;
  std::shared_ptr<const LoginClient> client_;
  std::shared_ptr<const ThirdAction> thirdAction_;
  StopScope stop_;
};

}  // namespace game
