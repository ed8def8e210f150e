// The beauty of an island is the sum of its decorations' scores. It has grades, and the fairy brings a gift
// for each but the first: see npc_talks.csv.
#pragma once
#include <algorithm>
#include <array>

namespace game {

constexpr std::array kBeautyGrades{0, 600, 2000, 4000, 7000, 11000, 16000};  // from which beauty on

// From 1 on.
constexpr int BeautyGrade(int beauty) {
  return std::max(1, int(std::ranges::upper_bound(kBeautyGrades, beauty) - kBeautyGrades.begin()));
}
// That the next grade takes; 0 when there is none.
constexpr int NextBeauty(int beauty) {
  const auto next = std::ranges::upper_bound(kBeautyGrades, beauty);
  return next == kBeautyGrades.end() ? 0 : *next;
}

}  // namespace game
