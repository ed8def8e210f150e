// What nobody could guess of the boards of animal parking, and when it comes.
#pragma once
#include <algorithm>
#include <iterator>
#include <string_view>

#include "engine/core/Phrase.h"
#include "game/minigames/merge/puzzle/rules/PuzzleTables.h"

namespace game {

struct PuzzleNews {
  int level;              // that has it first, and tells of it
  std::string_view rule;  // as its texts are named

  // What that level tells of; empty if there is nothing.
  static constexpr std::string_view At(int level);

  // What there is to look forward to after that board.
  static Phrase After(const PuzzleTables& tables, int won);
};

// In a herd all have to leave. A pair is a barrier and a walker, and a wagon is a long cart.
inline constexpr PuzzleNews kPuzzleNews[] = {{2, "moves"},  {3, "key"},   {6, "stars"},    {7, "cart"},
                                             {10, "time"},  {14, "pond"}, {15, "lift"},    {21, "walker"},
                                             {24, "hedge"}, {27, "herd"}, {32, "lifts"},   {34, "flock"},
                                             {38, "wagon"}, {45, "pair"}, {51, "walkers"}, {59, "large"}};

// The land round the yard changes every twenty levels. These are their looks, as the texts name them.
inline constexpr std::string_view kPuzzleLands[] = {"meadow", "autumn", "snow", "beach", "spring", "orchard"};
constexpr size_t PuzzleLandOf(int level) {
  constexpr int kFirst = 23, kEach = 20;  // never together with a new rule
  return std::min(size_t(std::max(0, level - kFirst + kEach) / kEach), std::size(kPuzzleLands) - 1);
}

constexpr int FirstLevelWith(std::string_view rule) {
  return std::ranges::find(kPuzzleNews, rule, &PuzzleNews::rule)->level;
}

// What the yard itself is like changes every ten levels, and all that time their boards make something of it.
inline constexpr std::string_view kPuzzleYards[] = {"pond", "hedge", "flock"};
constexpr std::string_view PuzzleYardOf(int level) {
  constexpr int kEach = 10;
  const int since = level - FirstLevelWith(kPuzzleYards[0]);
  return since < 0 ? "" : kPuzzleYards[size_t(since / kEach) % std::size(kPuzzleYards)];
}

constexpr std::string_view PuzzleNews::At(int level) {
  const auto* news = std::ranges::find(kPuzzleNews, level, &PuzzleNews::level);
  if (news != std::end(kPuzzleNews)) return news->rule;
  return PuzzleYardOf(level) == PuzzleYardOf(level - 1) ? "" : PuzzleYardOf(level);
}

}  // namespace game
