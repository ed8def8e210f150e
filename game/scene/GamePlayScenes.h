// Into the scene of a mini-game, and back to the home island.
#pragma once
#include <functional>
#include <optional>
#include <string>

#include "engine/core/Holds.h"
#include "engine/core/Run.h"
#include "engine/core/Task.h"
#include "game/shell/BaseModule.h"

namespace game {

// How a mini-game is played. The actions may be empty.
struct IGamePlayStatus {
  ModuleType moduleType;  // the modules that are updated meanwhile, beside the common ones
  std::string scenePath;
  std::function<void()> beforeEnterScene, onExit;
  std::function<void()> onBackToMainScene;  // once the home island is there again
};

class GamePlayScenes {
 public:
  // Does nothing while another one is played.
  void EnterGamePlayScene(IGamePlayStatus status);
  // Asks for the player's state again, which has changed meanwhile, and shows the home island.
  void BackMainScene(bool destroyOldScene);
  // The mini-game is over, though its scene is still there.
  void LeaveGamePlay();
  // Opens the lobby that the player had come from, runs what the mini-game that was left last wanted to have
  // done at home, and lets the clouds part over that. Once.
  void RunLastOnBackToMainScene();

  bool GetIsMainGamePlay() const { return !current_; }
  // Some games are a window over the island, and no scene of their own. They hold this while they are played.
  Holds windows;
  // News of the farm wait meanwhile.
  bool IsAnyPlayed() const { return current_ || windows; }
  ModuleType GetCurrentModuleType() const { return Run::Get<Situation>().moduleType; }
  void SetModuleType(ModuleType type) { Run::Get<Situation>().moduleType = type; }

  // Clouds that a mini-game brought when it was entered or left still cover the screen.
  bool backFlag = false;
  // What the player shall see instead is there: those clouds go.
  void LiftClouds();

 private:
  Task<> SwitchSceneAsync(std::string scene);
  Task<> DelayBackMainScene(bool destroyOldScene);

  std::optional<IGamePlayStatus> current_;
  std::function<void()> lastOnBackToMainScene_, wayBack_;
};

}  // namespace game
