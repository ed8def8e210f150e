// What rewards are worth. Sheets tell it in minutes of the player's work, so that it means as much at every
// level: "wage*20" are the coins that 20 minutes bring, for goals and for what is bought, "work*2" the coins
// that are given for 2 minutes, and "learning*5" the stars of 5 minutes. "hammer+*2" are two hammers for a
// beginner, and more for whoever needs more of them. From the last level on there are coins in place of
// stars, which have nothing left to fill.
#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "game/config/records/ItemConf.h"
#include "game/rules/ItemIds.h"
#include "game/rules/MergeItem.h"

namespace game {

constexpr int kWorkKey = 9901, kLearningKey = 9801, kWageKey = 9701;
// Tools and materials whose number grows have their item's id and this. It leaves the type as it is.
constexpr int kGrowing = 900'000'000;
constexpr int kLastLevel = 50;

// About what orders and ships bring in a minute of busy play at that level, with all that has grown since the
// visit before: so many coins, and as many stars. ReckoningTest and MonthTest compare it with play. Somebody
// of whom nothing has arrived yet has level 0, and counts as a beginner.
constexpr int EarnedAMinute(int level) { return 12 * std::clamp(level, 1, kLastLevel); }
static_assert(EarnedAMinute(0) > 0, "much is divided by it");

// So many seconds somebody of that level works for goods that bring so many coins in the warehouse, which is
// less than half of what orders pay for them.
constexpr int WorkInGoods(int level, int coins) {
  const int aMinute = EarnedAMinute(level);
  return int((int64_t{140} * coins + aMinute - 1) / aMinute);
}

// The same of what is given. An evening holds presents, tasks and chests for twice as many minutes as it
// lasts, and they mustn't bring more than the work. Beginners find fewer, and get all.
constexpr int GivenAMinute(int level) {
  constexpr int kBeginner = 4;
  return std::clamp(EarnedAMinute(kBeginner), EarnedAMinute(level) / 2, EarnedAMinute(level));
}

// The island grows with its player: what takes an evening at the level that opens most events, at that one.
// At the last level it is `times` as much.
constexpr int GoalAt(int level, int goal, int times) {
  constexpr int kSetFor = 6, kLevels = kLastLevel - kSetFor;
  return goal * (kLevels + (times - 1) * std::clamp(level - kSetFor, 0, kLevels)) / kLevels;
}

// Large goals in round numbers.
constexpr int EasyToRead(int goal) {
  int step = 1;
  if (goal >= 20)
    for (step = 5; goal >= 40 * step;) step *= 10;
  return (goal + step / 2) / step * step;
}

constexpr ItemConf WorthAt(int level, ItemConf reward) {
  constexpr int kStarsForACoin = 4, kLevelsForOneMore = 15;
  const bool isGrown = level >= kLastLevel;
  const int aMinute = EarnedAMinute(level);
  if (reward.id == kWageKey) return {kCoinKey, reward.num * aMinute};
  if (reward.id == kWorkKey || (isGrown && reward.id == kLearningKey))
    return {kCoinKey, reward.num * GivenAMinute(level)};
  if (reward.id == kLearningKey) return {kExpKey, reward.num * aMinute};
  if (reward.id > kGrowing) return {reward.id - kGrowing, reward.num * (1 + level / kLevelsForOneMore)};
  if (isGrown && reward.id == kExpKey) return {kCoinKey, (reward.num + kStarsForACoin - 1) / kStarsForACoin};
  return reward;
}

inline std::vector<ItemConf> WorthAt(int level, const std::vector<ItemConf>& rewards) {
  std::vector<ItemConf> all;
  for (const ItemConf& reward : rewards) all.push_back(WorthAt(level, reward));
  return MergeItem(all);
}

}  // namespace game
