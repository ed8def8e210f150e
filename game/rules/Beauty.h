// The beauty of an island is the sum of its decorations' scores. It has grades, and for each but the first
// the fairy comes with a gift.
#pragma once
#include <algorithm>
#include <array>
#include <vector>

#include "game/rules/Worth.h"

namespace game {

constexpr int kFairyComes = 7;  // from this level of the player on

struct BeautyStep {
  int beauty = 0;             // from which on
  int gems = 0, minutes = 0;  // the gift: so many gems, and the coins of so many minutes of play
};
constexpr std::array<BeautyStep, 7> kBeautyGrades{{{0, 0, 0},
                                                   {600, 5, 10},
                                                   {2000, 5, 20},
                                                   {4000, 10, 30},
                                                   {7000, 10, 45},
                                                   {11000, 15, 60},
                                                   {16000, 20, 120}}};

// From 1 on.
constexpr int BeautyGrade(int beauty) {
  return std::max(1, int(std::ranges::upper_bound(kBeautyGrades, beauty, {}, &BeautyStep::beauty) -
                         kBeautyGrades.begin()));
}
// That the next grade takes; 0 when there is none.
constexpr int NextBeauty(int beauty) {
  const auto next = std::ranges::upper_bound(kBeautyGrades, beauty, {}, &BeautyStep::beauty);
  return next == kBeautyGrades.end() ? 0 : next->beauty;
}
// At which beauty the fairy brings her next gift; 0 when there is none, or as long as she doesn't come.
constexpr int NextGiftAt(int beauty, int level) { return level < kFairyComes ? 0 : NextBeauty(beauty); }
// What the fairy brings for the grade of that beauty, as sheets tell rewards: see Worth.h.
inline std::vector<ItemConf> BeautyGift(int beauty) {
  const BeautyStep& step = kBeautyGrades[size_t(BeautyGrade(beauty) - 1)];
  return {{kDiamondKey, step.gems}, {kWorkKey, step.minutes}};
}

}  // namespace game
