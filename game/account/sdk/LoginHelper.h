// The signed-in account, as this device remembers it, and the guest account, which outlives a sign-out.
#pragma once
#include <string>
#include <string_view>

#include "game/account/sdk/Defines.h"

namespace game {

class LoginHelper {
 public:
  // Null without one, and for one that is damaged.
  static LoginUser GetLoginUserInfo();
  static LoginUser GetGuestUserInfo();

  static void SaveUserInfo(LoginUser userInfo);
  static void ChangeUserInfo(LoginUser editUserInfo) { SaveUserInfo(std::move(editUserInfo)); }
  static void SaveGuestUserInfo(const LoginUser& userInfo);
  static void DeleteUserInfo();
  static void DeleteGuestUserInfo();

  // Whom the automatic link of a guest has found: the identity had an account already. Null without one.
  static LoginUser& LinkUser();

  // Whether there is a user who has signed in that way before.
  static bool IsLogin(int authType);
  // Empty until the user was asked for.
  static std::string GetUserId();
  static bool IsSelf(std::string_view userId) { return userId == GetUserId(); }
};

}  // namespace game
