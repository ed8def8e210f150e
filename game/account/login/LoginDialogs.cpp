/*
 * ExitDialog's button only shows the splash again. It stores nothing, so the other account must be
 * stored beforehand.
 */
#include "game/account/login/LoginDialogs.h"

#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(ExitDialog, UI::Dialog)
VIEW(LoginDialog, UI::Dialog)

void ExitDialog::ShowStart() {
  question->Set(LanguageHelper::Format("login_ead_content1", dialogContext.UserId));
  sureButton->onClick.Add([] { Run::Get<GameManager>().ReShowSplash(); });
}

}  // namespace game
