/*
 * Holds the stacks of the board and the rows they stand in. The stacks stay in holders at a fixed
 * index, and curPlaceHolder lists these indices row by row from the front, so rows can be erased
 * without moving a stack. Init builds both and lights the front row; OpenWalls later erases wall
 * rows and lights what is behind them. RefreshChessboardRows moves hideBlankRows forward over
 * emptied rows, and the searches for a free place or for pieces in reach begin there.
 */
#include "game/minigames/tilematch/rules/BoardController.h"

#include "engine/core/Random.h"
#include "game/minigames/tilematch/rules/ParseStringUtil.h"

namespace game::AnimalMatch {

std::vector<ChessMsg> BoardController::ParseNewBoard(const std::vector<std::string>& rows) {
  std::vector<ChessMsg> cells;
  int row = 0;
  for (const std::string& text : rows) {
    const auto parts = ParseStringUtil::ParseStringByGroup(text, '{', '}', ',');
    // A line with one group makes two rows of one stack each: at row 4 the added wall takes row 4
    // and the group itself row 5, and the next line gets row 6.
    if (parts.size() == 1) cells.push_back({.stackChess = {{ChessId::kWall}}, .slot = {row++, 0}});
    for (int col = 0; col < int(parts.size()); ++col)
      cells.push_back(ParseStringUtil::ParseStringToChessMsg(parts[col], row, col));
    ++row;
  }
  return cells;
}

void BoardController::Init(const std::vector<ChessMsg>& cells, int starTaps) {
  *this = {};
  for (size_t i = 0; i < cells.size(); ++i) {
    // A new row begins wherever the row number changes, so the cells must come sorted by row. Gaps
    // in the numbers close up, and the column is the place in the sequence.
    if (i == 0 || cells[i].slot.row != cells[i - 1].slot.row) curPlaceHolder.emplace_back();
    curPlaceHolder.back().push_back(int(i));
    PlaceHolder& holder = holders.emplace_back();
    // The numbers run on over the whole board, so each piece has its own and can be found again by
    // it in the row or on a balloon.
    for (const ChessData& piece : cells[i].stackChess) holder.handleChessList.emplace_back(pieces_++, piece);
    holder.speicalData = cells[i].speicalData;
    holder.isStack = holder.CheckIsStack();
    holder.starBlood = starTaps;
  }
  if (curPlaceHolder.empty()) return;
  for (int front : curPlaceHolder[0]) {
    ChessControl* top = holders[front].GetTopChess();
    // What is boxed, imprisoned or a tumbleweed stays dark even in the front row.
    if (!top || !top->CanSelect() || top->IsBoxHiden() || top->IsTumbleWeed() || top->IsPrison()) continue;
    top->isNotHide = true;
    if (!top->IsStar()) continue;
    top->isStarActive = true;
    holders[front].isFirstActiveStar = false;
  }
}

std::array<ChessPosition, 6> BoardController::GetOddNumberAdjacentCoordinates(int x, int y) {
  // Odd rows are shifted against even ones. For row 3, column 2 the neighbours before and behind
  // are in columns 2 and 3; for row 2, column 2 they are in columns 1 and 2. Places off the board
  // are returned too, and HolderAt turns them into kNone.
  const int left = x % 2 ? y : y - 1;  // in the rows before and behind
  return {{{x + 1, left}, {x, y - 1}, {x - 1, left}, {x - 1, left + 1}, {x, y + 1}, {x + 1, left + 1}}};
}

int BoardController::HolderAt(ChessPosition at) const {
  if (at.row < 0 || at.row >= int(curPlaceHolder.size())) return kNone;
  const std::vector<int>& row = curPlaceHolder[at.row];
  return at.col < 0 || at.col >= int(row.size()) ? kNone : row[at.col];
}

PlaceHolder* BoardController::GetChess(int row, int col) {
  const int holder = HolderAt({row, col});
  return holder == kNone ? nullptr : &holders[holder];
}

// Searched anew each time, because a stack's row number changes when OpenWalls erases rows before
// it.
ChessPosition BoardController::GetPlaceHolderRanks(int holder) const {
  for (int row = 0; row < int(curPlaceHolder.size()); ++row) {
    const auto& stacks = curPlaceHolder[row];
    const auto found = std::ranges::find(stacks, holder);
    if (found != stacks.end()) return {row, int(found - stacks.begin())};
  }
  return {};
}

// Counts stacks, not pieces, and only those still in a row; a match can't be won before this is 0.
int BoardController::GetRemainChessCount() const {
  int count = 0;
  for (const auto& row : curPlaceHolder)
    count += int(std::ranges::count_if(row, [&](int holder) { return holders[holder].GetCanSelect(); }));
  return count;
}

// Goes through all holders, so stacks whose rows were erased count too. Negative ids are no
// animals.
int BoardController::GetAnimalCount() const {
  int count = 0;
  for (const PlaceHolder& holder : holders)
    count += int(std::ranges::count_if(holder.handleChessList,
                                       [](const ChessControl& piece) { return piece.chessData.id >= 0; }));
  return count;
}

int BoardController::GetOccupiedCount() const {
  int count = 0;
  for (const auto& row : curPlaceHolder)
    for (int holder : row) count += !holders[holder].CheckPlaceHolderIsEmpty();
  return count;
}

int BoardController::GetTargetChessPosition() const {
  // The rows before hideBlankRows are hidden, and a piece put there would be out of sight.
  for (size_t row = hideBlankRows; row < curPlaceHolder.size(); ++row)
    for (int holder : curPlaceHolder[row])
      if (holders[holder].CheckIsEmpty()) return holder;
  return kNone;
}

void BoardController::SetChessInfo(int holder, const ChessControl& piece) {
  PlaceHolder& target = holders[holder];
  // The piece keeps its number but of its data only the id, so it comes back plain, and lit at
  // once.
  target.handleChessList.emplace_back(piece.number, ChessData{piece.chessData.id}).isNotHide = true;
  target.speicalData = {};
  target.isStack = target.CheckIsStack();
}

std::vector<int> BoardController::GetNormalChess() const {
  std::vector<int> normal;
  for (const auto& row : curPlaceHolder)
    for (int holder : row) {
      const ChessControl* top = holders[holder].GetTopChess();
      if (!holders[holder].isStack && top && top->IsNormal()) normal.push_back(holder);
    }
  return normal;
}

void BoardController::Rearrange(engine::Random& random) {
  const std::vector<int> normal = GetNormalChess();
  for (int holder : normal) {
    PlaceHolder& one = holders[holder];
    // The partner may be the stack itself, which is then skipped. With no normal stacks the loop
    // doesn't run, so size() - 1 can't wrap round.
    PlaceHolder& other = holders[normal[std::uniform_int_distribution<size_t>(0, normal.size() - 1)(random)]];
    if (&one == &other) continue;
    std::swap(one.handleChessList, other.handleChessList);
    // The light belongs to the place, not to the piece. When a lit and a dark piece change places,
    // the flags came along with the lists and are swapped back here, so the same places stay lit.
    std::swap(one.GetTopChess()->isNotHide, other.GetTopChess()->isNotHide);
    std::swap(one.GetTopChess()->highlighted, other.GetTopChess()->highlighted);
  }
}

bool BoardController::CanBeGrabbed(const PlaceHolder& holder) {
  const ChessControl* top = holder.GetTopChess();
  return top && !holder.CheckIsStack() && !top->isNotHide && (top->IsNormal() || top->IsNormalStar());
}

int BoardController::GetUnLockChess() const {
  int count = 0;
  for (const auto& row : curPlaceHolder)
    for (int holder : row) count += CanBeGrabbed(holders[holder]);
  return count;
}

// Call HideCanGetChess before showing again: a greyed piece counts as unlit, so a second call
// could offer it to the arm.
void BoardController::ShowCanGetChess() {
  const int end = std::min(int(curPlaceHolder.size()), hideBlankRows + kRowsInReach);
  for (int row = hideBlankRows; row < end; ++row)
    for (int holder : curPlaceHolder[row]) {
      ChessControl* top = holders[holder].GetTopChess();
      if (!top) continue;
      if (CanBeGrabbed(holders[holder])) {
        top->temporarilyLightUp = true;
      } else if (top->isNotHide) {
        top->temporarilySetGray = true;
        // While it is unlit, CanTake refuses the piece; temporarilySetGray remembers to light it
        // again.
        top->isNotHide = false;
      }
    }
}

void BoardController::HideCanGetChess() {
  for (PlaceHolder& holder : holders) {
    ChessControl* top = holder.GetTopChess();
    if (!top) continue;
    top->temporarilyLightUp = false;
    // Only pieces greyed by ShowCanGetChess get their light back. Those that were dark before stay
    // dark.
    if (std::exchange(top->temporarilySetGray, false)) top->isNotHide = true;
  }
}

bool BoardController::ShouldReturnResult(int row, int index) const {
  return HolderAt({row + 1, index - 1}) != kNone || HolderAt({row + 1, index}) != kNone;
}

// Needs at least one blank row, as it looks at the last of them. If that has a rotating stack with
// a neighbour in the row behind, the row is held back: 3 becomes 2.
int BoardController::CheckIsHaveRotateBoard(int blankRows) const {
  if (blankRows > int(curPlaceHolder.size()) - 1) return blankRows;
  const auto& last = curPlaceHolder[blankRows - 1];
  for (int col = 0; col < int(last.size()); ++col)
    if (holders[last[col]].CheckPlaceHolderIsRotate() && ShouldReturnResult(blankRows - 1, col))
      return blankRows - 1;
  return blankRows;
}

bool BoardController::RefreshChessboardRows() {
  int blankRows = 0;
  for (int row = 0; row < int(curPlaceHolder.size()); ++row) {
    if (IsWallRow(row)) continue;
    const bool blank = std::ranges::all_of(
        curPlaceHolder[row], [&](int holder) { return holders[holder].CheckPlaceHolderIsEmpty(); });
    if (!blank) break;
    ++blankRows;
  }
  // One blank row always stays in view. With none hidden and 3 blank, rows 0 and 1 are hidden and
  // hideBlankRows becomes 2; the next move needs a total of 4.
  if (blankRows - hideBlankRows < 2) return false;
  const int count = CheckIsHaveRotateBoard(blankRows);
  // A row held back for a rotating stack can use up the gain: 2 blank rows become 1, and nothing
  // is left to hide.
  if (count - 1 <= hideBlankRows) return false;
  for (int row = 0; row < count - 1; ++row)
    for (int holder : curPlaceHolder[row]) holders[holder].hidden = true;
  hideBlankRows = count - 1;
  return true;
}

void BoardController::OpenWalls() {
  std::vector<int> behind;
  // For walls at rows 4 and 5 this notes the first stack of row 6 and steps past the second wall.
  // It notes the stack, not the row, because erasing the walls shifts the row numbers.
  for (int row = 0; row + 2 < int(curPlaceHolder.size()); ++row)
    if (IsWallRow(row) && IsWallRow(row + 1)) behind.push_back(curPlaceHolder[++row + 1][0]);
  std::erase_if(curPlaceHolder, [](const auto& row) { return row.size() == 1; });
  for (int first : behind) ProcessTurntable(first);
}

// One empty neighbour on any of the six sides is enough.
bool BoardController::CheckCanLockBehind(ChessPosition at) const {
  return std::ranges::any_of(GetOddNumberAdjacentCoordinates(at.row, at.col), [&](ChessPosition near) {
    const int holder = HolderAt(near);
    return holder != kNone && holders[holder].CheckIsEmpty();
  });
}

// Lights the stacks from this one to the end of its row that have an empty neighbour. It must run
// after the walls are erased, so that the row once before them counts as adjacent.
void BoardController::ProcessTurntable(int firstBehindChess) {
  const ChessPosition first = GetPlaceHolderRanks(firstBehindChess);
  if (first.row < 0) return;
  for (int col = first.col; col < int(curPlaceHolder[first.row].size()); ++col) {
    if (!CheckCanLockBehind({first.row, col})) continue;
    PlaceHolder& holder = *GetChess(first.row, col);
    ChessControl* top = holder.GetTopChess();
    if (!top || !top->CanSelect()) continue;
    // The first case that fits is the only one dealt with: a boxed piece loses its box and is lit,
    // but a star in it isn't made active here. A piece in prison stays dark.
    if (top->IsBoxHiden())
      top->Remove(Element::Box);
    else if (top->IsTumbleWeed() && !top->isTWActive)
      top->isTWActive = true;
    else if (top->IsStar())
      top->isStarActive = true;
    else if (top->IsPrison())
      continue;
    top->isNotHide = true;
  }
}

}  // namespace game::AnimalMatch
