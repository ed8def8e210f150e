/*
 * Walks the boards after a won level in table order and tells of the first that brings something:
 * a challenge, a new rule or a new land, asked in that order.
 */
#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"

#include <fmt/format.h>

#include "game/config/language/LanguageHelper.h"

namespace game {

Phrase PuzzleNews::After(const PuzzleTables& tables, int won) {
  for (const ChessboardData& board : tables.ChessboardConfig.DataList()) {
    if (board.id <= won) continue;
    if (tables.IsChallenge(board.id))
      return LanguageHelper::Format("puzzle_news_challenge", tables.GetCurLevelByLevel(board.id));
    const auto* news = std::ranges::find(kPuzzleNews, board.id, &PuzzleNews::level);
    const size_t land = PuzzleLandOf(board.id);
    // A land is news only on its first level: 22 still lies in the meadow, 23 is the first in
    // autumn.
    const std::string_view fresh = news != std::end(kPuzzleNews)        ? news->rule
                                   : land != PuzzleLandOf(board.id - 1) ? kPuzzleLands[land]
                                                                        : "";
    if (!fresh.empty())
      return LanguageHelper::Format("match_news", board.id,
                                    LanguageHelper::Text(fmt::format("puzzle_news_{}", fresh)));
  }
  return {};
}

}  // namespace game
