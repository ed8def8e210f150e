// The road round the yard of animal parking: a lane three cells outside the board, which leaves at the
// top left. Whoever has left the board drives round it by turns and straights until the exit. Before a turn
// it waits for those who come along the lane, on a straight for whoever is ahead.
#pragma once
#include "game/minigames/merge/puzzle/rules/PuzzleDriver.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTuning.h"

namespace game {

class PuzzleRoad {
 public:
  static constexpr int RoadCenterWidth = 7, TurningAmplitude = 3, RemovalDistance = 5, ExitHeight = 10;
  static constexpr float OutDistance = 13;

  // Round a board with that upper right cell. Goes by the tuning as it is at the time.
  PuzzleRoad(Cell top, const PuzzleTuning& tuning);

  // What follows the leg that is over, from the last one on the board on. False at the exit.
  bool DriveOn(PuzzleDriver& driver) const;
  // Looks out for the others, and waits or goes on.
  void ShootRaycast(PuzzleDriver& driver, const std::vector<PuzzleDriver>& all, double now) const;

 private:
  void PullOutChessboard(PuzzleDriver& driver, ChessPiecesMove way) const;
  void ChessPiecesMakeTurn(PuzzleDriver& driver, ChessPiecesMove way) const;
  void EndTurn(PuzzleDriver& driver) const;
  // False when it is past the end of that straight already.
  bool ChessPiecesCrastidrome(PuzzleDriver& driver, ChessPiecesMove way) const;

  bool IsCanTurn(const PuzzleDriver& driver, const std::vector<PuzzleDriver>& all) const;
  // Whether somebody is there.
  bool ForwardRay(const PuzzleDriver& driver, const std::vector<PuzzleDriver>& all) const;
  void ResumeMovingIfFree(PuzzleDriver& driver, const std::vector<PuzzleDriver>& all, double now) const;

  Cell corner_, top_, exit_;  // lower left and upper right cell of the board; where the road ends
  const PuzzleTuning* tuning_;
};

}  // namespace game
