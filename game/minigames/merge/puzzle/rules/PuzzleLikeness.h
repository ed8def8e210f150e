// How much one board of animal parking is like another, for somebody who has won both.
#pragma once
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"

namespace game {

// The way in which a board is won, as somebody remembers it: who moves, from where, and which way.
class PuzzleMemory {
 public:
  PuzzleMemory(const PuzzleBoard& board, const std::vector<PuzzleSolver::Move>& moves);

  // More than that, and whoever plays the second says that it's the first again.
  static constexpr double kMostAlike = 0.6;

  // Which share of the moves of both comes back in the other, in the same order. It doesn't matter if that is
  // turned round or seen in a mirror, nor if somebody stands a step further on.
  double Likeness(const PuzzleMemory& other) const;

 private:
  struct Swipe {
    int length;  // which tells the kinds of animals apart
    Cell place;  // seen from who is the last to leave, in half cells
    Cell way;
  };
  std::vector<Swipe> swipes_;
};

}  // namespace game
