/*
 * Works out what an emptied stack sets off on the board. ProcessActiveChess lights the neighbours
 * or merely marks them, and ElementProcess then acts on the marks: rotating boards turn, stars,
 * tumbleweeds and prisons have their round, boxes open, and blank rows leave. Marks and counters
 * live in the pieces and stacks, so they last from one tap to the next.
 */
#include "game/minigames/tilematch/rules/PlaceHolderController.h"

namespace game::AnimalMatch {

void PlaceHolderController::ProcessActiveChess(int emptied, int friendId,
                                               const std::function<void(int holder)>& follow) {
  const ChessPosition at = board_.GetPlaceHolderRanks(emptied);
  for (ChessPosition near : BoardController::GetOddNumberAdjacentCoordinates(at.row, at.col)) {
    const int neighbour = board_.HolderAt(near);
    if (neighbour == BoardController::kNone) continue;
    PlaceHolder& holder = board_.holders[neighbour];
    ChessControl* top = holder.GetTopChess();
    if (!top) continue;
    if (top->CanSelect() && !top->isNotHide)
      ProcessActiveChess_Element(*top);
    else if (top->IsRotateBoard())
      holder.isRotateBoardActive = true;
    // A friend is lit whatever else it carries. `follow` is called for the same group even if that
    // friend was lit before.
    if (!top->IsFriend()) continue;
    top->isNotHide = true;
    if (friendId == holder.speicalData.friendId) follow(neighbour);
  }
}

void PlaceHolderController::ProcessActiveChess_Element(ChessControl& piece) {
  // The box comes first: a star inside doesn't begin to count until OpenBoxes.
  if (piece.IsBoxHiden()) {
    piece.isBoxActivating = true;
  } else if (piece.IsTumbleWeed()) {
    // The tumbleweed opens at the end of this tap.
    if (piece.IsStar()) piece.isStarActive = true;
    piece.isTWActive = true;
  } else {
    if (piece.IsStar()) piece.isStarActive = true;
    piece.isNotHide = true;
  }
}

void DecryptionElementController::ElementProcess() {
  // Turning comes first, so that prisons look at their new neighbours. Boxes open after the round,
  // so a star let out loses nothing in this tap.
  RotateElementController(board_).AfterActiveChessNearBy();
  for (int holder = 0; holder < int(board_.holders.size()); ++holder) OnClickRound(holder);
  OpenBoxes();
  board_.RefreshChessboardRows();
}

void DecryptionElementController::OnClickRound(int holder) {
  PlaceHolder& stack = board_.holders[holder];
  ChessControl* top = stack.GetTopChess();
  if (!top || top->chessData.element.empty()) return;
  if (top->isStarActive) ProcessStar(stack);
  if (top->isTWActive) ProcessTW(*top);
  if (top->IsPrison()) ProcessPrison(holder);
}

void DecryptionElementController::ProcessStar(PlaceHolder& holder) {
  // The first round only shows the star. With starBlood at 3, the next two rounds make it 2 and 1,
  // and the fourth takes the star away.
  if (std::exchange(holder.isFirstActiveStar, false)) return;
  if (holder.starBlood > 1)
    --holder.starBlood;
  else
    holder.GetTopChess()->Remove(Element::Star);
}

void DecryptionElementController::ProcessTW(ChessControl& piece) {
  // The last piece of all doesn't close.
  piece.isNotHide = !piece.isNotHide || board_.GetOccupiedCount() == 1;
}

void DecryptionElementController::ProcessPrison(int holder) {
  ChessControl& piece = *board_.holders[holder].GetTopChess();
  piece.isNotHide = CheckCanLockPrison(holder) == 0;
  if (piece.isNotHide) piece.Remove(Element::SandPrison);
}

int DecryptionElementController::CheckCanLockPrison(int holder) {
  const ChessPosition at = board_.GetPlaceHolderRanks(holder);
  int blocking = 0;
  for (int i = 0; i < 6; ++i) {
    const int neighbour =
        board_.HolderAt(BoardController::GetOddNumberAdjacentCoordinates(at.row, at.col)[i]);
    const PlaceHolder* near = neighbour == BoardController::kNone ? nullptr : &board_.holders[neighbour];
    // Prisons side by side don't block each other. The loop doesn't stop at the first blocker,
    // since it also fills prisonWallOpen.
    const bool open = !near || near->CheckPlaceHolderIsEmpty() || near->GetTopChess()->IsPrison();
    board_.holders[holder].prisonWallOpen[i] = open;
    blocking += !open;
  }
  return blocking;
}

void DecryptionElementController::OpenBoxes() {
  for (PlaceHolder& holder : board_.holders) {
    ChessControl* top = holder.GetTopChess();
    if (!top || !top->isBoxActivating) continue;
    top->isBoxActivating = false;
    top->Remove(Element::Box);
    top->isNotHide = true;
    if (!top->IsStar()) continue;
    top->isStarActive = true;
    // The round of this tap is over, so the next one must count already.
    holder.isFirstActiveStar = false;
  }
}

void RotateElementController::AfterActiveChessNearBy() {
  for (int holder = 0; holder < int(board_.holders.size()); ++holder) {
    PlaceHolder& stack = board_.holders[holder];
    // The first round after activation only clears isFirstActive; turning begins with the next.
    if (!stack.isRotateBoardActive || std::exchange(stack.isFirstActive, false)) continue;
    if (RotateChessNearBy(holder)) continue;
    stack.isRotateBoardActive = false;
    // As isFirstActive is false by now, HasRock doesn't take this blank for a rock.
    stack.GetTopChess()->chessData.id = ChessId::kBlank;
  }
}

bool RotateElementController::RotateChessNearBy(int holder) {
  const ChessPosition at = board_.GetPlaceHolderRanks(holder);
  std::vector<int*> round;  // those that are there: a board at the edge turns what it has
  bool something = false;
  for (ChessPosition near : BoardController::GetOddNumberAdjacentCoordinates(at.row, at.col)) {
    const int neighbour = board_.HolderAt(near);
    if (neighbour == BoardController::kNone) continue;
    round.push_back(&board_.curPlaceHolder[near.row][near.col]);
    something |= !board_.holders[neighbour].CheckPlaceHolderIsEmpty();
  }
  if (!something) return false;
  // A, B, C becomes C, A, B: the stacks move on by one cell, and the last goes to the first.
  // Something was found, so `round` isn't empty and size() - 1 can't wrap.
  for (size_t k = round.size() - 1; k > 0; --k) std::swap(*round[k], *round[k - 1]);
  return true;
}

}  // namespace game::AnimalMatch
