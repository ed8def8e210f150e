/*
 * Puts up a spinner while the game waits, and takes it away again. ShowDialog opens it unless one
 * is open already, ShowStart sets its parts going, and GiveUp ends the wait after 15 seconds when
 * the opener asked for that. CloseThisDialog can be called at any moment: without an open dialog
 * it does nothing.
 */
#include "game/app/ReLoadingDialog.h"

#include "engine/animation/Tween.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "game/app/ReConnectDialog.h"
#include "game/config/language/LanguageHelper.h"
#include "game/net/WebsocketClient.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/WrittenDialog.h"

namespace game {

VIEW(ReLoadingDialog, UI::Dialog)

void ReLoadingDialog::ShowDialog(bool closeAllDialogs, bool showReconnectIfTimeout) {
  UIModule& ui = GameManager::UIModule();
  if (closeAllDialogs) CloseAllButWrittenDialog();
  // A dialog that is already open keeps the context it was opened with, so showReconnectIfTimeout
  // of a later call has no effect.
  if (!ui.FindDialog<ReLoadingDialog>()) UI::Show<ReLoadingDialog>({showReconnectIfTimeout});
}

void ReLoadingDialog::CloseThisDialog() {
  if (auto* open = GameManager::UIModule().FindDialog<ReLoadingDialog>()) open->Close();
}

void ReLoadingDialog::ShowStart() {
  // The button lies where the question before had its OK, and a second tap on that OK mustn't end the game.
  constexpr float kAppearsAfter = 3;
  confirmButton->object->SetActive(false);
  Invoke(kAppearsAfter, [this] { confirmButton->object->SetActive(true); });
  confirmButton->text = LanguageHelper::LocalText("quit_game");
  confirmButton->onClick.Add([this] {
    Run::Get<Window>().AskToClose();
    Close();
  });
  Tween::Turn(loadingImage->object, -360, {0, 0, 1}, rotationDuration,
              {.ease = Ease::Linear, .loops = Tween::kForever});
  if (dialogContext.showReconnectIfTimeout) Forget(GiveUp(Life()));
}

Task<> ReLoadingDialog::GiveUp(std::stop_token stop) {
  co_await Delay(15, stop);
  Close();
  if (!Run::Get<WebsocketClient>().IfWebSocketConnected()) ReConnectDialog::ShowDialog();
}

}  // namespace game
