/*
 * Shows the signed-in account and lets the player tie it to a platform, sign out or go on to
 * delete it. ShowStart fills in the texts and connects the buttons. RefreshAccountData sets the
 * marks from LoginHelper, at the start, after a bind and at each EventSyncUserData. Binding runs
 * as a detached task, so the dialog may be gone before the answer comes.
 */
#include "game/account/BindAccountDialog.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/account/AccountFlow.h"
#include "game/account/DeleteAccountDialog.h"
#include "game/account/LoginHelper.h"
#include "game/account/SplashPanel.h"
#include "game/config/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/shell/ReLoadingDialog.h"
#include "game/ui/EventTipMessage.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(BindAccountDialog, UI::Dialog, "Login/BindDialog")

void BindAccountDialog::ShowDialog() { GameManager::UIModule().ShowDialog<BindAccountDialog>(); }

void BindAccountDialog::ShowStart() {
  Dialog::ShowStart();
  title->text = LanguageHelper::Text("account");
  account->text = "ID:" + LoginHelper::GetUserId();
  logOutButton->text = LanguageHelper::Text("log_out");
  deleteButton->text = LanguageHelper::Text("delete_account_title");
  subscriptions_ += Subscribe<EventSyncUserData>([this](const EventSyncUserData&) { RefreshAccountData(); });
  // The event tells of later changes only, so the first look is set here.
  RefreshAccountData();

  closeBtn->onClick.Add([this] { Close(); });
  bindFbButton->onClick.Add([this] { Bind(AuthType::Facebook, "BindFacebook"); });
  bindGoogleButton->onClick.Add([this] { Bind(AuthType::Google, "BindGooglePlay"); });
  bindAppleButton->onClick.Add([this] { Bind(AuthType::AppleId, "BindApple"); });
  logOutButton->onClick.Add([this] { Logout(); });
  deleteButton->onClick.Add([this] { OnClickDeleteAccount(); });
}

// A guest would never find back into the account: only one that is tied to something may sign out.
void BindAccountDialog::RefreshAccountData() {
  const bool facebook = LoginHelper::IsLogin(AuthType::Facebook);
  const bool google = LoginHelper::IsLogin(AuthType::Google);
  const bool apple = LoginHelper::IsLogin(AuthType::AppleId);
  fbSuccessObj->SetActive(facebook);
  googleSuccessObj->SetActive(google);
  appleSuccessObj->SetActive(apple);
  logOutButton->object->SetActive(facebook || google || apple);
}

void BindAccountDialog::Bind(int type, std::string_view name) {
  // A platform that is tied already ignores the tap.
  if (LoginHelper::IsLogin(type)) return;
  LogInfo("BindAccountDialog {}", name);
  Forget(BindAccount(this, type));
}

// Holds a Ref instead of using this, since the dialog can be closed during the wait. It has to be
// tested again after each co_await.
Task<> BindAccountDialog::BindAccount(Ref<BindAccountDialog> dialog, int type) {
  ReLoadingDialog::ShowDialog(false, true);
  if (const LoginUser user = LoginHelper::GetLoginUserInfo()) {
    const BindResult result = co_await AccountFlow::BindPlatform(type, user);
    // Only logged here: BindPlatform itself shows the toast or the choice when binding fails.
    LogInfo("BindAccount result {}", result.isBind);
    if (dialog) dialog->RefreshAccountData();
  } else {
    EventTipMessage::ShowTipMessage("Bind account failed");
  }
  ReLoadingDialog::CloseThisDialog();
}

void BindAccountDialog::Logout() {
  LogInfo("BindAccountDialog Logout");
  // Clears tokens and settings before the panel offers the ways to sign in.
  AccountFlow::Logout(true);
  Run::Get<SplashPanel>().Show(false, true);  // closes this dialog, too
}

void BindAccountDialog::OnClickDeleteAccount() {
  LogInfo("BindAccountDialog OnClickDeleteAccount");
  // The dialog closes first, so what follows uses none of its members. Nothing is deleted here;
  // the next dialog gets the user id.
  Close();
  DeleteAccountDialog::ShowDialog(LoginHelper::GetUserId());
}

}  // namespace game
