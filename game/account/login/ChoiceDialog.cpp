/*
 * Asks whether to go on with the account that was found. A "yes" stores it and shows the splash
 * again; a "no" keeps the stored one and tells the listeners to go on with that.
 */
#include "game/account/login/ChoiceDialog.h"

#include "engine/core/EventBus.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(ChoiceDialog, UI::Dialog)

void ChoiceDialog::ShowStart() {
  title->text = LanguageHelper::Text("login_ead_title");
  // found is read without a test, so whoever opens this dialog must pass an account.
  textContent->text = LanguageHelper::Format("login_ead_content1", dialogContext.found->userId);
  sureButton->text = LanguageHelper::Text("YES");
  cancelButton->text = LanguageHelper::Text("NO");
  sureButton->onClick.Add([this] { OnClickConfirm(); });
  cancelButton->onClick.Add([this] { OnClickNo(); });
}

void ChoiceDialog::OnClickConfirm() {
  // Stored before the splash returns, because the launch goes on with the stored account.
  LoginHelper::SaveUserInfo(dialogContext.found);
  Close();
  Run::Get<GameManager>().ReShowSplash();
}

void ChoiceDialog::OnClickNo() {
  Close();
  Publish(EventSyncUserData{});
  Toast("account_link_failed");
}

}  // namespace game
