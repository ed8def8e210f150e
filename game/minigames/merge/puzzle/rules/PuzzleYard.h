// A board as it lives: animals slide and bump, leave for the road round the yard, queue there and go out at
// the top left; walkers pace; time runs. It has no picture, so that a test can play it at any frame rate.
//
//   PuzzleYard yard(tables, 1);
//   yard.Move(0, ChessPiecesMove::Up);
//   yard.Step(1 / 60.);
//   for (const PuzzleEvent& event : yard.TakeEvents()) …
#pragma once
#include <limits>
#include <optional>

#include "game/minigames/merge/puzzle/rules/PuzzleBoard.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTuning.h"

namespace game {

struct PuzzleEvent {
  enum Kind {
    Drives,  // its legs move
    Stops,
    Bumps,  // against `other`; -1 when that has gone on meanwhile
    LeavesBoard,
    Waits,        // for others on the road
    Gone,         // out at the exit
    MeetsWalker,  // `other`
    Won,
    Lost,  // see Defeat
  } kind;
  int piece = -1, other = -1;
  ChessPiecesMove way = ChessPiecesMove::Up;
};

class PuzzleYard {
 public:
  static constexpr int RoadCenterWidth = 7, TurningAmplitude = 3, RemovalDistance = 5, ExitHeight = 10;
  static constexpr float OutDistance = 13;

  // Goes by the tuning as it is at the time.
  PuzzleYard(const PuzzleTables& tables, int board, const PuzzleTuning& tuning);

  // A swipe on a piece. False when it doesn't count: the board is settled, or the piece turns or has left.
  bool Move(int piece, ChessPiecesMove way);
  // The way of a swipe along the axis of the piece; nothing when it goes across.
  std::optional<ChessPiecesMove> WayOf(int piece, engine::Vec2 swipe) const;
  void Step(double seconds);
  std::vector<PuzzleEvent> TakeEvents() { return std::exchange(events_, {}); }

  const PuzzleBoard& Board() const { return board_; }
  bool ChessboardState() const { return playing_; }  // still in play
  bool IsWon() const { return won_; }
  DefeatType Defeat() const { return defeat_; }
  // Whole seconds; nothing on a board without a limit.
  std::optional<int> RemainingTime() const;

  struct Pose {
    engine::Vec3 place{0};
    float yaw = 0;  // degrees to the right, seen from above; 0 is up
  };
  const Pose& PoseOf(int piece) const { return drivers_[size_t(piece)].pose; }
  // The animal or cart on that place, x and z in the world, also where a walker or a lift is. -1 for none,
  // and for one that has left the board.
  int PieceAt(engine::Vec2 place) const;
  bool IsGone(int piece) const { return drivers_[size_t(piece)].gone; }
  bool IsRaised(int lift) const;    // not while somebody stands on it
  bool IsWalking(int piece) const;  // a walker that isn't at rest

  static engine::Vec3 WorldOf(Cell cell);
  // Where a piece of that turned size stands.
  static engine::Vec3 WorldOf(Cell cell, Cell size);

 private:
  enum class Next { None, Stand, Leave, AfterTurn, AfterStraight };
  // A way that can be held and taken up again, with what follows it.
  struct Way {
    std::vector<engine::Vec3> points;
    float seconds = 0, elapsed = 0;
    float turnFrom = 0, turnBy = 0;
    bool hurries = false;  // a slide that gathers speed
    Next next = Next::None;
    float nextAt = 0;
  };
  struct Driver {
    Pose pose;
    std::optional<Way> way;
    Cell at{0};  // on the road: the end of the present leg
    ChessPiecesMove chessMove = ChessPiecesMove::Up;
    int hit = -1;
    bool isMoveIng = false, onRoad = false, gone = false;
    bool isTurn = false;                                   // has been turned round
    double turnShield = 0;                                 // until then it takes no swipe
    double moveTime = std::numeric_limits<double>::max();  // when it left the board
    bool startTurn = false, openTurn = false, isOpenLeftRightRay = true;
    bool paused = false, isRayBlocked = false;
    double raycastAt = std::numeric_limits<double>::max();  // from then on it looks ahead
    double resumeAt = std::numeric_limits<double>::max();
  };

  Driver& Of(int piece) { return drivers_[size_t(piece)]; }
  void Tell(PuzzleEvent::Kind kind, int piece = -1, int other = -1) {
    events_.push_back({kind, piece, other, piece < 0 ? ChessPiecesMove::Up : Of(piece).chessMove});
  }
  void StepOnce(float seconds);
  void Follow(int piece, float seconds);
  void Then(int piece, Next next);
  void SetPose(Driver& driver) const;
  bool StandsStill(int piece) const {
    return !board_.Pieces()[size_t(piece)].isMoveOut && !drivers_[size_t(piece)].isMoveIng;
  }

  // --- The way out ---
  void ChessPiecesMakeTurn(int piece, ChessPiecesMove way);
  void ChessPiecesCrastidrome(int piece, ChessPiecesMove way);
  void PullOutChessboard(int piece, ChessPiecesMove way) { ChessPiecesMakeTurn(piece, way); }
  void Arrive(int piece);
  float ToExit(const Driver& driver) const;

  // --- Traffic ---
  void ShootRaycast(int piece);
  void ForwardRay(int piece);
  bool IsCanTurn(int piece, const std::vector<int>& beside) const;
  // The targets that a ray meets, the nearest first.
  void Cast(int caller, engine::Vec3 from, engine::Vec2 way, float length, std::vector<int>& met) const;
  void PauseMoving(int piece);
  void ResumeMovingIfFree(int piece);

  // --- Walkers ---
  void Walk(int piece);
  void LookForWalkers(int piece);

  void Win();
  void Lose(DefeatType defeat);

  PuzzleBoard board_;
  const PuzzleTuning* tuning_;
  Cell corner_, top_, exit_;     // lower left and upper right cell of the board; where the road ends
  std::vector<Driver> drivers_;  // of the pieces
  std::vector<PuzzleEvent> events_;
  double now_ = 0, playingTime_ = 0;
  bool playing_ = true, won_ = false;
  DefeatType defeat_ = DefeatType::Npc;
};

}  // namespace game
