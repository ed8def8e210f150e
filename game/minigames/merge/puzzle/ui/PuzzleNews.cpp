#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"

#include <fmt/format.h>

#include "game/config/language/LanguageHelper.h"

namespace game {

Phrase PuzzleNews::After(const PuzzleTables& tables, int won) {
  for (const ChessboardData& board : tables.ChessboardConfig.DataList()) {
    if (board.id <= won) continue;
    if (tables.IsChallenge(board.id))
      return LanguageHelper::Format("puzzle_news_challenge", tables.GetCurLevelByLevel(board.id));
    if (const auto* news = std::ranges::find(kPuzzleNews, board.id, &PuzzleNews::level);
        news != std::end(kPuzzleNews))
      return LanguageHelper::Format("match_news", board.id,
                                    LanguageHelper::Text(fmt::format("puzzle_news_{}", news->rule)));
  }
  return {};
}

}  // namespace game
