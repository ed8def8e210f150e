/*
 * Fills in the translated texts when the dialog is shown and wires its one button. The dialog
 * signs nobody in itself: ReShowSplash leads back to the splash.
 */
#include "game/account/login/TopMarkDialog.h"

#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(TopMarkDialog, UI::Dialog)

void TopMarkDialog::ShowStart() {
  title->text = LanguageHelper::LocalText("signed_in_elsewhere");
  content->text = LanguageHelper::LocalText("signed_in_elsewhere_content");
  signInButton->text = LanguageHelper::LocalText("sign_in_again");
  signInButton->onClick.Add([] {
    LogInfo("顶号重新登录");
    Run::Get<GameManager>().ReShowSplash();
  });
}

}  // namespace game
