/*
 * Connects the buttons, timers and events of six side windows to the match launcher, the scene
 * tool and the event channels. Windows that start a match look the launcher up at the tap and do
 * nothing more if it is null. The loading window works across a scene load: its bar runs while the
 * scene comes in, and only then does it close and hand over to the collect module.
 */
#include "game/minigames/tilematch/ui/ExtraDialogs.h"

#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/app/SceneManagerTool.h"
#include "game/minigames/tilematch/events/MatchEvents.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/scene/GameSceneManager.h"
#include "game/shell/GameManager.h"

namespace game::AnimalMatch {

VIEW(CelebrateDialog, Dialogs::Dialog)
VIEW(LackStarDialog, Dialogs::Dialog)
VIEW(SelectLevelsDialog, Dialogs::Dialog)
VIEW(LoadingDialog, Dialogs::Dialog)
VIEW(DialogueMaskController, Dialogs::Dialog)
VIEW(ActivityMatchDialog, UI::Dialog)

void CelebrateDialog::Show() {
  EventForLogic::SendMessage(EventLogicType::ShowCelebrateEffect);
  Invoke(0.3f, [] {
    EventForLogic::SendMessage(EventLogicType::AIChangeCelebrateFsm, true);
    EventForLogic::SendMessage(EventLogicType::RebuildAll);
  });
  // With a delay of 2.8 and a length of 2 the fade ends about 4.8 seconds after opening.
  // RebuildOver, heard below, can close the window sooner.
  Tween::To<&Group::alpha>(images.Get(), 0, 2, {.delay = 2.8f, .onComplete = [this] {
                                                  Close();
                                                  EventForLogic::SendMessage(EventLogicType::ClearOver);
                                                }});
  Listen<EventForLogic>([this](const EventForLogic& event) {
    if (event.type == EventLogicType::RebuildOver) Close();
  });
}

void LackStarDialog::Show() {
  continueButton->onClick.Add([this] {
    Close();
    if (GameLauncher* game = GameLauncher::Get()) game->StartMatch();
  });
}

void SelectLevelsDialog::Show() {
  // The click handler keeps this reference, so the save data must outlive the window.
  UserData& user = Run::Get<SaveSystem>().Instance();
  levelsText->text = std::to_string(user.currentlevel);
  setButton->onClick.Add([this, &user] {
    const std::optional<int> level = ParseNumber<int>(levelsText->text);
    // Text that is no number, or a level below 1, leaves the window open and the saved level as it
    // was.
    if (!level || *level < 1) return;
    user.currentlevel = *level;
    Run::Get<SaveSystem>().SaveUserData();
    Close();
    if (GameLauncher* game = GameLauncher::Get()) game->StartMatch();
  });
}

void LoadingDialog::Show() {
  loadingSlider->value = 0.017f;
  Tween::To<&Slider::value>(loadingSlider.Get(), 0.3f, 2);
  auto& scenes = Run::Get<SceneManagerTool>();
  scenes.UnloadScene(GameSceneManager::kMatchLaunch);  // left from the last time
  // Loading may end after the window has gone, so the token is asked before any member is touched.
  const auto onLoaded = [this, life = Life()] {
    if (life.stop_requested()) return;
    // Without this, a load that takes less than two seconds would leave the first tween pulling
    // the bar back towards 0.3.
    Tween::KillAll(loadingSlider);
    loadingSlider->value = 0.8f;
    Tween::To<&Slider::value>(loadingSlider.Get(), 0.9f, 1, {.onComplete = [this] {
                                Close();
                                GameManager::CollectModule().EnterMatchGame();
                              }});
  };
  scenes.LoadScene(GameSceneManager::kMatchLaunch, onLoaded, SceneManagerTool::Mode::Additive);
}

void DialogueMaskController::Show() {
  bgButton->onClick.Add([this] { SendCloseEvent(); });
}
// A tap and the back key both end here, so listeners hear of the closing either way.
void DialogueMaskController::SendCloseEvent() {
  Close();
  EventForUI::SendMessage(EventUIType::CloseDialogueMask);
}

void ActivityMatchDialog::ShowDialog() {
  CollectModule::SendGetMatchData();
  UI::Show<ActivityMatchDialog>({});
}

void ActivityMatchDialog::ShowStart() {
  HuaRongDaoDialog::ShowStart();
  if (txt_endTime)  // it closes at once between two seasons
    txt_endTime->Until(GameManager::CollectModule().matchEndTime, [this] { Close(); });
}

}  // namespace game::AnimalMatch
