/*
 * Asks before the game is left. With the main scene loaded it gives reasons to return and the
 * nearest goal, otherwise a plain question. The quit button only asks the window to close.
 */
#include "game/account/login/QuitGameDialog.h"

#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "game/config/language/LanguageHelper.h"
#include "game/shell/Situation.h"
#include "game/tasks/ReasonsToReturn.h"
#include "game/tasks/TaskButton.h"
#include "game/tasks/TaskTitles.h"

namespace game {

VIEW(QuitGameDialog, UI::Dialog)

void QuitGameDialog::ShowGoal() {
  const TaskButton* clipboard = TaskButton::Instance();
  // A missing clipboard and one without a goal both give nullopt. The goal is then hidden, and the
  // return keeps *next from being read.
  const auto next = clipboard ? clipboard->NearestGoal() : std::nullopt;
  goal->SetActive(next.has_value());
  if (!next) return;
  goalPicture->sprite = TaskTitles::GetTaskIcon(*next);
  goalText->Set(TaskTitles::GetTaskTitle(*next));
}

void QuitGameDialog::ShowStart() {
  const bool isHome = Run::Get<Situation>().isMainSceneLoaded;
  content->text = isHome ? ReasonsToReturn(3) : LanguageHelper::LocalText("quit_game_content");
  if (isHome) ShowGoal();
  quitButton->text = LanguageHelper::LocalText("quit_game");
  stayButton->text = LanguageHelper::LocalText("quit_game_stay");
  quitButton->onClick.Add([] { Run::Get<Window>().AskToClose(); });
}

}  // namespace game
