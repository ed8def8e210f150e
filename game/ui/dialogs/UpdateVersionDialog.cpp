/*
 * Words the notice and makes its button the way out. The button merely closes the dialog;
 * CloseStart, which belongs to closing, then asks the window to close, so the two must stay
 * together.
 */
#include "game/ui/dialogs/UpdateVersionDialog.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "game/config/language/LanguageHelper.h"

namespace game {

VIEW(UpdateVersionDialog, UI::Dialog)

void UpdateVersionDialog::Awake() {
  confirm->onClick.Add([this] {
    LogInfo("跳转进行版本更新");
    Close();
  });
}

void UpdateVersionDialog::ShowStart() {
  title->Set(LanguageHelper::LocalText("notice"));
  content->Set(LanguageHelper::LocalText("update_version_content"));
  confirm->text = LanguageHelper::LocalText("quit_game");
}

void UpdateVersionDialog::CloseStart() { Run::Get<Window>().AskToClose(); }

}  // namespace game
