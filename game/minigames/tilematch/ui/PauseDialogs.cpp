#include "game/minigames/tilematch/ui/PauseDialogs.h"

#include "engine/core/Run.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"

namespace game::AnimalMatch {

VIEW(PauseDialog, Dialogs::Dialog)
VIEW(EndDialog, Dialogs::Dialog)
VIEW(ReplayDialog, Dialogs::Dialog)

namespace {

std::string StarsAtStake() {
  return Run::Get<SaveSystem>().Instance().currentlevel > BattleManager::kRandomLevelStarts ? "x3" : "x1";
}

}  // namespace

void PauseDialog::Show() {
  const bool isAtStake = GameLauncher::Get()->Battle().Match().clickNum > 0;
  resumeBtn->onClick.Add([this] { Close(); });
  tryAgainBtn->onClick.Add([this, isAtStake] {
    Close();
    if (isAtStake) CurrentStatus().OpenUI<ReplayDialog>(DialogShowOption::kToast);
  });
  homeBtn->onClick.Add([this, isAtStake] {
    Close();
    if (!isAtStake) return GameLauncher::BackToIsland();
    CurrentStatus().OpenUI<EndDialog>(DialogShowOption::kToast);
  });
}

void EndDialog::Show() {
  txt_starNum->Set(StarsAtStake());
  resumeBtn->onClick.Add([this] { Close(); });
  homeBtn->onClick.Add(GameLauncher::BackToIsland);
}

void ReplayDialog::Show() {
  txt_starNum->Set(StarsAtStake());
  confirmBtn->onClick.Add([] {
    if (GameLauncher* game = GameLauncher::Get()) game->ReStartMatchGame();
  });
}

}  // namespace game::AnimalMatch
