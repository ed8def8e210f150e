// What nobody could guess of the boards of animal parking, and when it comes.
#pragma once
#include <string_view>
#include <vector>

#include "engine/core/Phrase.h"
#include "game/minigames/merge/puzzle/rules/PuzzleBoard.h"

namespace game {

struct PuzzleNews {
  // As their texts are named, the most exciting first.
  static std::vector<std::string_view> RulesOf(const PuzzleBoard& board);
  // Each is told on the first boards that have it.
  static std::vector<std::string_view> RulesToTell(const PuzzleTables& tables, const PuzzleBoard& board);
  // What there is to look forward to after that board.
  static Phrase After(const PuzzleTables& tables, int won);
};

}  // namespace game
