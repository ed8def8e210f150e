/*
 * Builds the records that tell the scene code what to do on the way into and out of three
 * mini-game scenes. In each function the callbacks share one Hold: beforeEnterScene fills it and
 * onBackToMainScene ends it, so one hold on the home screen spans the whole visit. Whatever a game
 * switches on before entry, such as music, frame rate or weather, has to be undone in one of its
 * two later callbacks.
 */
#include "game/minigames/hub/GamePlayStatus.h"

#include "game/minigames/hub/CollectModule.h"
#include "game/net/Underway.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/hud/PlayerUI.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/dialogs/DialogUtil.h"

namespace game {
namespace {

constexpr std::string_view kGameMusic = "Assets/halcyraartresource/Sound/NormalGameBGM.wav";

// The volume outlasts the piece, so both ways have to set it: the puzzle goes in with 0.5, and its
// onExit passes 1 again.
void PlayMusic(std::string_view piece, float volume) {
  SoundModule& sound = GameManager::SoundModule();
  sound.PlayMusic(piece);
  sound.SetBgMusicVolume(volume);
}

}  // namespace

IGamePlayStatus HuaRongDaoGamePlayStatus() {
  // Two callbacks that run long after this function has returned need the very same hold;
  // capturing it by value would give each a copy, and ending one would not end the other.
  const auto screen = std::make_shared<Hold>();
  return {.moduleType = ModuleType::Common,
          .scenePath = "HuaRongDaoScenes",
          .beforeEnterScene =
              [screen] {
                PlayMusic(kGameMusic, 0.5f);
                CollectModule::UpdateFps(CollectModule::FpsType::Fps60);
                *screen = Run::Get<TheUI>().EditModeShow();
                GameManager::WeatherModule().OpenSwitchWeather(EnvironmentType::Noon);
              },
          .onExit =
              [] {
                PlayMusic(SoundModule::BgPath, 1);
                CollectModule::RestoreDefaultFps();
              },
          .onBackToMainScene =
              [screen] {
                screen->End();
                GameManager::WeatherModule().CloseSwitchWeather();
              }};
}

IGamePlayStatus MatchGamePlayStatus() {
  const auto screen = std::make_shared<Hold>();
  return {.moduleType = ModuleType::Match,
          .scenePath = GameSceneManager::kMatch,
          .beforeEnterScene = [screen] { *screen = Run::Get<TheUI>().EditModeShow(); },
          .onExit = [] { Run::Get<DialogUtil>().CloseAll(); },
          .onBackToMainScene = [screen] { screen->End(); }};
}

IGamePlayStatus IslandGamePlayStatus() {
  const auto screen = std::make_shared<Hold>();
  return {.moduleType = ModuleType::Island,
          .scenePath = GameSceneManager::kIsland,
          .beforeEnterScene =
              [screen] {
                *screen = Run::Get<TheUI>().IsLandPlayerUIAmin();
                // There may be no home screen at this moment, hence the test here and again on the
                // way back.
                if (PlayerUI* home = Run::Get<TheUI>().Screen()) home->ShowIsLandUI();
                GameManager::WeatherModule().OpenSwitchWeather(EnvironmentType::Noon);
              },
          .onExit =
              [] {
                Underway::Drop("activity.island.info");
                Run::Get<DialogUtil>().CloseAll();
                GameManager::WeatherModule().CloseSwitchWeather();
                GameManager::UIModule().CloseAll();
              },
          .onBackToMainScene =
              [screen] {
                screen->End();
                if (PlayerUI* home = Run::Get<TheUI>().Screen()) home->HideIsLandUI();
              }};
}

}  // namespace game
