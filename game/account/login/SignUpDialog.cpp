#include "game/account/login/SignUpDialog.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(SignUpDialog, UI::Dialog, "Login/SignUpDialog")

using SignUp = std::function<void(std::string, std::string)>;

void SignUpDialog::ShowDialog(SignUp signUp) {
  GameManager::UIModule().ShowDialog<SignUpDialog>(std::move(signUp));
}

void SignUpDialog::Start() {
  subscriptions_ += Subscribe<EventSyncUserData>([this](const EventSyncUserData&) { LoginWithToken(); });
  AccountFlow::LaunchLogin();
}

void SignUpDialog::LoginWithToken() {
  if (const LoginUser guest = LoginHelper::GetGuestUserInfo()) LogInfo("the guest is {}", guest->userId);
  AccountFlow::SaveUser();
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  const SignUp signUp = *Context<SignUp>();
  Close();
  if (signUp) signUp(std::to_string(user->userId), user->token);
}

}  // namespace game
