/*
 * Shows what the stored account is tied to and lets the player tie more, sign out or begin its
 * deletion. One table describes the outside services, and both the wiring of the buttons and the
 * drawing of their state walk through it; e-mail has a dialog of its own. Both ways of tying lead
 * back to RefreshAccountData, which asks LoginHelper and AccountSDK anew, so the dialog keeps no
 * state about the account.
 */
#include "game/account/login/BindAccountDialog.h"

#include "engine/core/Log.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/login/DeleteAccountDialog.h"
#include "game/account/login/EmailDialog.h"
#include "game/account/login/SplashPanel.h"
#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/Reconnection.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(BindAccountDialog, UI::Dialog)

namespace {

// Pointers to members let one constant table name the parts of whichever dialog is open. A new
// service needs a row here and its two parts in the class.
struct Service {
  int type;
  std::string_view logName;
  Part<Button> BindAccountDialog::*button;
  Part<Object> BindAccountDialog::*mark;
};
constexpr Service kServices[] = {
    {AuthType::Facebook, "BindFacebook", &BindAccountDialog::bindFbButton, &BindAccountDialog::fbSuccessObj},
    {AuthType::Google, "BindGooglePlay", &BindAccountDialog::bindGoogleButton,
     &BindAccountDialog::googleSuccessObj},
    {AuthType::AppleId, "BindApple", &BindAccountDialog::bindAppleButton,
     &BindAccountDialog::appleSuccessObj},
};

}  // namespace

void BindAccountDialog::ShowStart() {
  title->text = LanguageHelper::Text("account");
  account->text = "ID: " + LoginHelper::GetUserId();
  logOutButton->text = LanguageHelper::Text("log_out");
  deleteButton->text = LanguageHelper::Text("delete_account_title");
  // The account can be synced while this page is open, for instance after a "no" in ChoiceDialog.
  Listen<EventSyncUserData>([this] { RefreshAccountData(); });
  RefreshAccountData();

  // The reference to service stays good in the click handlers only because kServices has static
  // storage and outlives the loop.
  for (const Service& service : kServices)
    (this->*service.button)->onClick.Add([this, &service] { Bind(service.type, service.logName); });
  bindVelqButton->onClick.Add([this] { BindVelq(); });
  logOutButton->onClick.Add([this] { Logout(); });
  deleteButton->onClick.Add([this] { OnClickDeleteAccount(); });
}

void BindAccountDialog::RefreshAccountData() {
  bool isTied = LoginHelper::IsLogin(AuthType::Email), canBeTied = false;
  successObj->SetActive(isTied);
  for (const Service& service : kServices) {
    // A tied service keeps its button even where it isn't offered, or its mark would have no
    // button beside it.
    const bool tied = LoginHelper::IsLogin(service.type),
               offered = Run::Get<AccountSDK>().Offers(service.type);
    (this->*service.button)->object->SetActive(tied || offered);
    (this->*service.mark)->SetActive(tied);
    isTied |= tied;
    canBeTied |= offered;
  }
  // E-mail counts as tied from the start, so an account with nothing but an address doesn't get
  // this notice.
  noServices->SetActive(!isTied && !canBeTied);
  // A guest is to tie the account to something first. Where nobody can, the guest record is the way back.
  const LoginUser guest = LoginHelper::GetGuestUserInfo();
  const bool isKept = guest && LoginHelper::IsSelf(std::to_string(guest->userId));
  // With Google offered and nothing tied, a guest sees no sign-out. With no service offered it
  // appears, provided that the guest record names this very account.
  logOutButton->object->SetActive(isTied || (!canBeTied && isKept));
}

void BindAccountDialog::Bind(int type, std::string_view name) {
  if (LoginHelper::IsLogin(type)) return;
  LogInfo("BindAccountDialog {}", name);
  Forget(BindAccount(this, type));
}

// Static and with a Ref, since the window may be closed while BindPlatform is under way. Then only
// the drawing is left out; the waiting sign is still taken away.
Task<> BindAccountDialog::BindAccount(Ref<BindAccountDialog> dialog, int type) {
  Reconnection::ShowWaiting(true);
  if (const LoginUser user = LoginHelper::GetLoginUserInfo()) {
    const BindResult result = co_await AccountFlow::BindPlatform(type, user);
    LogInfo("BindAccount result {}", result.isBind);
    if (dialog) dialog->RefreshAccountData();
  } else {
    Toast("bind_account_failed");
  }
  Reconnection::EndWaiting();
}

void BindAccountDialog::BindVelq() {
  LogInfo("BindAccountDialog BindVelq");
  UI::Show<EmailDialog>({.onCloseAction = [self = Ref<BindAccountDialog>(this)] {
    if (self) self->RefreshAccountData();
  }});
}

void BindAccountDialog::Logout() {
  LogInfo("BindAccountDialog Logout");
  AccountFlow::Logout(true);
  Run::Get<SplashPanel>().Show(false, true);  // closes this dialog, too
}

void BindAccountDialog::OnClickDeleteAccount() {
  LogInfo("BindAccountDialog OnClickDeleteAccount");
  Close();
  // The id handed over here is the one that the player has to type there.
  DeleteAccountDialog::ShowDialog(LoginHelper::GetUserId());
}

}  // namespace game
