/*
 * Judges boards by playing them out. Solve() goes through positions in order of the moves they
 * take, so its answer is a shortest one, and most of the other ratings compare such answers: with
 * some moves forbidden, with a piece taken away, or before and after a move. LuckWithin() instead
 * follows a player who picks moves by how good they look. The last two methods work on a
 * PuzzleYard, where time passes and walkers can be met. The ratings that read the length of a
 * solution need a board that has one.
 */
#include "game/minigames/merge/puzzle/rules/PuzzleSolver.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <unordered_map>
#include <unordered_set>

namespace game {
namespace {

using Move = PuzzleSolver::Move;

// Somebody who has to leave.
bool LetsOut(const PuzzleBoard& board, Move move) {
  return board.HasToLeave(board.Pieces()[size_t(move.piece)]) &&
         board.LookAhead(move.piece, move.way).kind == PuzzleBoard::Outcome::Leaves;
}

// Whether that barrier lies on the way of a piece, or under it, or that walker comes there. He doesn't reach
// the outermost of his cells.
bool Crosses(const PuzzleBoard& board, Move move, const ChessPiece& thing) {
  const ChessPiece& piece = board.Pieces()[size_t(move.piece)];
  // The box that the piece sweeps from its start to its end. High() lies just outside, so boxes
  // that only touch don't cross: columns 80 and 81 moved 3 to the right sweep 80 up to 85, and a
  // barrier that begins at 85 isn't met.
  const Cell way = StepOf(move.way) * board.LookAhead(move.piece, move.way).cells,
             low = glm::min(piece.Low(), piece.Low() + way),
             high = glm::max(piece.High(), piece.High() + way),
             rim = thing.Type() != CellState::RoadNpc ? Cell(0)
                   : IsUpright(thing.chessPiecesMove) ? Cell(0, 1)
                                                      : Cell(1, 0);
  return !thing.isMoveOut && glm::all(glm::lessThan(low, thing.High() - rim)) &&
         glm::all(glm::lessThan(thing.Low() + rim, high));
}

// All moves that change something and that `allows` lets pass.
std::vector<Move> MovesOn(const PuzzleBoard& board, const decltype(PuzzleSolver::Limits::allows)& allows) {
  std::vector<Move> moves;
  for (int piece = 0; piece < int(board.Pieces().size()); ++piece)
    for (const ChessPiecesMove way : board.OpenWaysOf(piece))
      if (!allows || allows(board, {piece, way})) moves.push_back({piece, way});
  return moves;
}

// Whether it takes fewer moves from there.
bool IsNearer(const PuzzleBoard& before, const PuzzleBoard& after) {
  const auto moves = PuzzleSolver::Solve(after);
  // `before` must be solvable, as its answer is read unchecked; `after` need not be.
  return moves && moves->size() < PuzzleSolver::Solve(before)->size();
}

// What somebody sees who looks at a position.
struct View {
  struct Sight {
    Move move;
    PuzzleBoard::Outcome outcome;
  };
  // Temptation() compares the sights of two positions by index, so pieces that can move keep their
  // entries even when they have no room.
  std::vector<Sight> sights;  // either way of each piece, always in the same order
  // Who has to leave, who stands in their way, who stands in the way of those, and so on.
  std::vector<bool> matters;

  explicit View(const PuzzleBoard& board) : matters(board.Pieces().size()) {
    using enum ChessPiecesMove;
    std::vector<int> asked;
    // Queues a piece the first time only, so two that block each other don't go round for ever. A
    // hit of -1 is nobody.
    const auto ask = [&](int piece) {
      if (piece >= 0 && !matters[size_t(piece)]) asked.push_back(piece);
      if (piece >= 0) matters[size_t(piece)] = true;
    };
    for (int piece = 0; piece < int(matters.size()); ++piece) {
      const ChessPiece& one = board.Pieces()[size_t(piece)];
      if (!one.IsMovable()) continue;
      if (board.HasToLeave(one)) ask(piece);
      for (const ChessPiecesMove way :
           IsUpright(one.chessPiecesMove) ? std::array{Up, Down} : std::array{Left, Right}) {
        sights.push_back({{piece, way}, board.LookAhead(piece, way)});
      }
    }
    // By index, because ask() adds to the list while it is being walked. A barrier or rock can
    // matter too, but has no sights, so the chain ends there.
    for (size_t i = 0; i < asked.size(); ++i)
      for (const Sight& sight : sights)
        if (sight.move.piece == asked[i]) ask(sight.outcome.hit);
  }
};

// How good a move looks: best of all if it lets out somebody who has to leave, and good if it makes room for
// somebody who matters.
double Temptation(const PuzzleBoard& before, const View& view, const View::Sight& chosen, const View& after) {
  // Only the proportions count: next to one move of 4 and one of 1, a move of 16 is picked 16
  // times in 21.
  constexpr double kLetsOut = 16, kMakesRoom = 4;
  if (LetsOut(before, chosen.move)) return kLetsOut;
  for (size_t i = 0; i < view.sights.size(); ++i) {
    const int piece = view.sights[i].move.piece;
    if (piece != chosen.move.piece && view.matters[size_t(piece)] &&
        after.sights[i].outcome.cells > view.sights[i].outcome.cells)
      return kMakesRoom;
  }
  return 1;
}

}  // namespace

std::optional<std::vector<Move>> PuzzleSolver::Solve(PuzzleBoard board, const Limits& limits) {
  struct Reached {
    std::string position;
    size_t from;
    Move move;
    int moves;
  };
  std::vector<Reached> reached;
  std::unordered_set<std::string> known;
  const auto reach = [&](std::string position, size_t from, Move move, int moves) {
    // With canWait, the positions that follow by waiting alone are added too, for the same number
    // of moves, until one is known already. They go in right behind, so the list stays sorted by
    // moves.
    while (known.insert(position).second) {
      reached.push_back({position, from, move, moves});
      if (!limits.canWait) return;
      position = board.Later(position);
    }
  };
  reach(board.Position(), 0, {}, 0);
  // Also ends when too many positions have been reached, so nullopt means that none was found
  // within the limits, not that there is none.
  for (size_t last = 0; last < reached.size() && int(reached.size()) < limits.positions; ++last) {
    // Places are kept as indices, since reach() can make the vector move its elements.
    size_t at = last;
    // Sets no step limit, so the board's own steps don't cut the search short; limits.moves does
    // that below.
    board.SetPosition(reached[at].position);
    if (board.IsSolved()) {
      std::vector<Move> moves;
      // Back to the start, the only root, with 0 moves. Waiting leaves no entry in the answer, and
      // a board that is solved already gives an empty one.
      for (; reached[at].moves > 0; at = reached[at].from) moves.push_back(reached[at].move);
      std::ranges::reverse(moves);
      return moves;
    }
    // Comes after the test for a win, so that a solution of exactly that many moves still counts.
    if (reached[at].moves == limits.moves) continue;
    for (const Move move : MovesOn(board, limits.allows))
      reach(board.PositionAfter(move.piece, move.way), at, move, reached[at].moves + 1);
  }
  return std::nullopt;
}

std::optional<std::vector<Move>> PuzzleSolver::SolveWithout(const PuzzleBoard& start, PuzzleIdea idea,
                                                            int moves) {
  // Compared with the start only: who has gone and come back counts as not moved.
  const auto hasMoved = [&](const PuzzleBoard& now, int piece) {
    return now.Pieces()[size_t(piece)].currentPosition != start.Pieces()[size_t(piece)].currentPosition;
  };
  const auto CountAside = [&](const PuzzleBoard& now) {
    int count = 0;
    for (int piece = 0; piece < int(now.Pieces().size()); ++piece)
      count += !now.Pieces()[size_t(piece)].isMoveOut && hasMoved(now, piece);
    return count;
  };
  // Whether a move makes use of the idea. Such moves are forbidden below, so an answer shows that
  // the board can be won without it.
  const auto isOfIt = [&](const PuzzleBoard& now, Move move) {
    const ChessPiece& piece = now.Pieces()[size_t(move.piece)];
    const PuzzleBoard::Outcome outcome = now.LookAhead(move.piece, move.way);
    const bool isAside = outcome.kind == PuzzleBoard::Outcome::Slides;
    switch (idea) {
      case PuzzleIdea::Stop:
        // Slides against somebody who has been moved there before.
        return isAside && outcome.hit >= 0 && hasMoved(now, outcome.hit);
      case PuzzleIdea::Lift:
        return std::ranges::any_of(now.Pieces(), [&](const ChessPiece& one) {
          return one.Type() == CellState::LiftBarricade && Crosses(now, move, one);
        });
      case PuzzleIdea::Return:
        // A second move of the same piece, unless the first brought it back or it is the key.
        return !now.IsKey(move.piece) && hasMoved(now, move.piece);
      case PuzzleIdea::Chain:
        // Slides while somebody who isn't out, itself included, is away from his starting place.
        return isAside && CountAside(now) > 0;
      case PuzzleIdea::Cart:
        return piece.Type() == CellState::Shelter;
      case PuzzleIdea::Aside:
        return isAside;
      case PuzzleIdea::Order:
        // Forbids every move, so only a board that is solved already passes.
        return true;
    }
    return false;
  };
  return Solve(start, {.moves = moves,
                       .allows = [&](const PuzzleBoard& now, Move move) { return !isOfIt(now, move); }});
}

PuzzleIdea PuzzleSolver::IdeaOf(const PuzzleBoard& board) {
  // The first idea in the enum's order that the board needs. Order is never tested; it is what
  // remains.
  int idea = 0;
  while (idea < int(PuzzleIdea::Order) && !Needs(board, PuzzleIdea(idea))) ++idea;
  return PuzzleIdea(idea);
}

// The chance to win for somebody who picks at random, weighted by Temptation(). First it collects
// the places within reach, then weighs the ways between them, and then reckons the chances for one
// step left, two, and so on.
double PuzzleSolver::LuckWithin(PuzzleBoard board, int steps) {
  constexpr size_t kMost = 20'000;
  struct Way {
    size_t to;
    double temptation;
  };
  struct Place {
    std::string position;
    int made;
    std::vector<Way> ways = {};
  };
  std::vector<Place> places{{board.Position(), 0}};
  std::unordered_map<std::string, size_t> numbers{{places[0].position, 0}};
  std::vector<View> views;
  std::vector<double> chances;  // to win from each place, with so many steps left
  for (size_t at = 0; at < places.size(); ++at) {
    // Too many places give 0 as well, the same as a board that can't be won.
    if (places.size() > kMost) return 0;
    board.SetPosition(places[at].position);
    views.emplace_back(board);
    chances.push_back(board.IsSolved());
    // These places get no ways and so keep their 1 or 0 to the end.
    if (board.IsSolved() || places[at].made == steps) continue;
    for (const View::Sight& sight : views[at].sights) {
      if (sight.outcome.cells == 0) continue;
      const auto [next, isNew] =
          numbers.try_emplace(board.PositionAfter(sight.move.piece, sight.move.way), places.size());
      if (isNew) places.push_back({next->first, places[at].made + 1});
      // The weight has to wait for the second pass, because it needs the View of the place that
      // the way leads to.
      places[at].ways.push_back({next->second, 0});
    }
  }
  for (size_t at = 0; at < places.size(); ++at) {
    if (places[at].ways.empty()) continue;
    board.SetPosition(places[at].position);
    // The ways were added in the order of the sights that move at all. Skipping the same ones here
    // keeps the two in step.
    auto way = places[at].ways.begin();
    for (const View::Sight& sight : views[at].sights)
      if (sight.outcome.cells > 0) {
        way->temptation = Temptation(board, views[at], sight, views[way->to]);
        ++way;
      }
  }
  for (int left = 1; left <= steps; ++left) {
    // The chances with one step less. Reading from the copy keeps a place from using a value of
    // the same round.
    const std::vector<double> before = chances;
    for (size_t at = 0; at < places.size(); ++at) {
      double all = 0, good = 0;
      for (const Way& way : places[at].ways) {
        all += way.temptation;
        good += way.temptation * before[way.to];
      }
      // With a way of 16 to a solved place and one of 4 to a dead end, one step gives 16 / 20 =
      // 0.8.
      if (all > 0) chances[at] = good / all;
    }
  }
  return chances[0];
}

double PuzzleSolver::EffortOf(const PuzzleBoard& board) {
  return DecisionsOf(board) + double(Solve(board)->size());
}

ChessPiecesChessboardType PuzzleSolver::GradeOf(const PuzzleBoard& board) {
  using enum ChessPiecesChessboardType;
  // A time limit alone decides, before any search.
  if (board.Data().curLevelTime != PuzzleTables::kNoTimeLimit) return Challenge;
  constexpr double kNormal = 12, kHard = 25;
  const double effort = EffortOf(board);
  // The bounds belong to the harder grade: 12 is Normal, 25 is Hard.
  return effort < kNormal ? Easy : effort < kHard ? Normal : Hard;
}

// Counts the things that the board could do without. A walker is idle if a shortest solution keeps
// clear of his walk. The others are taken away from a copy, and if the number of moves changes, or
// nothing solves it any more, they are needed.
int PuzzleSolver::IdleThings(const PuzzleBoard& board) {
  constexpr double kThought = 0.5;
  const int moves = int(Solve(board)->size());
  int idle = 0;
  for (int piece = 0; piece < int(board.Pieces().size()); ++piece) {
    const ChessPiece& one = board.Pieces()[size_t(piece)];
    if (!one.IsThing()) continue;
    if (one.Type() == CellState::RoadNpc) {
      const auto isFree = [&](const PuzzleBoard& now, Move move) { return !Crosses(now, move, one); };
      idle += Solve(board, {.moves = moves, .allows = isFree}).has_value();
      continue;
    }
    PuzzleBoard without = board;
    without.TakeAway(piece);
    const auto others = Solve(without);
    if (!others || int(others->size()) != moves) continue;
    // Whoever has the time for it gets by a barrier, but has to plan for that.
    idle += one.Type() != CellState::LiftBarricade || DecisionsOf(board) < DecisionsOf(without) + kThought;
  }
  return idle;
}

// Whether one of the first three moves of some shortest solution uses a thing: moves a cart, or
// crosses a barrier or a walk.
bool PuzzleSolver::HasThingForTheStart(const PuzzleBoard& board) {
  constexpr int kFirst = 3;
  const auto isUsed = [](const PuzzleBoard& now, Move move) {
    return std::ranges::any_of(now.Pieces(), [&](const ChessPiece& one) {
      // Compares addresses, which works because both are in the same vector.
      const bool isMoved = &one == &now.Pieces()[size_t(move.piece)];
      return one.IsThing() && (one.IsMovable() ? isMoved : Crosses(now, move, one));
    });
  };
  std::vector<PuzzleBoard> now{board};
  for (int made = 0; made < kFirst; ++made)
    for (const PuzzleBoard& before : std::exchange(now, {}))
      for (const Move move : MovesOn(before, nullptr)) {
        PuzzleBoard after = before;
        after.MoveChessPieces(move.piece, move.way);
        // Keeps to shortest solutions. From a solved board nothing is nearer, so it adds nothing
        // to the next round.
        if (!IsNearer(before, after)) continue;
        if (isUsed(before, move)) return true;
        now.push_back(after);
      }
  return false;
}

// Tries the move on copies of the yard, at once and 0.2 and 0.4 seconds late, and watches each for
// a second. One meeting is enough, so a move that passes has some leeway in time.
bool PuzzleSolver::MeetsWalker(const PuzzleYard& yard, Move move) {
  return std::ranges::any_of(std::array{0., 0.2, 0.4}, [&](double late) {
    PuzzleYard ahead = yard;
    ahead.Step(late);
    ahead.Move(move.piece, move.way);
    ahead.Step(1);
    return ahead.Defeat() == DefeatType::Npc;
  });
}

bool PuzzleSolver::Play(PuzzleYard& yard, const std::vector<Move>& moves, int framesPerSecond, double pause) {
  const double frame = 1. / framesPerSecond;
  const auto wait = [&](double seconds) {
    // Whole frames only, so a wait is rounded up: 0.25 seconds at 30 frames take 8. It breaks off
    // once ChessboardState() is false.
    for (; seconds > 0 && yard.ChessboardState(); seconds -= frame) yard.Step(frame);
  };
  for (const Move& move : moves) {
    // Waits about 10 seconds at most for the walkers, then makes the move all the same.
    for (double patience = 10; patience > 0 && MeetsWalker(yard, move); patience -= 0.1) wait(0.1);
    if (!yard.Move(move.piece, move.way)) return false;
    wait(pause);
  }
  // Gives the last animal a second more before the result is read.
  wait(1);
  return yard.IsWon();
}

}  // namespace game
