#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"

#include <algorithm>
#include <cmath>
#include <deque>
#include <unordered_map>
#include <unordered_set>

namespace game {
namespace {

using Move = PuzzleSolver::Move;

// Of somebody who has to leave.
bool IsWayOut(const PuzzleBoard& board, Move move) {
  return board.HasToLeave(board.Pieces()[size_t(move.piece)]) && PuzzleSolver::GetsOut(board, move);
}

// All moves that change something and that `allows` lets pass. Who has to leave and can does so at once.
std::vector<Move> MovesOn(const PuzzleBoard& board, const decltype(PuzzleSolver::Limits::allows)& allows) {
  std::vector<Move> moves;
  for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
    for (const ChessPiecesMove way : board.OpenWaysOf(piece)) {
      const Move move{piece, way};
      if (allows && !allows(board, move)) continue;
      if (IsWayOut(board, move)) return {move};
      moves.push_back(move);
    }
  return moves;
}

// Whether a barrier lies on the way of that piece, or under it.
bool CrossesLift(const PuzzleBoard& board, Move move, int cells) {
  const ChessPiece& piece = board.Pieces()[size_t(move.piece)];
  const Cell way = StepOf(move.way) * cells, low = glm::min(piece.Low(), piece.Low() + way),
             high = glm::max(piece.High(), piece.High() + way);
  return std::ranges::any_of(board.Pieces(), [&](const ChessPiece& lift) {
    return lift.Type() == CellState::LiftBarricade && glm::all(glm::lessThan(low, lift.High())) &&
           glm::all(glm::lessThan(lift.Low(), high));
  });
}

// Whether the piece gets through between the walkers, if it sets off now.
bool IsSafe(PuzzleYard ahead, Move move) {
  constexpr double kLongestSlide = 3;
  if (!ahead.Move(move.piece, move.way)) return false;
  ahead.Step(kLongestSlide);
  return ahead.Defeat() != DefeatType::Npc;
}

}  // namespace

std::optional<std::vector<Move>> PuzzleSolver::Solve(PuzzleBoard board, const Limits& limits) {
  struct Reached {
    std::string position;
    size_t from;
    Move move;
    int moves;
  };
  std::vector<Reached> reached{{board.Position(), 0, {}, 0}};
  std::unordered_set<std::string> known{reached[0].position};
  std::deque<size_t> next{0};  // those with the fewest moves first
  while (!next.empty() && int(reached.size()) < limits.positions) {
    size_t at = next.front();
    next.pop_front();
    board.SetPosition(reached[at].position);
    if (board.IsSolved()) {
      std::vector<Move> moves;
      for (; at != 0; at = reached[at].from) moves.push_back(reached[at].move);
      std::ranges::reverse(moves);
      return moves;
    }
    if (reached[at].moves == limits.moves) continue;
    for (const Move move : MovesOn(board, limits.allows)) {
      std::string position = board.PositionAfter(move.piece, move.way);
      if (!known.insert(position).second) continue;
      next.insert(IsWayOut(board, move) ? next.begin() : next.end(), reached.size());
      reached.push_back({std::move(position), at, move, reached[at].moves + 1});
    }
  }
  return std::nullopt;
}

std::optional<std::vector<Move>> PuzzleSolver::SolveWithout(const PuzzleBoard& start, PuzzleIdea idea,
                                                            int moves) {
  const auto hasMoved = [&](const PuzzleBoard& now, int piece) {
    return now.Pieces()[size_t(piece)].currentPosition != start.Pieces()[size_t(piece)].currentPosition;
  };
  const auto CountAside = [&](const PuzzleBoard& now) {
    int count = 0;
    for (int piece = 0; piece < int(now.Pieces().size()); ++piece)
      count += !now.Pieces()[size_t(piece)].isMoveOut && hasMoved(now, piece);
    return count;
  };
  const auto isOfIt = [&](const PuzzleBoard& now, Move move) {
    const ChessPiece& piece = now.Pieces()[size_t(move.piece)];
    const PuzzleBoard::Outcome outcome = now.LookAhead(move.piece, move.way);
    const bool isAside = outcome.kind == PuzzleBoard::Outcome::Slides;
    switch (idea) {
      case PuzzleIdea::Stop:
        return isAside && outcome.hit >= 0 && hasMoved(now, outcome.hit);
      case PuzzleIdea::Lift:
        return CrossesLift(now, move, outcome.cells);
      case PuzzleIdea::Return:
        return !now.IsKey(move.piece) && hasMoved(now, move.piece);
      case PuzzleIdea::Chain:
        return isAside && CountAside(now) > 0;
      case PuzzleIdea::Cart:
        return piece.Type() == CellState::Shelter;
      case PuzzleIdea::Aside:
        return isAside;
      case PuzzleIdea::Order:
        return true;
    }
    return false;
  };
  return Solve(start, {.moves = moves,
                       .allows = [&](const PuzzleBoard& now, Move move) { return !isOfIt(now, move); }});
}

PuzzleIdea PuzzleSolver::IdeaOf(const PuzzleBoard& board) {
  int idea = 0;
  while (idea < int(PuzzleIdea::Order) && !Needs(board, PuzzleIdea(idea))) ++idea;
  return PuzzleIdea(idea);
}

double PuzzleSolver::Thought(PuzzleBoard board) {
  std::unordered_map<std::string, double> games{{board.Position(), 1}};  // how many of them come there
  double won = 0;
  for (int steps = board.StepAcounts(); steps >= 0 && !games.empty(); --steps) {
    std::unordered_map<std::string, double> next;
    for (const auto& [position, share] : games) {
      board.SetPosition(position);
      const int inside = board.CurrentChessPiecesCount();
      if (inside == 0) won += share;
      if (inside == 0 || inside > steps) continue;  // each takes a step
      const std::vector<Move> moves = MovesOn(board, nullptr);
      for (const Move move : moves)
        next[board.PositionAfter(move.piece, move.way)] += share / double(moves.size());
    }
    games = std::move(next);
  }
  return -std::log2(won);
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
