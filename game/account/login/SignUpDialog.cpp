/*
 * Starts a login and waits for EventSyncUserData, then saves the user and hands the user id, as
 * text, and the token to the dialog's callback.
 */
#include "game/account/login/SignUpDialog.h"

#include "engine/core/Log.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/sdk/LoginHelper.h"

namespace game {

VIEW(SignUpDialog, UI::Dialog)

void SignUpDialog::Start() {
  Listen<EventSyncUserData>([this] { LoginWithToken(); });
  AccountFlow::LaunchLogin();
}

void SignUpDialog::LoginWithToken() {
  if (const LoginUser guest = LoginHelper::GetGuestUserInfo()) LogInfo("the guest is {}", guest->userId);
  AccountFlow::SaveUser();
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  // Copied out first, so the callback can run after Close.
  const Context signUp = dialogContext;
  Close();
  if (signUp) signUp(std::to_string(user->userId), user->token);
}

}  // namespace game
