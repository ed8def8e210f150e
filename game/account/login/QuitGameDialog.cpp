#include "game/account/login/QuitGameDialog.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/scene/World.h"
#include "game/config/language/LanguageHelper.h"
#include "game/social/friends/FriendsSite.h"

namespace game {

VIEW(QuitGameDialog, UI::Dialog)

void QuitGameDialog::ShowStart() {
  content->text = LanguageHelper::LocalText("quit_game_content");
  if (const auto* site = Run::Get<World>().FindByType<FriendsSite>()) content->text += site->Farewell();
  quitButton->text = LanguageHelper::LocalText("quit_game");
  stayButton->text = LanguageHelper::LocalText("quit_game_stay");
  quitButton->onClick.Add([] { Run::Get<Window>().AskToClose(); });
}

}  // namespace game
