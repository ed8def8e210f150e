// The row below the board of animal tiles, into which taken pieces go. Three of a kind vanish.
#pragma once
#include <optional>

#include "game/minigames/tilematch/rules/PlaceHolder.h"

namespace game::AnimalMatch {

class StagingAreaController {
 public:
  std::vector<ChessControl> animalsPlaceHolderList;  // from left to right

  // Beside the last of its kind, else at the right end.
  void AddAnimalPlaceHolderToList(ChessControl piece);
  // Takes one triple out. False when there is none.
  bool ThreeDisappear();
  // The piece of the latest tap, or the rightmost when that one has left. Nothing from an empty row.
  std::optional<ChessControl> RemoveChessFromList();
  // The last `count` of them, in their order.
  std::vector<ChessControl> RemoveLast(int count);
  int Length() const { return int(animalsPlaceHolderList.size()); }

 private:
  int latest_ = -1;  // the number of the piece that came last
};

}  // namespace game::AnimalMatch
