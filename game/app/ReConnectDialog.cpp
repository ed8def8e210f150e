/*
 * Asks the player whether to connect again, and passes the answer to Reconnection. ShowDialog
 * notes whether the scene could show, clears other windows away and opens the dialog with that
 * context. From there it ends by confirming, by being dismissed, or by Withdraw when the question
 * is no longer needed.
 */
#include "game/app/ReConnectDialog.h"

#include "engine/core/Run.h"
#include "game/account/login/SplashPanel.h"
#include "game/app/ReLoadingDialog.h"
#include "game/config/language/LanguageHelper.h"
#include "game/net/WebsocketClient.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Reconnection.h"
#include "game/shell/Situation.h"
#include "game/ui/UIModule.h"
#include "game/ui/WrittenDialog.h"

namespace game {

VIEW(ReConnectDialog, UI::Dialog)

void ReConnectDialog::ShowDialog(bool ifGetConfig, std::string_view content) {
  // A player whose account is used on another device has to decide about that first, and a game that is too
  // old can only end.
  const UIModule& ui = GameManager::UIModule();
  if (IsOpen() || ui.GetDialogByName("TopMarkDialog") || ui.GetDialogByName("UpdateVersionDialog")) return;
  // Read before DisableShowScene, so that Withdraw knows the state from before the question.
  const bool couldShow = Run::Get<Situation>().canSceneShow;
  if (ifGetConfig) Run::Get<GameManager>().DisableShowScene();
  ifGetConfig ? GameManager::UIModule().CloseAllUIDialogAndFrame() : CloseAllButWrittenDialog();
  // While the splash shows, the dialog acts as if ifGetConfig had been asked for, although the
  // line above went by the argument alone.
  UI::Show<ReConnectDialog>({.ifGetConfig = ifGetConfig || Run::Get<SplashPanel>().IsShow(),
                             .content = std::string(content),
                             .couldShow = couldShow});
}

bool ReConnectDialog::IsOpen() { return GameManager::UIModule().FindDialog<ReConnectDialog>() != nullptr; }

// Closes without putting the question off and without giving the scene back, unlike Dismiss and
// Withdraw. Does nothing when no dialog is open.
void ReConnectDialog::CloseThisDialog() {
  if (auto* open = GameManager::UIModule().FindDialog<ReConnectDialog>()) open->Close();
}

void ReConnectDialog::Withdraw() {
  auto* open = GameManager::UIModule().FindDialog<ReConnectDialog>();
  if (!open) return;
  // Only ever restores permission: a scene that couldn't show before the question is left as it
  // is.
  if (open->dialogContext.couldShow) Run::Get<Situation>().canSceneShow = true;
  open->Close();
}

void ReConnectDialog::ShowStart() {
  title->Set(LanguageHelper::LocalText("reconnect"));
  content->Set(LanguageHelper::LocalText(dialogContext.content));
  closeButton->object->SetActive(!dialogContext.ifGetConfig);  // there is no game to go back to
  confirmButton->text = LanguageHelper::LocalText("confirm");
  confirmButton->onClick.Add([this] { OnClickConfirm(); });
}

void ReConnectDialog::Dismiss() {
  // Tells Reconnection that the player declined for now, which closing alone wouldn't.
  Run::Get<Reconnection>().PutOffQuestion();
  Close();
}

void ReConnectDialog::OnClickConfirm() {
  // Copied before Close, so the choice between a new sign-in and a plain reconnect doesn't depend
  // on the closed dialog.
  const bool ifReLogin = dialogContext.ifGetConfig;
  Close();
  if (dialogContext.isConnect) return;
  Run::Get<Reconnection>().ReConnectServer(ifReLogin);
  // Without a connection the player is being asked for an account.
  if (Run::Get<WebsocketClient>().IfWebSocketConnected()) ReLoadingDialog::ShowDialog(true, true);
  FirebaseAnalyticsUtil::LogDialogButtonClickEvent("ReConnectDialog", "AgreeBtn");
}

}  // namespace game
