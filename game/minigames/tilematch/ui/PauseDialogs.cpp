#include "game/minigames/tilematch/ui/PauseDialogs.h"

#include "engine/core/Run.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"

namespace game::AnimalMatch {

VIEW(PauseDialog, Dialogs::Dialog)
VIEW(EndDialog, Dialogs::Dialog)
VIEW(ReplayDialog, Dialogs::Dialog)

namespace {

std::string StarsInReach() {
  const GameLauncher* game = GameLauncher::Get();
  return fmt::format("x{}", game ? game->Battle().Match().StarsInReach() : 0);
}

// Before the first tap there is nothing to lose by leaving.
bool HasBegun() {
  const GameLauncher* game = GameLauncher::Get();
  return game && game->Battle().Match().clickNum > 0;
}

}  // namespace

void PauseDialog::Show() {
  resumeBtn->onClick.Add([this] { Close(); });
  tryAgainBtn->onClick.Add([this] {
    Close();
    CurrentStatus().OpenUI<ReplayDialog>(DialogShowOption::kToast);
  });
  homeBtn->onClick.Add([this] {
    if (!HasBegun()) return GameLauncher::BackToIsland();
    Close();
    CurrentStatus().OpenUI<EndDialog>(DialogShowOption::kToast);
  });
}

void EndDialog::Show() {
  txt_starNum->Set(StarsInReach());
  resumeBtn->onClick.Add([this] { Close(); });
  homeBtn->onClick.Add(GameLauncher::BackToIsland);
}

void ReplayDialog::Show() {
  txt_starNum->Set(StarsInReach());
  confirmBtn->onClick.Add([] {
    if (GameLauncher* game = GameLauncher::Get()) game->ReStartMatchGame();
  });
}

}  // namespace game::AnimalMatch
