// The yard of animal parking as it lives: animals slide and bump, leave for the road round the yard and go
// out at the top left; walkers pace, and are safe from whoever is on the road; time runs. It has no picture,
// so that a test can play it at any frame rate.
//
//   PuzzleYard yard(tables, 1, tuning);
//   yard.Move(0, ChessPiecesMove::Up);
//   yard.Step(1 / 60.);
//   for (const PuzzleEvent& event : yard.TakeEvents()) …
#pragma once
#include "game/minigames/merge/puzzle/rules/PuzzleRoad.h"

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
    Won,          // whoever had to leave has come to the road
    Lost,         // see Defeat
    Over          // after either, once nobody moves any more
  } kind;
  int piece = -1, other = -1;
  ChessPiecesMove way = ChessPiecesMove::Up;
};

class PuzzleYard {
 public:
  // Goes by the tuning as it is at the time.
  PuzzleYard(const PuzzleTables& tables, int board, const PuzzleTuning& tuning);

  // A swipe on a piece. False when it doesn't count: the board is settled, or the piece turns or has left.
  bool Move(int piece, ChessPiecesMove way);
  // The way of a swipe along the axis of the piece; nothing when it goes across.
  std::optional<ChessPiecesMove> WayOf(int piece, engine::Vec2 swipe) const;
  void Step(double seconds);
  // Once it is won or lost, those who are still on the road run home that many times as fast, and wait for
  // nobody.
  float Pace() const { return playing_ ? 1 : 3; }
  std::vector<PuzzleEvent> TakeEvents() { return std::exchange(events_, {}); }

  const PuzzleBoard& Board() const { return board_; }
  bool ChessboardState() const { return playing_; }  // still in play
  bool IsWon() const { return !playing_ && !defeat_; }
  std::optional<DefeatType> Defeat() const { return defeat_; }
  // Whole seconds, which run from the first move on; nothing on a board without a limit.
  std::optional<int> RemainingTime() const;

  const PuzzlePose& PoseOf(int piece) const { return drivers_[size_t(piece)].pose; }
  // The animal or cart on that place, x and z in the world, also where a walker or a lift is. -1 for none,
  // and for one that has left the board.
  int PieceAt(engine::Vec2 place) const;
  bool IsGone(int piece) const { return drivers_[size_t(piece)].gone; }
  bool IsWalking(int piece) const;  // a walker that isn't at rest
  // How far a walker paces to either side of its middle, in units.
  static float ReachOf(const ChessPiece& walker);

 private:
  PuzzleDriver& Of(int piece) { return drivers_[size_t(piece)]; }
  void Tell(PuzzleEvent::Kind kind, int piece = -1, int other = -1);

  void TurnChessPieces(int piece, ChessPiecesMove way);
  void Slide(int piece, const PuzzleBoard::Outcome& outcome);

  void StepOnce(float seconds);
  void Follow(int piece, float seconds);
  void EndSlide(int piece);
  void Arrive(int piece);
  void Walk(int walker, float seconds);
  void LookForWalkers(int piece);
  void LookForOthers(int piece);
  void Settle(std::optional<DefeatType> defeat);

  PuzzleBoard board_;
  const PuzzleTuning* tuning_;
  PuzzleRoad road_;
  std::vector<PuzzleDriver> drivers_;  // of the pieces
  std::vector<PuzzleEvent> events_;
  // The second runs from the first move on, and stands while the last ones are on their way out.
  double now_ = 0, playingTime_ = 0;
  bool playing_ = true, over_ = false;
  std::optional<DefeatType> defeat_;
};

}  // namespace game
