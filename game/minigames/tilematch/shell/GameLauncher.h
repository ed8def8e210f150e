// The scene of animal tiles: its camera, the meadow round the board, and the way from one match to the
// next and back home.
#pragma once
#include "engine/stage/Camera.h"
#include "game/minigames/tilematch/app/ApplicationStatus.h"
#include "game/minigames/tilematch/shell/BattleController.h"
#include "game/shell/MonoSingleton.h"

namespace game::AnimalMatch {

// A match is played, from its scene's start on.
class BattleStatus : public ApplicationStatusBase {
 public:
  void OnEnterStatus() override;
};

// A scene for what is being built. Nothing enters it.
class DevelopmentStatus : public ApplicationStatusBase {
 public:
  void OnEnterStatus() override;
};

class GameLauncher : public MonoSingleton<GameLauncher> {
 public:
  static void DefineScene();
  // Null while another scene is played.
  static GameLauncher* Get() { return Find(); }

  BattleController& Battle() const { return *battle_; }
  Camera& MatchCamera() const { return *camera_; }

  // The level that the player has reached.
  void StartMatch();
  // The same from behind the loading screen.
  void ReStartMatchGame();
  static void BackToIsland();

  void Start() override;
  void Update() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  std::vector<ChessMsg> CellsOf(int level) const;
  void CameraAdapter();
  void MoveToTarget(int level);
  // False: the level can't be played, and it goes home.
  bool SetUpLevel();
  void ShowLevel();
  Task<> Reload(std::stop_token stop);

  Ref<BattleController> battle_;
  Ref<Camera> camera_;
  Ref<Object> labels_;
  Subscriptions oneFinger_;
  float aspect_ = 0;  // of the window that the camera was set up for
  int slots_ = 0;
};

}  // namespace game::AnimalMatch
