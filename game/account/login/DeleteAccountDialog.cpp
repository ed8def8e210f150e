#include "game/account/login/DeleteAccountDialog.h"

#include "engine/core/Run.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/login/SplashPanel.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(DeleteAccountDialog, UI::Dialog, "Login/DeleteAccountDialog")
VIEW(DeleteAccountComfirmDialog, UI::Dialog, "Login/DeleteAccountComfirmDialog")

void DeleteAccountDialog::ShowDialog(std::string userId) {
  GameManager::UIModule().ShowDialog<DeleteAccountDialog>(std::move(userId));
}

void DeleteAccountDialog::ShowStart() {
  Dialog::ShowStart();
  title->text = LanguageHelper::Text("delete_account_title");
  textContent1->text = LanguageHelper::Text("sure_delete_account");
  textContent2->text = LanguageHelper::Text("delete_account_related");
  if (textContentId) textContentId->text = "ID:" + *Context<std::string>();
  if (inputField) inputField->placeholder = LanguageHelper::Text("account_delete_input_preaceholder");
  sureButton->text = LanguageHelper::Text("confirm");
  cancelButton->text = LanguageHelper::Text("cancel");
  sureButton->onClick.Add([this] { OnClickConfirm(); });
  cancelButton->onClick.Add([this] { Close(); });
  exitButton->onClick.Add([this] { Close(); });
}

void DeleteAccountDialog::OnClickConfirm() {
  if (!inputField || inputField->text != *Context<std::string>())
    return EventTipMessage::ShowTipMessage(LanguageHelper::Text("input_correct_id"));
  GameManager::UIModule().ShowDialog<DeleteAccountComfirmDialog>();
  Close();
}

void DeleteAccountComfirmDialog::OnClickConfirm() {
  AccountFlow::DeleteAccount();
  Run::Get<SplashPanel>().Show(false, true);
}

}  // namespace game
