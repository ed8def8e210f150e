#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"

#include <algorithm>
#include <deque>
#include <random>
#include <unordered_set>

namespace game {
namespace {

using Move = PuzzleSolver::Move;

// All moves that change something.
std::vector<Move> MovesOn(const PuzzleBoard& board) {
  std::vector<Move> moves;
  for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
    for (const ChessPiecesMove way : board.OpenWaysOf(piece)) moves.push_back({piece, way});
  return moves;
}

bool GetsOut(const PuzzleBoard& board, Move move) {
  return board.LookAhead(move.piece, move.way).kind == PuzzleBoard::Outcome::Leaves;
}

// An animal that has to leave anyway and can.
std::optional<Move> FindLeaver(const PuzzleBoard& board, const std::vector<Move>& moves) {
  const auto found = std::ranges::find_if(moves, [&](Move move) {
    return board.Pieces()[size_t(move.piece)].Type() == CellState::Normal && GetsOut(board, move);
  });
  return found == moves.end() ? std::nullopt : std::optional(*found);
}

// Those of the moves that may help the key out: its own, those of who stands in its way, and so on.
std::vector<Move> TowardsTheKey(const PuzzleBoard& board, const std::vector<Move>& moves) {
  std::vector<int> waiting;
  for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
    if (board.IsKey(piece)) waiting.push_back(piece);
  for (size_t i = 0; i < waiting.size(); ++i) {
    if (std::ranges::any_of(moves,
                            [&](Move move) { return move.piece == waiting[i] && GetsOut(board, move); }))
      continue;
    for (const int other : board.InLaneOf(waiting[i]))
      if (!std::ranges::count(waiting, other)) waiting.push_back(other);
  }
  std::vector<Move> useful;
  std::ranges::copy_if(moves, std::back_inserter(useful),
                       [&](Move move) { return std::ranges::count(waiting, move.piece) > 0; });
  return useful;
}

// Whether the piece gets through between the walkers, if it sets off now.
bool IsSafe(PuzzleYard ahead, Move move) {
  constexpr double kLongestSlide = 3;
  if (!ahead.Move(move.piece, move.way)) return false;
  ahead.Step(kLongestSlide);
  return ahead.Defeat() != DefeatType::Npc;
}

}  // namespace

std::optional<std::vector<Move>> PuzzleSolver::Solve(PuzzleBoard board, int positions, bool onlyOut) {
  struct Reached {
    std::string position;
    size_t from;
    Move move;
  };
  std::vector<Reached> reached{{board.Position(), 0, {}}};
  std::unordered_set<std::string> known{reached[0].position};
  std::deque<size_t> next{0};  // those with the fewest moves first
  while (!next.empty() && int(reached.size()) < positions) {
    size_t at = next.front();
    next.pop_front();
    board.SetPosition(reached[at].position);
    if (board.IsSolved()) {
      std::vector<Move> moves;
      for (; at != 0; at = reached[at].from) moves.push_back(reached[at].move);
      std::ranges::reverse(moves);
      return moves;
    }
    std::vector<Move> moves = MovesOn(board);
    const auto leaver = board.HasKey() ? std::nullopt : FindLeaver(board, moves);
    if (leaver) moves = {*leaver};
    if (board.HasKey()) moves = TowardsTheKey(board, moves);
    if (onlyOut) std::erase_if(moves, [&](Move move) { return !GetsOut(board, move); });
    for (const Move move : moves) {
      board.SetPosition(reached[at].position);
      board.MoveChessPieces(move.piece, move.way);
      if (!known.insert(board.Position()).second) continue;
      next.insert(leaver ? next.begin() : next.end(), reached.size());
      reached.push_back({board.Position(), at, move});
    }
  }
  return std::nullopt;
}

bool PuzzleSolver::NeedsStepAside(const PuzzleBoard& board) {
  const auto moves = Solve(board, 20'000, true);
  return !moves || int(moves->size()) > board.StepAcounts();
}

int PuzzleSolver::CarelessWins(const PuzzleBoard& start, int games) {
  constexpr int kPatience = 500;
  std::minstd_rand random(1);  // the same games for all boards, on every machine
  int wins = 0;
  for (int game = 0; game < games; ++game) {
    PuzzleBoard board = start;
    while (!board.IsSolved() && !board.IsLost() && board.OperateSteps() < kPatience) {
      const std::vector<Move> moves = MovesOn(board);
      std::vector<Move> out;
      std::ranges::copy_if(moves, std::back_inserter(out), [&](Move move) { return GetsOut(board, move); });
      const std::vector<Move>& from = out.empty() ? moves : out;
      if (from.empty()) break;
      const Move move = from[random() / 8 % from.size()];
      board.MoveChessPieces(move.piece, move.way);
    }
    wins += board.IsSolved();
  }
  return wins;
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
