// Plays a board of animal parking ahead, to see how it can be won.
#pragma once
#include <cmath>
#include <functional>
#include <optional>
#include <vector>

#include "game/minigames/merge/puzzle/rules/PuzzleYard.h"

namespace game {

// What somebody has to think of to win a board, the most surprising first.
enum class PuzzleIdea {
  Lift,    // get by while the barrier is down
  Cart,    // push a cart out of the way
  Stop,    // stand in somebody's way, so that they don't go too far
  Return,  // somebody makes room more than once
  Chain,   // somebody makes room for who makes room
  Aside,   // somebody who can't leave steps aside
  Order    // let out one after the other
};

struct PuzzleSolver {
  struct Move {
    int piece;
    ChessPiecesMove way;
    friend bool operator==(const Move&, const Move&) = default;
  };
  struct Limits {
    int positions = 20'000;  // it looks at no more; an empty result then doesn't prove that there is no way
    int moves = ChessboardData::kNoStepLimit;
    bool canWait = false;  // for a barrier, without a move
    // Whether a move may be made; without it each may.
    std::function<bool(const PuzzleBoard& before, Move move)> allows = nullptr;
  };
  // A way to win with the fewest moves, for somebody who lets walkers pass. The board's own steps don't
  // count.
  static std::optional<std::vector<Move>> Solve(PuzzleBoard board, const Limits& limits);
  static std::optional<std::vector<Move>> Solve(const PuzzleBoard& board) { return Solve(board, Limits()); }
  // The same within so many moves, none of which is of that kind.
  static std::optional<std::vector<Move>> SolveWithout(const PuzzleBoard& board, PuzzleIdea idea, int moves);
  // How many moves somebody makes who plays well: one more than it needs, as a slip tells nothing.
  static int GoodMoves(const PuzzleBoard& board) { return board.StepsForStar() + 1; }
  // Whether nobody wins in GoodMoves without a move of that kind.
  static bool Needs(const PuzzleBoard& board, PuzzleIdea idea) {
    return !SolveWithout(board, idea, GoodMoves(board));
  }
  // The most surprising kind of move that it needs.
  static PuzzleIdea IdeaOf(const PuzzleBoard& board);
  // How often somebody wins in so many moves who only does what looks good. The clock doesn't count.
  static double LuckWithin(PuzzleBoard board, int moves);
  static constexpr double kMostLuck = 0.5;  // with all moves of a board: else nobody has to think
  // How many choices between two ways one has to get right to win in GoodMoves; infinite if it can't be won.
  static double DecisionsOf(const PuzzleBoard& board) {
    return -std::log2(LuckWithin(board, GoodMoves(board)));
  }
  // How hard it feels: by its moves and its decisions.
  static double EffortOf(const PuzzleBoard& board);
  // Who races against a clock takes a challenge. Else it goes by the effort.
  static ChessPiecesChessboardType GradeOf(const PuzzleBoard& board);
  // How many carts, barriers and walkers are there for nothing: without them it takes as many moves, and
  // without a barrier as much thought. A walker has to be on each way with the fewest moves.
  static int IdleThings(const PuzzleBoard& board);
  // Whether one of them is of use at once: whoever needs the fewest moves has to push a cart or get by a
  // barrier or walker with one of the first.
  static bool HasThingForTheStart(const PuzzleBoard& board);
  // How many moves have no other use than to pass the time until a barrier opens.
  static int IdleMoves(const PuzzleBoard& board) {
    return int(Solve(board)->size() - Solve(board, {.canWait = true})->size());
  }
  // Whether somebody who sees a gap and swipes at once, or a little later, may meet a walker.
  static bool MeetsWalker(const PuzzleYard& yard, Move move);
  // Swipes them one after the other at so many frames a second, each in a gap. True when that wins.
  static bool Play(PuzzleYard& yard, const std::vector<Move>& moves, int framesPerSecond, double pause);
};

}  // namespace game
