/*
 * Turns two solutions into lists of swipes and finds the longest run of swipes that both share in
 * the same order, gaps allowed. The second is tried in eight views, and the best one counts.
 */
#include "game/minigames/merge/puzzle/rules/PuzzleLikeness.h"

#include <algorithm>

namespace game {

PuzzleMemory::PuzzleMemory(const PuzzleBoard& board, const std::vector<PuzzleSolver::Move>& moves) {
  const auto middleOf = [&](int piece) {
    const ChessPiece& one = board.Pieces()[size_t(piece)];
    // Twice the middle, which stays a whole number for odd sizes too. The board isn't played on,
    // so these are starting places.
    return one.Low() + one.High();
  };
  for (const PuzzleSolver::Move move : moves) {
    const Cell size = board.Pieces()[size_t(move.piece)].Size();
    swipes_.push_back(
        {std::max(size.x, size.y), middleOf(move.piece) - middleOf(moves.back().piece), StepOf(move.way)});
  }
}

double PuzzleMemory::Likeness(const PuzzleMemory& other) const {
  constexpr int kNear = 4;  // half cells
  constexpr int kViews = 8;
  // Two bits mirror, the third swaps the axes: together the eight ways to lay a square on itself.
  const auto seen = [](Cell cell, int view) {
    if (view & 1) cell.x = -cell.x;
    if (view & 2) cell.y = -cell.y;
    return view & 4 ? Cell(cell.y, cell.x) : cell;
  };
  int most = 0;
  for (int view = 0; view < kViews; ++view) {
    std::vector<int> before(other.swipes_.size() + 1);  // in common with the first so many of the other's
    for (const Swipe& one : swipes_) {
      std::vector<int> now = before;
      for (size_t i = 0; i < other.swipes_.size(); ++i) {
        const Swipe& two = other.swipes_[i];
        const Cell apart = glm::abs(one.place - seen(two.place, view));
        const bool isSame =
            one.length == two.length && one.way == seen(two.way, view) && std::max(apart.x, apart.y) <= kNear;
        now[i + 1] = std::max({now[i], before[i + 1], before[i] + isSame});
      }
      before = std::move(now);
    }
    most = std::max(most, before.back());
  }
  // With 6 swipes in common, lists of 8 and 10 give 12 / 18, about 0.67.
  return 2. * most / double(swipes_.size() + other.swipes_.size());
}

}  // namespace game
