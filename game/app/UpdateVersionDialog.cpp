/*
 * Shows a notice about a new version whose one button, labelled with the text for quitting, closes
 * the dialog; the closing then asks the game's window to close, which ends the main loop.
 */
#include "game/app/UpdateVersionDialog.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(UpdateVersionDialog, UI::Dialog, "Login/UpdateVersionDialog")

void UpdateVersionDialog::ShowDialog(int version) {
  GameManager::UIModule().ShowDialog<UpdateVersionDialog>(version);
}

void UpdateVersionDialog::Awake() {
  confirm->onClick
      .Subscribe([this] {
        LogInfo("跳转进行版本更新");
        Close();
      })
      .Keep();
}

void UpdateVersionDialog::ShowStart() {
  UI::Dialog::ShowStart();
  title->Set(LanguageHelper::LocalText("notice"));
  content->Set(LanguageHelper::LocalText("update_version_content"));
  confirm->text = LanguageHelper::LocalText("quit_game");
}

void UpdateVersionDialog::CloseStart() {
  UI::Dialog::CloseStart();
  // This hangs on the closing and not on the tap, so the button's handler only needs to call
  // Close.
  Run::Get<Window>().AskToClose();
}

}  // namespace game
