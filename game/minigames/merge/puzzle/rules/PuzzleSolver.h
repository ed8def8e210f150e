// Plays a board of animal parking ahead, to see how it can be won.
#pragma once
#include <optional>
#include <vector>

#include "game/minigames/merge/puzzle/rules/PuzzleYard.h"

namespace game {

struct PuzzleSolver {
  struct Move {
    int piece;
    ChessPiecesMove way;
    friend bool operator==(const Move&, const Move&) = default;
  };
  // A way to win with the fewest moves, or nearly so: who can leave and has to does so at once. On a board
  // with a key only that has to. Steps and walkers don't count. Looks at most at so many positions; an empty
  // result doesn't prove that there is no way. With `onlyOut` nobody steps aside: all moves lead out.
  static std::optional<std::vector<Move>> Solve(PuzzleBoard board, int positions = 20'000,
                                                bool onlyOut = false);
  // Whether there is no way within the board's steps to let out one after the other until it is won: somebody
  // has to step aside first.
  static bool NeedsStepAside(const PuzzleBoard& board);
  // How many games somebody wins who lets out whoever can leave, and else moves anybody anywhere.
  static int CarelessWins(const PuzzleBoard& start, int games = 100);
  // Swipes them one after the other at so many frames a second, each once no walker is in the way, and waits
  // until the last animal is out. True when that wins.
  static bool Play(PuzzleYard& yard, const std::vector<Move>& moves, int framesPerSecond, double pause);
};

}  // namespace game
