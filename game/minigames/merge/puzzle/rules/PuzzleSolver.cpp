#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"

#include <algorithm>
#include <array>
#include <random>
#include <unordered_set>

namespace game {
namespace {

using Move = PuzzleSolver::Move;

struct Reached {
  std::string position;
  size_t from;
  Move move;
};

// Along its own axis.
std::array<ChessPiecesMove, 2> WaysOf(const ChessPiece& piece) {
  if (IsUpright(piece.chessPiecesMove)) return {ChessPiecesMove::Up, ChessPiecesMove::Down};
  return {ChessPiecesMove::Left, ChessPiecesMove::Right};
}

// Adds the moves that led to the last position.
void AddMovesToLast(const std::vector<Reached>& reached, std::vector<Move>& moves) {
  const auto first = std::ptrdiff_t(moves.size());
  for (size_t i = reached.size() - 1; i != 0; i = reached[i].from) moves.push_back(reached[i].move);
  std::reverse(moves.begin() + first, moves.end());
}

// Adds the moves up to the one with which an animal leaves.
bool GetOneOut(PuzzleBoard& board, int most, std::vector<Move>& moves) {
  std::vector<Reached> reached{{board.Position(), 0, {}}};
  std::unordered_set<std::string> known{reached[0].position};
  for (size_t at = 0; at < reached.size() && int(reached.size()) < most; ++at) {
    for (int piece = 0; piece < int(board.Pieces().size()); ++piece) {
      for (const ChessPiecesMove way : WaysOf(board[piece])) {
        board.SetPosition(reached[at].position);
        if (board[piece].isMoveOut || !PuzzleBoard::IsPermitted(board[piece], way)) continue;
        const auto outcome = board.MoveChessPieces(piece, way);
        const std::string position = board.Position();
        if (!known.insert(position).second) continue;
        reached.push_back({position, at, {piece, way}});
        if (outcome.kind == PuzzleBoard::Outcome::Leaves && board[piece].Type() == CellState::Normal) {
          AddMovesToLast(reached, moves);
          return true;
        }
      }
    }
  }
  return false;
}

// Whether the piece gets through between the walkers, if it sets off now.
bool IsSafe(PuzzleYard ahead, Move move) {
  constexpr double kLongestSlide = 3;
  if (!ahead.Move(move.piece, move.way)) return false;
  ahead.Step(kLongestSlide);
  return ahead.Defeat() != DefeatType::Npc;
}

}  // namespace

std::optional<std::vector<Move>> PuzzleSolver::Solve(PuzzleBoard board, int positions) {
  std::vector<Move> moves;
  while (board.CurrentChessPiecesCount() > 0) {
    if (!GetOneOut(board, positions, moves)) return std::nullopt;
    if (board.IsKey(moves.back().piece)) break;
  }
  return moves;
}

float PuzzleSolver::Bumps(const PuzzleBoard& start, int games) {
  std::minstd_rand random(1);  // the same games for all boards, on every machine
  int bumps = 0;
  for (int game = 0; game < games; ++game) {
    PuzzleBoard board = start;
    board.SetPosition(start.Position());
    for (bool isOver = false; !isOver;) {
      const int piece = int(random() % board.Pieces().size());
      const ChessPiecesMove way = WaysOf(board[piece])[random() / 8 % 2];
      if (board[piece].isMoveOut || !PuzzleBoard::IsPermitted(board[piece], way)) continue;
      if (board.MoveChessPieces(piece, way).kind == PuzzleBoard::Outcome::Leaves)
        isOver = board.IsKey(piece) || std::ranges::none_of(board.Pieces(), [](const ChessPiece& other) {
                   return other.Type() == CellState::Normal && !other.isMoveOut;
                 });
      else
        ++bumps;
    }
  }
  return float(bumps) / float(games);
}

bool PuzzleSolver::Play(PuzzleYard& yard, const std::vector<Move>& moves, int framesPerSecond, double pause) {
  constexpr double kPatience = 60;
  const double frame = 1. / framesPerSecond;
  const bool hasWalkers =
      std::ranges::count(yard.Board().Pieces(), CellState::RoadNpc, &ChessPiece::Type) > 0;
  const auto wait = [&](double seconds) {
    for (; seconds > 0 && yard.ChessboardState(); seconds -= frame) yard.Step(frame);
  };
  for (const Move& move : moves) {
    double waited = 0;
    while ((hasWalkers && !IsSafe(yard, move)) || !yard.Move(move.piece, move.way)) {
      if (!yard.ChessboardState() || (waited += frame) > kPatience) return false;
      yard.Step(frame);
    }
    wait(pause);
  }
  wait(kPatience);
  return yard.IsWon();
}

}  // namespace game
