/*
 * Searches the board's pieces pair by pair, in the order of the cells, for two that the controller
 * lets merge. Both searches share FindPair; the better one also asks whether the orders can spare
 * the pieces.
 */
#include "game/minigames/merge/merge/ResolutionFinder.h"

#include "engine/core/Run.h"
#include "game/minigames/merge/merge/MainGameController.h"

namespace game {
namespace {

// Merging them takes nothing that somebody waits for.
bool AreToSpare(const MainGameController& rules, ChessPos a, ChessPos b) {
  // With neither piece covered two are taken: of five, three may be ordered, but not four. A
  // covered piece lowers the number taken by one.
  const int id = rules.Model().PieceAt(a)->id,
            taken = 2 - rules.CheckHasUpCover(a) - rules.CheckHasUpCover(b);
  return rules.GetChessNumTotal(id) - rules.GetOrderNeed(id) >= taken;
}

std::vector<ChessPos> FindPair(bool isBetterWanted) {
  auto& rules = Run::Get<MainGameController>();
  MergeGameModel& model = rules.Model();
  std::vector<ChessPos> pieces, first;
  for (size_t i = 0; i < model.CellCount(); ++i)
    if (model.PieceAt(model.PosOf(i))) pieces.push_back(model.PosOf(i));
  for (size_t i = 0; i < pieces.size(); ++i) {
    for (size_t j = i + 1; j < pieces.size(); ++j) {
      if (!rules.CheckCanMerge(pieces[i], pieces[j], false)) continue;
      if (!isBetterWanted) return {pieces[i], pieces[j]};
      if (!AreToSpare(rules, pieces[i], pieces[j])) continue;
      // Kept in case no later pair has a covered piece; one that has is returned at once.
      if (first.empty()) first = {pieces[i], pieces[j]};
      if (rules.CheckHasUpCover(pieces[i]) || rules.CheckHasUpCover(pieces[j])) return {pieces[i], pieces[j]};
    }
  }
  return first;
}

}  // namespace

std::vector<ChessPos> ResolutionFinder::GetBetterMergeAns() { return FindPair(true); }
std::vector<ChessPos> ResolutionFinder::GetMergeAns() { return FindPair(false); }

}  // namespace game
