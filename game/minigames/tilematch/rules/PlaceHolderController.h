// What a tap does to the board of animal tiles: emptied stacks light their neighbours, and special pieces
// follow rules of their own. Made for one operation on a board.
#pragma once
#include <functional>

#include "game/minigames/tilematch/rules/BoardController.h"

namespace game::AnimalMatch {

class PlaceHolderController {
 public:
  explicit PlaceHolderController(BoardController& board) : board_(board) {}

  // Round a stack that was just emptied. `follow` takes a friend of the piece that stood there, as a tap
  // would; -1 is nobody's group.
  void ProcessActiveChess(int emptied, int friendId, const std::function<void(int holder)>& follow);

 private:
  void ProcessActiveChess_Element(ChessControl& piece);
  BoardController& board_;
};

// The end of a tap.
class DecryptionElementController {
 public:
  explicit DecryptionElementController(BoardController& board) : board_(board) {}

  // Rotating boards turn; stars, tumbleweeds and prisons have their turn; emptied rows leave; and boxes that
  // this tap reached are open.
  void ElementProcess();
  // The neighbours that keep a prison closed.
  int CheckCanLockPrison(int holder);

 private:
  void OnClickRound(int holder);
  void ProcessStar(PlaceHolder& holder);
  void ProcessTW(ChessControl& piece);
  void ProcessPrison(int holder);
  void OpenBoxes();
  BoardController& board_;
};

// Moves the six stacks round a rotating board by one place at each tap, until none of them has a piece.
class RotateElementController {
 public:
  explicit RotateElementController(BoardController& board) : board_(board) {}

  void AfterActiveChessNearBy();
  // False when there is nothing to turn.
  bool RotateChessNearBy(int holder);

 private:
  BoardController& board_;
};

}  // namespace game::AnimalMatch
