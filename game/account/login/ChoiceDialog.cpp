#include "game/account/login/ChoiceDialog.h"

#include "engine/core/EventBus.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ChoiceDialog, UI::Dialog, "Login/ChoiceDialog")

namespace {

struct ChoiceDialogContext {
  std::string userId;  // of the account that was found
  LoginUser recoverAccount;
};

}  // namespace

void ChoiceDialog::ShowDialog(std::string userId, LoginUser recoverAccount) {
  GameManager::UIModule().ShowDialog<ChoiceDialog>(
      ChoiceDialogContext{std::move(userId), std::move(recoverAccount)});
}

void ChoiceDialog::ShowStart() {
  Dialog::ShowStart();
  title->text = LanguageHelper::Text("login_ead_title");
  textContent->text = LanguageHelper::Format("login_ead_content1", Context<ChoiceDialogContext>()->userId);
  sureButton->text = LanguageHelper::Text("YES");
  cancelButton->text = LanguageHelper::Text("NO");
  sureButton->onClick.Add([this] { OnClickConfirm(); });
  cancelButton->onClick.Add([this] { OnClickNo(); });
  exitButton->onClick.Add([this] { Close(); });
}

void ChoiceDialog::OnClickConfirm() {
  bindConfirm_ = true;
  Close();
  Run::Get<GameManager>().ReShowSplash();
}

void ChoiceDialog::OnClickNo() {
  Close();
  Publish(EventSyncUserData{});
  EventTipMessage::ShowTipMessage(LanguageHelper::Text("account_link_failed"));
}

void ChoiceDialog::CloseStart() {
  Dialog::CloseStart();
  if (!bindConfirm_) LoginHelper::SaveUserInfo(Context<ChoiceDialogContext>()->recoverAccount);
}

}  // namespace game
