// What client and server know of the mushroom house's gold.
#pragma once
#include <algorithm>
#include <utility>

#include "engine/core/Fields.h"
#include "game/rules/Worth.h"

namespace game {

// When the player leaves, gold turns into coins. A bed of mushrooms is worth the same work at every level.
constexpr int CoinsForGold(int level, int gold) {
  constexpr int kGoldAMinute = 24;
  return gold * std::max(kGoldAMinute, EarnedAMinute(level)) / kGoldAMinute;
}

constexpr int kWitheredMushroom = 2;  // its kind

// Whoever picks some of one kind in a row gets more gold for each.
struct MushroomRow {
  int kind = 0, length = 0;
  FIELDS(kind, length)

  // What this one brings besides its value.
  int Pick(int picked) {
    constexpr int kMost = 3;
    length = picked == std::exchange(kind, picked) && picked != kWitheredMushroom ? length + 1 : 0;
    return std::min(length, kMost);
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
