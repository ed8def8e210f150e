#include "game/account/login/QuitGameDialog.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(QuitGameDialog, UI::Dialog, "Login/QuitGameDialog")

void QuitGameDialog::ShowDialog() { GameManager::UIModule().ShowDialog<QuitGameDialog>(); }

void QuitGameDialog::ShowStart() {
  Dialog::ShowStart();
  content->text = LanguageHelper::LocalText("quit_game_content");
  quitButton->text = LanguageHelper::LocalText("quit_game");
  quitButton->onClick.Add([] { Run::Get<Window>().AskToClose(); });
  closeButton->onClick.Add([this] { Close(); });
}

}  // namespace game
