/*
 * Carries out the moves of a match on the board, the row and the balloons, and judges where it
 * stands. Taps and the robotic arm both end in CheckChess, which takes the top piece off a stack,
 * puts it into the row or notes a key, and may go on to further stacks. Triples stay in the row
 * until IsVictoryOrDefeat is called, so the caller has to judge after each move.
 */
#include "game/minigames/tilematch/rules/BattleManager.h"

#include "game/minigames/tilematch/rules/PlaceHolderController.h"
#include "game/minigames/tilematch/rules/SpecialLevelSystem.h"

namespace game::AnimalMatch {

void BattleManager::Init(int newLevel, const std::vector<ChessMsg>& cells) {
  *this = {};
  level = newLevel;
  for (const ChessMsg& cell : cells)
    for (const ChessData& piece : cell.stackChess)
      if (piece.id >= 0 && std::ranges::count(kinds, piece.id) == 0) kinds.push_back(piece.id);
  constexpr int kForGood = 9000;
  // Levels 1 and 2 get 9000 taps, which no match reaches; levels 3 to 100 get 6, and those from
  // 101 on get 3.
  boardController.Init(cells, level > kRandomLevelStarts ? 3 : level >= kStarsLeaveFrom ? 6 : kForGood);
  // starNum is 0 after the reset above, so this counts just the stars on the board.
  starsAtFirst = StarsInReach();
  SpecialLevelSystem::Treat(*this);
}

int BattleManager::StarsInReach() const {
  int stars = starNum;
  for (const PlaceHolder& stack : boardController.holders)
    stars += int(std::ranges::count_if(stack.handleChessList, &ChessControl::IsStar));
  return stars;
}

bool BattleManager::CanTake(int holder) const {
  const ChessControl* top = boardController.holders[holder].GetTopChess();
  return top && top->isNotHide && !IsAnimalsPlaceHolderListFull();
}

void BattleManager::Tap(int holder) {
  // Click gets the number of earlier taps, 0 at the first. CheckChess sees the raised count, so in
  // level 1 the fourth tap is the first to pass its test for 4.
  SpecialLevelSystem::Click(*this, clickNum++);
  CheckChess(holder);
}

// The stack must not be empty; CanTake and CanGrab check that for the player's own moves.
void BattleManager::CheckChess(int holder) {
  PlaceHolder& stack = boardController.holders[holder];
  // Read before the piece is taken, for in a stack of one the bottom piece is the one that leaves.
  const int friendId = stack.handleChessList.front().IsFriend() ? stack.speicalData.friendId : -1;
  ChessControl piece = std::move(stack.handleChessList.back());
  stack.handleChessList.pop_back();
  if (piece.IsStar()) {
    ++starNum;
    piece.Remove(Element::Star);
  }
  piece.Remove(Element::Tumbleweed);
  if (ChessControl* next = stack.GetTopChess()) next->isNotHide = !next->IsBoxHiden();
  if (piece.IsKey())
    keyTaken = true;
  else
    stagingAreaController.AddAnimalPlaceHolderToList(std::move(piece));

  // The first level teaches the first three taps one by one.
  if (stack.CheckIsEmpty() && (level != 1 || clickNum >= 4))
    PlaceHolderController(boardController).ProcessActiveChess(holder, friendId, [this](int next) {
      if (boardController.holders[next].GetTopChess()->IsStar())
        boardController.holders[next].isFirstActiveStar = false;
      // There is no test for room here: pieces that come along can push the row past
      // queueListLength, which HelpForFullRow then notes in ifOverFlows.
      CheckChess(next);
    });
  DecryptionElementController(boardController).ElementProcess();
}

void BattleManager::OpenWalls() {
  keyTaken = false;
  boardController.OpenWalls();
}

BattleManager::Judgement BattleManager::IsVictoryOrDefeat() {
  // Triples go first, so a seventh piece that completes one doesn't count as a full row.
  const bool vanished = stagingAreaController.ThreeDisappear();
  if (!vanished && IsAnimalsPlaceHolderListFull()) return Judgement::RowIsFull;
  const bool won = stagingAreaController.Length() == 0 && lastThreeAnimalChess.empty() &&
                   boardController.GetRemainChessCount() == 0;
  return won ? Judgement::Victory : Judgement::GoesOn;
}

BattleManager::Help BattleManager::HelpForFullRow() {
  const int length = stagingAreaController.Length();
  if (length < queueListLength) return Help::NotNeeded;
  if (length > queueListLength) ifOverFlows = true;
  // With 7 places, a row of 7 may be revived once; a row of 8 is too late and leaves ifOverFlows
  // set.
  return length == queueListLength && reviveTimes < 1 ? Help::MayRevive : Help::TooLate;
}

bool BattleManager::CanUseHourGlass() const {
  return stagingAreaController.Length() > 0 && boardController.CheckBoardHasEmptyChessPosition();
}

bool BattleManager::UseHourGlass() {
  // This has to come first, since the piece from the row is dereferenced below without a test.
  if (!CanUseHourGlass()) return false;
  const int target = boardController.GetTargetChessPosition();
  boardController.SetChessInfo(target, *stagingAreaController.RemoveChessFromList());
  return true;
}

bool BattleManager::UseBalloon() {
  if (!CanUseBalloon()) return false;
  lastThreeAnimalChess = stagingAreaController.RemoveLast(kLiftedByBalloon);
  return true;
}

void BattleManager::TakeFromBalloon(int number) {
  const auto found = std::ranges::find(lastThreeAnimalChess, number, &ChessControl::number);
  // A number that hangs on no balloon is ignored, so a second tap on the same piece does nothing.
  if (found == lastThreeAnimalChess.end()) return;
  stagingAreaController.AddAnimalPlaceHolderToList(*found);
  lastThreeAnimalChess.erase(found);
}

bool BattleManager::UseLoudSpeaker(engine::Random& random) {
  if (!boardController.CheckCanRearrange()) return false;
  boardController.Rearrange(random);
  return true;
}

bool BattleManager::CanGrab(int holder) const {
  const ChessControl* top = boardController.holders[holder].GetTopChess();
  return top && top->temporarilyLightUp && !IsAnimalsPlaceHolderListFull();
}

void BattleManager::Grab(int holder) {
  // Clears the marks before the piece leaves; otherwise it would carry temporarilyLightUp into the
  // row, and the greyed pieces would stay dark.
  boardController.HideCanGetChess();
  CheckChess(holder);
}

}  // namespace game::AnimalMatch
