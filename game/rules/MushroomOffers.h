// What client and server know of the mushroom house's gold.
#pragma once
#include <algorithm>

#include "engine/core/Fields.h"
#include "game/rules/Worth.h"

namespace game {

// When the player leaves, gold turns into coins. A bed of mushrooms is worth about the same work at every
// level. A piece of gold is worth whole coins, so that what a player reads of mushrooms and rows adds up.
constexpr int kGoldAMinute = 64;  // of work
constexpr int CoinsForGold(int level, int gold) {
  return gold * std::max(1, (EarnedAMinute(level) + kGoldAMinute / 2) / kGoldAMinute);
}

constexpr int kWitheredMushroom = 2;  // the kind that all withered ones are; it never sprouts

// What the next one brings depends on those before it: of alike ones in a row, the second pays twice its
// value, the third three times, up to five. The server keeps the row, and tells the game.
struct MushroomRow {
  int kind = 0;  // 0: any kind goes on with it
  int length = 0;
  FIELDS(kind, length)

  // What is worth nothing doesn't count. The day's limit doesn't hold for the first one that the player finds
  // of a kind.
  static constexpr bool IsPaid(int value, int paidToday, int limit, int number) {
    return value > 0 && (paidToday < limit || number == 1);
  }
  // These shine: they fit into any row, and any kind fits behind them.
  static constexpr bool IsPrecious(int value) { return value >= 6; }

  // How many times its value the one at that place of a row pays, from 1.
  static constexpr int Times(int place) { return std::min(place, 5); }
  // What was picked last shines: any kind goes on with the row.
  bool IsOpen() const { return kind == 0 && length > 0; }
  // The next one pays the most there is.
  bool IsAtBest() const { return Times(length + 1) == Times(length + 2); }
  // Its gold.
  int Pick(int picked, int value) {
    const bool shines = IsPrecious(value);
    if (!shines && kind != 0 && picked != kind) length = 0;
    kind = shines ? 0 : picked;
    return value * Times(++length);
  }
};

// What "gameplay.exchange" means: equipment that the player has brought to its next level with the gold of
// their harvests. The server keeps the levels.
struct EquipmentOffer {
  static constexpr int kLevels = 100;
  int equipment = 0, level = 0;

  constexpr int Id() const { return equipment * kLevels + level; }
  static constexpr EquipmentOffer Of(int id) { return {id / kLevels, id % kLevels}; }
};

}  // namespace game
