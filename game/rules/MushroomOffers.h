// What client and server know of the mushroom house's gold.
#pragma once
#include <algorithm>
#include <utility>

#include "engine/core/Fields.h"
#include "game/rules/Worth.h"

namespace game {

// When the player leaves, gold turns into coins. A bed of mushrooms is worth the same work at every level.
constexpr int kGoldAMinute = 64;  // of work
constexpr int CoinsForGold(int level, int gold) {
  return gold * std::max(kGoldAMinute, EarnedAMinute(level)) / kGoldAMinute;
}

constexpr int kWitheredMushroom = 2;  // the kind that all withered ones are; it never sprouts

// What the next one brings depends on those before it: whoever picks some of one kind in a row gets more for
// each, and only a few precious ones are paid for in a day. The server keeps this, and tells the game.
struct MushroomRow {
  static constexpr int kPreciousADay = 4;
  int kind = 0, length = 0;
  int precious = 0;  // of today
  FIELDS(kind, length, precious)

  // The day's limit doesn't hold for the first one that the player finds of a kind.
  static constexpr bool IsPaid(int paidToday, int limit, int number) {
    return paidToday < limit || number == 1;
  }
  static constexpr bool IsPrecious(int value) { return value >= 20; }

  // Its gold.
  int Pick(int picked, int value, bool isFirstToday) {
    constexpr int kGrows = 13;  // after the first
    length = picked == std::exchange(kind, picked) && picked != kWitheredMushroom ? length + 1 : 0;
    if (isFirstToday) precious = 0;
    if (IsPrecious(value) && ++precious > kPreciousADay) return 0;
    return value + (std::min(length, kGrows) + 1) / 2;
  }
};

// What "gameplay.exchange" means: equipment that the player has brought to its next level with the gold of
// their harvests.
struct EquipmentOffer {
  static constexpr int kLevels = 100;
  int equipment = 0, level = 0;

  constexpr int Id() const { return equipment * kLevels + level; }
  static constexpr EquipmentOffer Of(int id) { return {id / kLevels, id % kLevels}; }
};

}  // namespace game
