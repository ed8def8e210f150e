/*
 * Links the pause window to the two questions that may follow it. Whether an animal was taken
 * decides if a choice acts at once or opens a question first, and the questions show the stars of
 * the current try. Leaving and beginning anew are both done by the launcher.
 */
#include "game/minigames/tilematch/ui/PauseDialogs.h"

#include "game/minigames/tilematch/shell/GameLauncher.h"

namespace game::AnimalMatch {

VIEW(PauseDialog, Dialogs::Dialog)
VIEW(EndDialog, Dialogs::Dialog)
VIEW(ReplayDialog, Dialogs::Dialog)

namespace {

// They count only once the level is won.
void ShowStarsAtStake(StateRoot& look, Text& count) {
  const GameLauncher* game = GameLauncher::Get();
  // Without a launcher the count is 0, which gives the look "Nothing" and the text "x0".
  const int stars = game ? game->Battle().Match().starNum : 0;
  look.SetCurrentState(stars > 0 ? "Stars" : "Nothing");
  count.Set(fmt::format("x{}", stars));
}

}  // namespace

void PauseDialog::Show() {
  // Read once on opening and copied into both handlers.
  const bool isAtStake = GameLauncher::Get()->Battle().Match().clickNum > 0;
  resumeBtn->onClick.Add([this] { Close(); });
  tryAgainBtn->onClick.Add([this, isAtStake] {
    Close();
    // Before the first pick the board is still as it was dealt, so closing is all that beginning
    // anew needs.
    if (isAtStake) CurrentStatus().OpenUI<ReplayDialog>(DialogShowOption::kToast);
  });
  homeBtn->onClick.Add([this, isAtStake] {
    Close();
    if (!isAtStake) return GameLauncher::BackToIsland();
    CurrentStatus().OpenUI<EndDialog>(DialogShowOption::kToast);
  });
}

void EndDialog::Show() {
  ShowStarsAtStake(*look, *txt_starNum);
  resumeBtn->onClick.Add([this] { Close(); });
  homeBtn->onClick.Add(GameLauncher::BackToIsland);
}

void ReplayDialog::Show() {
  ShowStarsAtStake(*look, *txt_starNum);
  confirmBtn->onClick.Add([] {
    if (GameLauncher* game = GameLauncher::Get()) game->ReStartMatchGame();
  });
}

}  // namespace game::AnimalMatch
