#include "game/minigames/merge/puzzle/ui/PuzzleNews.h"

#include <fmt/format.h>

#include <map>
#include <set>

#include "game/config/language/LanguageHelper.h"

namespace game {

std::vector<std::string_view> PuzzleNews::RulesOf(const PuzzleBoard& board) {
  const ChessboardData& data = board.Data();
  const auto has = [&](CellState type) {
    return std::ranges::any_of(board.Pieces(), [type](const ChessPiece& piece) {
      return piece.Type() == type && (type != CellState::Shelter || piece.IsMovable());  // no rock
    });
  };
  std::vector<std::string_view> rules;
  if (board.HasKey()) rules.push_back("key");
  if (has(CellState::Shelter)) rules.push_back("cart");
  if (has(CellState::LiftBarricade)) rules.push_back("lift");
  if (has(CellState::RoadNpc)) rules.push_back("walker");
  if (data.curLevelTime != PuzzleTables::kNoTimeLimit) rules.push_back("time");
  if (data.stepNumberMix != PuzzleTables::kNoStepLimit) rules.push_back("moves");
  if (data.id > PuzzleTables::kLessons) rules.push_back("back");
  return rules;
}

std::vector<std::string_view> PuzzleNews::RulesToTell(const PuzzleTables& tables, const PuzzleBoard& board) {
  constexpr int kTold = 3;
  std::map<std::string_view, int> told;
  for (const ChessboardData& earlier : tables.ChessboardConfig.DataList())
    if (earlier.id < board.Data().id)
      for (const std::string_view rule : RulesOf(PuzzleBoard(tables, earlier.id))) ++told[rule];
  std::vector<std::string_view> rules = RulesOf(board);
  std::erase_if(rules, [&](std::string_view rule) { return told[rule] >= kTold; });
  return rules;
}

Phrase PuzzleNews::After(const PuzzleTables& tables, int won) {
  std::set<std::string_view> known;
  for (const ChessboardData& board : tables.ChessboardConfig.DataList()) {
    if (board.id > won && tables.IsChallenge(board.id))
      return LanguageHelper::Format("puzzle_news_challenge", tables.GetCurLevelByLevel(board.id));
    for (const std::string_view rule : RulesOf(PuzzleBoard(tables, board.id)))
      if (known.insert(rule).second && board.id > won)
        return LanguageHelper::Format("match_news", board.id,
                                      LanguageHelper::Text(fmt::format("puzzle_news_{}", rule)));
  }
  return {};
}

}  // namespace game
