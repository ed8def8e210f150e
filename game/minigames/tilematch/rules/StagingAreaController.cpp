/*
 * Keeps the taken pieces in a row, sorted in beside their own kind, and takes triples or single
 * pieces out again. The latest piece is remembered by its number and not by its position, which
 * shifts when others come or go.
 */
#include "game/minigames/tilematch/rules/StagingAreaController.h"

namespace game::AnimalMatch {

void StagingAreaController::AddAnimalPlaceHolderToList(ChessControl piece) {
  latest_ = piece.number;
  // Stops just behind the last piece of the same kind: kinds 1 2 2 3 and a new 2 give 1 2 2 2 3. A
  // match stops at least one place after the front, so reaching the front means there was none.
  auto place = animalsPlaceHolderList.end();
  while (place != animalsPlaceHolderList.begin() && (place - 1)->chessData.id != piece.chessData.id) --place;
  if (place == animalsPlaceHolderList.begin()) place = animalsPlaceHolderList.end();
  animalsPlaceHolderList.insert(place, std::move(piece));
}

bool StagingAreaController::ThreeDisappear() {
  for (const ChessControl& first : animalsPlaceHolderList) {
    // A copy, since erase_if moves the pieces about to which `first` refers.
    const int id = first.chessData.id;
    const auto same = [id](const ChessControl& piece) { return piece.chessData.id == id; };
    if (std::ranges::count_if(animalsPlaceHolderList, same) < 3) continue;
    int left = 3;
    std::erase_if(animalsPlaceHolderList,
                  [&](const ChessControl& piece) { return same(piece) && left-- > 0; });
    return true;
  }
  return false;
}

std::optional<ChessControl> StagingAreaController::RemoveChessFromList() {
  if (animalsPlaceHolderList.empty()) return {};
  auto found = std::ranges::find(animalsPlaceHolderList, latest_, &ChessControl::number);
  // The row isn't empty here, so there is a last piece to step back to.
  if (found == animalsPlaceHolderList.end()) --found;
  ChessControl piece = std::move(*found);
  animalsPlaceHolderList.erase(found);
  return piece;
}

std::vector<ChessControl> StagingAreaController::RemoveLast(int count) {
  const auto from = animalsPlaceHolderList.end() - std::min(count, Length());
  std::vector<ChessControl> removed(from, animalsPlaceHolderList.end());
  animalsPlaceHolderList.erase(from, animalsPlaceHolderList.end());
  return removed;
}

}  // namespace game::AnimalMatch
