/*
 * Plays the sliding puzzle on a grid of piece numbers, with a second grid for the lifting
 * barriers. A move first looks ahead for the nearest obstacle, then takes the piece from its
 * cells, sets it down or lets it leave, and at last moves the barriers. The same look ahead serves
 * to try moves without changing the board. A state can be packed into a short string and restored
 * from it, which needs a board with the same pieces in the same order.
 */
#include "game/minigames/merge/puzzle/rules/PuzzleBoard.h"

#include <cmath>

namespace game {
namespace {

constexpr int kLiftCycle = 4;
constexpr Cell kOut(-1, 0);  // in a position: who has left

int Rounded(float value) { return int(std::nearbyint(value)); }

}  // namespace

// An odd number of quarter turns swaps the sides: 2 by 1 becomes 1 by 2.
Cell ChessPiece::Size() const {
  const Cell size(chessPiecesInfoData.chessPiecesSize.x, chessPiecesInfoData.chessPiecesSize.z);
  return chessPiecesInfoData.rotate % 2 == 0 ? size : Cell(size.y, size.x);
}

Vec3 PuzzleBoard::WorldOf(Cell cell) {
  constexpr float kHalfMap = 152;
  return {kCell * float(cell.x) + 1 - kHalfMap, 0, kCell * float(cell.y) + 1 - kHalfMap};
}

Vec3 PuzzleBoard::WorldOf(Cell cell, Cell size) {
  constexpr float kHeight = 0.02f;
  // An even side has its middle between two cells, so that axis is shifted by 1; an odd side has
  // it on a cell.
  return WorldOf(cell) + Vec3(size.x % 2 == 0 ? -1 : 0, kHeight, size.y % 2 == 0 ? -1 : 0);
}

PuzzleBoard::PuzzleBoard(const PuzzleTables& tables, int id)
    : PuzzleBoard(tables.ChessboardConfig.Get(id), tables.GetChessPiecesByCheckpointId(id),
                  tables.ChessPiecesInfoConfig) {}

PuzzleBoard::PuzzleBoard(ChessboardData data, const std::vector<ChessPiecesData>& pieces,
                         const ChessPiecesInfo& shapes)
    : data_(std::move(data)),
      size_(data_.chessboardSize.x, data_.chessboardSize.z),
      cells_(size_t(size_.x * size_.y), -1),
      lifts_(cells_),
      steps_(data_.stepNumberMix) {
  using enum ChessPiecesMove;
  for (const ChessPiecesData& row : pieces) {
    ChessPiece& piece = pieces_.emplace_back();
    piece.chessPiecesData = row;
    piece.chessPiecesInfoData = shapes.Get(row.chessPiecesInfoId);
    piece.currentPosition = ChessboardStartingPoint + Cell(Rounded(row.pos.x), Rounded(row.pos.z));
    hasLifts_ |= piece.Type() == CellState::LiftBarricade;
    // Quarter turns 0 to 3 face up, right, down and left; other values leave the default
    // direction.
    if (const int turns = piece.chessPiecesInfoData.rotate; turns >= 0 && turns < 4)
      piece.chessPiecesMove = std::array{Up, Right, Down, Left}[size_t(turns)];
    // Needs the piece's shape and position, so it comes after both are set.
    Occupy(int(pieces_.size()) - 1, true);
  }
}

// A move value of 0 allows only up and down, 1 only left and right, and others both, provided the
// piece can move at all.
bool PuzzleBoard::IsPermitted(const ChessPiece& piece, ChessPiecesMove way) {
  const int axis = piece.chessPiecesData.move;
  if (axis == 0 && !IsUpright(way)) return false;
  if (axis == 1 && IsUpright(way)) return false;
  return piece.IsMovable();
}

PuzzleBoard::Outcome PuzzleBoard::MoveChessPieces(int number, ChessPiecesMove way) {
  ChessPiece& piece = pieces_[size_t(number)];
  if (piece.isMoveOut || steps_ == 0 || IsSolved()) return {};
  if (!IsPermitted(piece, way)) {
    // Such a try costs no step, but before the first move it sets the barriers down, since
    // MoveLifts raises them only when moves_ is above 0.
    MoveLifts();
    return {};
  }
  // A permitted move costs its step even when the piece is blocked at once and slides 0 cells.
  --steps_;
  ++moves_;

  // Looks while the barriers still stand as the player saw them; they change only after the piece
  // has moved.
  const Outcome outcome = LookAhead(number, way);
  Occupy(number, false);
  if (outcome.kind == Outcome::Leaves) {
    piece.isMoveOut = true;
  } else {
    piece.currentPosition += StepOf(way) * outcome.cells;
    Occupy(number, true);
  }
  MoveLifts();
  return outcome;
}

bool PuzzleBoard::HasToLeave(const ChessPiece& piece) const {
  // With a key piece only that one has to leave, otherwise all normal ones.
  return !piece.isMoveOut &&
         (HasKey() ? piece.chessPiecesData.id == data_.chessPiecesId : piece.Type() == CellState::Normal);
}

int PuzzleBoard::CurrentChessPiecesCount() const {
  return int(std::ranges::count_if(pieces_, [this](const ChessPiece& piece) { return HasToLeave(piece); }));
}

PuzzleBoard::Outcome PuzzleBoard::LookAhead(int number, ChessPiecesMove way) const {
  const ChessPiece& piece = pieces_[size_t(number)];
  if (piece.isMoveOut || !IsPermitted(piece, way)) return {};
  const bool isUpright = IsUpright(way);
  const int length = isUpright ? size_.y : size_.x;
  const Cell step = StepOf(way), size = piece.Size(), aside = isUpright ? Cell(1, 0) : Cell(0, 1);
  // The first cell in front of the piece. From low (2, 3) with size (2, 1) and a step of (1, 0),
  // going right starts at (4, 3) and going left at (1, 3).
  const Cell nose =
      piece.Low() + (way == ChessPiecesMove::Up || way == ChessPiecesMove::Right ? step * size : step);
  // Tests the piece's whole front at each distance, so the gap is the number of free cells before
  // the first obstacle. Cells off the board are free, so a piece that meets nothing leaves. If
  // several obstacles are met at once, the last one tested is reported.
  for (int gap = 0; gap < length; ++gap) {
    int hit = -1;
    for (int i = 0; i < (isUpright ? size.x : size.y); ++i)
      if (const int other = ObstacleAt(nose + step * gap + aside * i); other >= 0) hit = other;
    if (hit >= 0) return {Outcome::Slides, gap, hit};
  }
  return {Outcome::Leaves, length};
}

std::vector<ChessPiecesMove> PuzzleBoard::OpenWaysOf(int piece) const {
  using enum ChessPiecesMove;
  std::vector<ChessPiecesMove> ways =
      IsUpright(pieces_[size_t(piece)].chessPiecesMove) ? std::vector{Up, Down} : std::vector{Right, Left};
  // Drops ways that are blocked at once; leaving counts the board's length and so stays.
  std::erase_if(ways, [&](ChessPiecesMove way) { return LookAhead(piece, way).cells == 0; });
  return ways;
}

int PuzzleBoard::ObstacleAt(Cell cell) const {
  const Cell at = cell - ChessboardStartingPoint;
  if (at.x < 0 || at.y < 0 || at.x >= size_.x || at.y >= size_.y) return -1;
  // Cells lie row by row: on a board 6 wide, (2, 3) is place 20. A piece on a barrier's cell is
  // found before the barrier, and a lowered barrier blocks nothing.
  const size_t place = size_t(at.y * size_.x + at.x);
  if (cells_[place] >= 0) return cells_[place];
  const int lift = lifts_[place];
  return lift >= 0 && pieces_[size_t(lift)].ChangeToBarrier ? lift : -1;
}

void PuzzleBoard::Occupy(int number, bool there) {
  const ChessPiece& piece = pieces_[size_t(number)];
  // These are never entered in a grid, so LookAhead passes through them.
  if (piece.Type() == CellState::RoadNpc) return;
  // Barriers have their own grid, so a piece that slides over a lowered one doesn't wipe it out.
  std::vector<int>& cells = piece.Type() == CellState::LiftBarricade ? lifts_ : cells_;
  // Clipped to the board, so that a piece reaching over the edge never writes outside the grid.
  // The high end is exclusive.
  const Cell low = glm::max(piece.Low() - ChessboardStartingPoint, Cell(0));
  const Cell high = glm::min(piece.High() - ChessboardStartingPoint, size_);
  for (int z = low.y; z < high.y; ++z)
    for (int x = low.x; x < high.x; ++x) cells[size_t(z * size_.x + x)] = there ? number : -1;
}

void PuzzleBoard::TakeAway(int piece) {
  // The cells are freed without counting a move or a step, so the barriers stay as they are.
  Occupy(piece, false);
  pieces_[size_t(piece)].isMoveOut = true;
}

// The barriers rise with every fourth move.
void PuzzleBoard::MoveLifts() {
  const bool up = moves_ > 0 && moves_ % kLiftCycle == 0;
  for (ChessPiece& piece : pieces_)
    if (piece.Type() == CellState::LiftBarricade) piece.ChangeToBarrier = up;
}

bool PuzzleBoard::IsFree(int number) const {
  const ChessPiece& lift = pieces_[size_t(number)];
  const auto standsOnIt = [&](const ChessPiece& piece) {
    // The two areas overlap only if each begins before the other ends on both axes; pieces that
    // merely touch the edge don't count.
    return piece.IsMovable() && !piece.isMoveOut && glm::all(glm::lessThan(piece.Low(), lift.High())) &&
           glm::all(glm::lessThan(lift.Low(), piece.High()));
  };
  return std::ranges::none_of(pieces_, standsOnIt);
}

// After 1 move it gives 3, after 3 it gives 1. At 0, 4 or 8 the remainder is 0, and 1 is returned
// instead.
int PuzzleBoard::MovesToLift() const { return std::max(1, (kLiftCycle - moves_ % kLiftCycle) % kLiftCycle); }

int PuzzleBoard::StepsForStar() const {
  const int limit = data_.stepNumberMix;
  // With a limit of 20, a fewest of 15 and 14 steps left, 6 are used and 9 remain. It falls below
  // 0 once more are used.
  return PuzzleTables::FewestWithin(limit) - (limit - steps_);
}

int PuzzleBoard::Points() const { return HasStar() ? data_.MostPoints() : data_.points; }

std::string PuzzleBoard::Position() const { return PositionWith(moves_, -1, kOut); }

std::string PuzzleBoard::PositionAfter(int piece, ChessPiecesMove way) const {
  const Outcome outcome = LookAhead(piece, way);
  const Cell at = pieces_[size_t(piece)].currentPosition - ChessboardStartingPoint;
  // Counts the move even if the piece can't slide, as MoveChessPieces does for a permitted one, so
  // the barriers' phase still goes on.
  return PositionWith(moves_ + 1, piece,
                      outcome.kind == Outcome::Leaves ? kOut : at + StepOf(way) * outcome.cells);
}

std::string PuzzleBoard::PositionWith(int moves, int moved, Cell place) const {
  // The first character is the phase of the barriers, then two follow for each movable piece.
  // Without barriers the phase is 0, so equal boards give equal strings however many moves they
  // took.
  std::string position(1, char(hasLifts_ ? moves % kLiftCycle : 0));
  for (int i = 0; i < int(pieces_.size()); ++i) {
    const ChessPiece& piece = pieces_[size_t(i)];
    if (!piece.IsMovable()) continue;
    const Cell at = i == moved        ? place
                    : piece.isMoveOut ? kOut
                                      : piece.currentPosition - ChessboardStartingPoint;
    position += char(at.x);
    position += char(at.y);
  }
  return position;
}

std::string PuzzleBoard::Later(std::string position) const {
  // The phase runs from 0 to 3, and after 3 comes 0; without barriers time changes nothing.
  if (hasLifts_) position[0] = char((position[0] + 1) % kLiftCycle);
  return position;
}

void PuzzleBoard::SetPosition(const std::string& position, int steps) {
  // Only the phase comes back, not the full count. That is enough, since the barriers depend on
  // moves_ modulo 4; the steps left aren't in the string and are passed in.
  moves_ = position[0];
  steps_ = steps;
  // Only cells_ is cleared: barriers keep their places, so lifts_ still holds and the loop doesn't
  // enter them again.
  std::ranges::fill(cells_, -1);
  size_t next = 1;
  for (size_t i = 0; i < pieces_.size(); ++i) {
    ChessPiece& piece = pieces_[i];
    // Must skip the same pieces as PositionWith, or the pairs would go to the wrong ones.
    if (piece.IsMovable()) {
      const Cell at(position[next], position[next + 1]);
      next += 2;
      piece.isMoveOut = at == kOut;
      piece.currentPosition = ChessboardStartingPoint + at;
    }
    if (!piece.isMoveOut && piece.Type() != CellState::LiftBarricade) Occupy(int(i), true);
  }
  for (ChessPiece& piece : pieces_)  // before the first move they are up, too
    piece.ChangeToBarrier = piece.Type() != CellState::LiftBarricade || moves_ == 0;
}

}  // namespace game
