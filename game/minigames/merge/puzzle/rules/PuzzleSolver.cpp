#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"

#include <algorithm>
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

// How far somebody gets one way.
struct Room {
  int piece;
  ChessPiecesMove way;
  int cells;
};

// Of those who have to leave, of who stands in their way, of who stands in the way of those, and so on.
std::vector<Room> RoomInTheWay(const PuzzleBoard& board) {
  using enum ChessPiecesMove;
  const int count = int(board.Pieces().size());
  std::vector<Room> rooms;
  std::vector<int> asked;
  for (int piece = 0; piece < count; ++piece)
    if (board.HasToLeave(board.Pieces()[size_t(piece)])) asked.push_back(piece);
  for (size_t i = 0; i < asked.size(); ++i)
    for (const ChessPiecesMove way : {Up, Down, Left, Right}) {
      const PuzzleBoard::Outcome outcome = board.LookAhead(asked[i], way);
      if (outcome.kind == PuzzleBoard::Outcome::Refused) continue;
      rooms.push_back({asked[i], way, outcome.cells});
      if (outcome.hit >= 0 && std::ranges::count(asked, outcome.hit) == 0) asked.push_back(outcome.hit);
    }
  return rooms;
}

// Whether the move of that piece has given one of the others more room than before.
bool MakesRoom(const PuzzleBoard& after, int moved, const std::vector<Room>& before) {
  return std::ranges::any_of(before, [&](const Room& room) {
    return room.piece != moved && after.LookAhead(room.piece, room.way).cells > room.cells;
  });
}

// How far the positions of a board are from a win that its steps allow.
class Outlook {
 public:
  static constexpr int kNever = PuzzleTables::kNoStepLimit;

  explicit Outlook(PuzzleBoard board) {
    const int steps = board.StepAcounts();
    std::vector<std::string> all{board.Position()};
    std::vector<int> made{0};                         // moves until each
    std::vector<std::pair<size_t, size_t>> possible;  // from one to another
    numbers_[all[0]] = 0;
    for (size_t at = 0; at < all.size(); ++at) {
      board.SetPosition(all[at]);
      left_.push_back(board.IsSolved() ? 0 : kNever);
      if (board.IsSolved() || made[at] == steps) continue;
      for (const Move move : MovesOn(board, nullptr)) {
        const auto [next, isNew] =
            numbers_.try_emplace(board.PositionAfter(move.piece, move.way), all.size());
        possible.emplace_back(at, next->second);
        if (!isNew) continue;
        all.push_back(next->first);
        made.push_back(made[at] + 1);
      }
    }
    for (int left = 1; left <= steps; ++left)
      for (const auto& [from, to] : possible)
        if (left_[to] == left - 1) left_[from] = std::min(left_[from], left);
  }

  int MovesLeft(const std::string& position) const {
    const auto found = numbers_.find(position);
    return found == numbers_.end() ? kNever : left_[found->second];
  }

 private:
  std::unordered_map<std::string, size_t> numbers_;
  std::vector<int> left_;
};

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

ChessPiecesChessboardType PuzzleEffort::Grade() const {
  constexpr int kLeast[] = {8, 11, 14};  // of all but the easy ones
  return ChessPiecesChessboardType(std::ranges::upper_bound(kLeast, moves + falseWays) - kLeast);
}

std::optional<PuzzleEffort> PuzzleSolver::EffortOf(PuzzleBoard board) {
  const int steps = board.StepAcounts();
  const Outlook outlook(board);
  PuzzleEffort effort{.moves = outlook.MovesLeft(board.Position())};
  if (effort.moves > steps) return std::nullopt;
  for (int made = 0; made < effort.moves; ++made) {
    std::string next;
    const std::vector<Room> before = RoomInTheWay(board);
    const std::vector<Move> moves = MovesOn(board, nullptr);
    const std::string now = board.Position();
    for (const Move move : moves) {
      const std::string after = board.PositionAfter(move.piece, move.way);
      const int left = outlook.MovesLeft(after);
      if (made + 1 + left == effort.moves) next = after;
      if (made + 1 + left <= steps) continue;
      board.SetPosition(after);
      const bool tempts = MakesRoom(board, move.piece, before);
      board.SetPosition(now);
      effort.falseWays += tempts;
      effort.firstFalseWays += tempts && made == 0;
    }
    board.SetPosition(next);
  }
  return effort;
}

int PuzzleSolver::MostFree(PuzzleBoard board, const std::vector<Move>& moves) {
  int most = 0;
  for (const Move& next : moves) {
    int free = 0;
    for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
      free += std::ranges::any_of(board.OpenWaysOf(piece), [&](ChessPiecesMove way) {
        return IsWayOut(board, {piece, way});
      });
    most = std::max(most, free);
    board.MoveChessPieces(next.piece, next.way);
  }
  return most;
}

bool PuzzleSolver::HasIdleThing(const PuzzleBoard& board) {
  const size_t moves = Solve(board)->size();
  for (int piece = 0; piece < int(board.Pieces().size()); ++piece) {
    const ChessPiece& one = board.Pieces()[size_t(piece)];
    const bool isCart = one.Type() == CellState::Shelter && one.IsMovable();
    if (!isCart && one.Type() != CellState::LiftBarricade) continue;
    PuzzleBoard without = board;
    without.TakeAway(piece);
    if (const auto others = Solve(without); others && others->size() == moves) return true;
  }
  return false;
}

bool PuzzleSolver::MeetsWalker(PuzzleYard yard, const std::vector<Move>& moves) {
  for (const auto& [piece, way] : moves) {
    yard.Move(piece, way);
    yard.Step(1);
  }
  return yard.Defeat() == DefeatType::Npc;
}

bool PuzzleSolver::Play(PuzzleYard& yard, const std::vector<Move>& moves, int framesPerSecond, double pause) {
  constexpr double kPatience = 2.5;  // nobody likes to wait for a gap in a game for thinkers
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
  wait(1);
  return yard.IsWon();
}

}  // namespace game
