// The scene of animal parking: plays a yard, shows what happens there, and leads from board to board and
// home.
#pragma once
#include <map>

#include "engine/core/Holds.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "game/minigames/merge/puzzle/scene/ChessPiecesMono.h"
#include "game/minigames/merge/puzzle/scene/ChessboardMap.h"
#include "game/shell/MonoSingleton.h"

namespace game {

class HuaRongDaoStartUI;

class PuzzleScene : public MonoSingleton<PuzzleScene> {
 public:
  static constexpr const char* kName = "HuaRongDaoScenes";
  static void DefineScene();
  // Null while another scene is played.
  static PuzzleScene* Get() { return Find(); }

  // A level from its beginning, in place of the present one.
  void ShowLatestLevelInfo(int level);
  void Replay() { ShowLatestLevelInfo(level_); }
  // The one to win next, wherever the player has been.
  void JumpToNextLevel();
  // Past a challenge, without stars.
  void Skip();
  void ReturnGame();

  // False before the first board, and on the way home.
  bool IsPlaying() const;
  const PuzzleYard& Yard() const { return *yard_; }
  int Level() const { return level_; }
  const std::vector<Ref<ChessPiecesMono>>& ChessPiecesObjs() const { return pieces_; }
  Camera& SceneCamera() const { return *camera_; }
  ChessboardMap& Map() const { return *map_; }
  // Opens it when it isn't there, as after a lost connection. Null on the way home.
  HuaRongDaoStartUI* Screen();
  // A swipe from a piece, x and z on the ground. False when it may still become a move.
  bool SlideChessPieces(int piece, Vec2 swipe);
  // It goes if there is only one way for it.
  void TapChessPieces(int piece);
  // It was touched, and stays.
  void ShakeChessPieces(int piece);

  // Whoever has lost this board more than once is shown the first move.
  bool NeedsHelp() const;

  // While it is held, nothing moves.
  Holds paused;

  void Start() override;
  void Update() override;

 private:
  Task<> Begin(std::stop_token stop);
  void ClearData();
  void ShowEvent(const PuzzleEvent& event);
  void Win();
  void Lose();
  void ShowOutcome();

  int level_ = 0;
  std::optional<PuzzleYard> yard_;
  std::vector<Ref<ChessPiecesMono>> pieces_;
  Ref<Camera> camera_;
  Ref<ChessboardMap> map_;
  Ref<Object> mapParent_, firstMove_;  // an arrow
  std::map<int, int> defeats_;         // on each board
  Ref<HuaRongDaoStartUI> screen_;
  int freshStars_ = 0;      // that the win has brought
  bool isSettled_ = false;  // and its end has been seen
  bool leaving_ = false;
  StopScope life_;
};

}  // namespace game
