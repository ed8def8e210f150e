// What client and server know of the mushroom house's gold.
#pragma once
#include <algorithm>

#include "engine/core/Fields.h"
#include "game/rules/Worth.h"

namespace game {

// When the player leaves, gold turns into coins. A day's mushrooms are worth about the same work at every
// level. A piece of gold is worth whole coins, so that what a player reads of mushrooms and rows adds up.
constexpr int kGoldAMinute = 32;  // of work
constexpr int CoinsForGold(int level, int gold) {
  return gold * std::max(1, (EarnedAMinute(level) + kGoldAMinute / 2) / kGoldAMinute);
}

constexpr int kWitheredMushroom = 2;  // the kind that all withered ones are; it never sprouts

// What the next one brings depends on those before it: of alike ones in a row, the second pays twice its
// value, the third three times, up to six. Another kind begins anew. Each day has a row of its own. The
// server keeps it, and tells the game.
struct MushroomRow {
  int kind = 0, length = 0;   // kind 0: any goes on with it
  int longest = 0, gold = 0;  // of the day
  int bestDay = 0;            // its gold, which is the mark to beat
  FIELDS(kind, length, longest, gold, bestDay)

  // These shine: they fit into any row, and any kind fits behind them.
  static constexpr bool IsPrecious(int value) { return value >= 3; }
  // How many times its value the one at that place of a row pays, from 1.
  static constexpr int Times(int place) { return std::min(place, 6); }
  // What was picked last shines: any kind goes on with the row.
  bool IsOpen() const { return kind == 0 && length > 0; }

  void BeginDay() { *this = {.bestDay = bestDay}; }
  // Its gold.
  int Pick(int picked, int value) {
    const bool shines = IsPrecious(value);
    if (!shines && kind != 0 && picked != kind) length = 0;
    kind = shines ? 0 : picked;
    longest = std::max(longest, ++length);
    const int paid = value * Times(length);
    gold += paid;
    bestDay = std::max(bestDay, gold);
    return paid;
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
