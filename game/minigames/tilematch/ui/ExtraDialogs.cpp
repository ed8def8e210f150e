#include "game/minigames/tilematch/ui/ExtraDialogs.h"

#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/shell/GameManager.h"

namespace game::AnimalMatch {

VIEW(CelebrateDialog, Dialogs::Dialog, "Dialogs/CelebrateDialog")
VIEW(LackStarDialog, Dialogs::Dialog, "Dialogs/LackStarDialog")
VIEW(SelectLevelsDialog, Dialogs::Dialog, "Dialogs/SelectLevelsDialog")
VIEW(ActivityMatchDialog, UI::Dialog, "ActiveityUI/ActivityMatchDialog")

void CelebrateDialog::Show() {
  Tween::To<&Group::alpha>(images.Get(), 0, 2, {.delay = 2.8f, .onComplete = [this] { Close(); }});
}

void LackStarDialog::Show() {
  continueButton->onClick.Add([this] {
    Close();
    if (GameLauncher* game = GameLauncher::Get()) game->StartMatch();
  });
}

void SelectLevelsDialog::Show() {
  UserData& user = Run::Get<SaveSystem>().Instance();
  levelsText->text = std::to_string(user.currentlevel);
  setButton->onClick.Add([this, &user] {
    const std::optional<int> level = PlayValues::NumberOf(levelsText->text);
    if (!level || *level < 1) return;
    user.currentlevel = *level;
    Run::Get<SaveSystem>().SaveUserData();
    Close();
    if (GameLauncher* game = GameLauncher::Get()) game->StartMatch();
  });
}

void ActivityMatchDialog::ShowDialog() {
  CollectModule::SendGetMatchData();
  UI::Show<ActivityMatchDialog>({});
}

void ActivityMatchDialog::ShowStart() {
  HuaRongDaoDialog::ShowStart();
  txt_endTime->Until(GameManager::CollectModule().matchEndTime, [this] { Close(); });
}

}  // namespace game::AnimalMatch
