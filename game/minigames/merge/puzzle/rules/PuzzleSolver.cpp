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

// An animal that has to leave anyway and can.
std::optional<Move> FindLeaver(const PuzzleBoard& board, const std::vector<Move>& moves) {
  const auto found = std::ranges::find_if(moves, [&](Move move) {
    return board.Pieces()[size_t(move.piece)].Type() == CellState::Normal &&
           PuzzleSolver::GetsOut(board, move);
  });
  return found == moves.end() ? std::nullopt : std::optional(*found);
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
    std::vector<Move> moves = MovesOn(board);
    const auto leaver = board.HasKey() ? std::nullopt : FindLeaver(board, moves);
    if (leaver) moves = {*leaver};
    if (limits.allows) std::erase_if(moves, [&](Move move) { return !limits.allows(board, move); });
    for (const Move move : moves) {
      board.SetPosition(reached[at].position);
      board.MoveChessPieces(move.piece, move.way);
      if (!known.insert(board.Position()).second) continue;
      next.insert(leaver ? next.begin() : next.end(), reached.size());
      reached.push_back({board.Position(), at, move, reached[at].moves + 1});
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

int PuzzleSolver::CarelessWins(const PuzzleBoard& start, int games) {
  constexpr int kPatience = 500;
  std::minstd_rand random(1);  // the same games for all boards, on every machine
  int wins = 0;
  for (int game = 0; game < games; ++game) {
    PuzzleBoard board = start;
    while (!board.IsSolved() && !board.IsLost() && board.OperateSteps() < kPatience) {
      const std::vector<Move> moves = MovesOn(board);
      std::vector<Move> out;
      std::ranges::copy_if(moves, std::back_inserter(out),
                           [&](Move move) { return PuzzleSolver::GetsOut(board, move); });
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
