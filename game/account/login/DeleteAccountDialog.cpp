/*
 * Runs both steps of the deletion through one ShowStart. The first window compares the typed id
 * with its context and passes that context to the second, whose button deletes the account and
 * returns to the splash.
 */
#include "game/account/login/DeleteAccountDialog.h"

#include "engine/core/Run.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/login/SplashPanel.h"
#include "game/config/language/LanguageHelper.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(DeleteAccountDialog, UI::Dialog)
VIEW(DeleteAccountComfirmDialog, UI::Dialog)

void DeleteAccountDialog::ShowStart() {
  title->text = LanguageHelper::Text("delete_account_title");
  textContent1->text = LanguageHelper::Text("sure_delete_account");
  textContent2->text = LanguageHelper::Text("delete_account_related");
  // The second window has neither of these parts, so each is tested before it is used.
  if (textContentId) textContentId->text = "ID: " + dialogContext;
  if (inputField) inputField->placeholder = LanguageHelper::Text("account_delete_input_preaceholder");
  sureButton->text = LanguageHelper::Text("confirm");
  cancelButton->text = LanguageHelper::Text("cancel");
  sureButton->onClick.Add([this] { OnClickConfirm(); });
}

void DeleteAccountDialog::OnClickConfirm() {
  // The text must equal the id exactly: for "1024", a typed "124" brings the toast and the window
  // stays.
  if (!inputField || inputField->text != dialogContext) return Toast("input_correct_id");
  UI::Show<DeleteAccountComfirmDialog>(dialogContext);
  Close();
}

// Reached through the handler that the base's ShowStart adds, as the method is virtual; no id is
// compared again.
void DeleteAccountComfirmDialog::OnClickConfirm() {
  AccountFlow::DeleteAccount();
  Run::Get<SplashPanel>().Show(false, true);
}

}  // namespace game
