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
  // Looks for the shortest way to get one more animal out, again and again; so the whole need not be the
  // shortest, and an empty result doesn't prove that there is none. Steps and walkers don't count. Looks at
  // most at so many positions for each animal.
  static std::optional<std::vector<Move>> Solve(PuzzleBoard board, int positions = 20'000);
  // How often somebody bumps who swipes any animal anywhere until all are out, on average: the more, the more
  // a board wants to be looked at. Levels are in that order.
  static float Bumps(const PuzzleBoard& start, int games = 100);
  // Swipes them one after the other at so many frames a second, each once no walker is in the way, and waits
  // until the last animal is out. True when that wins.
  static bool Play(PuzzleYard& yard, const std::vector<Move>& moves, int framesPerSecond, double pause);
};

}  // namespace game
