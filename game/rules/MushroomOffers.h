// What client and server know of the mushroom house's gold.
#pragma once
#include <algorithm>
#include <vector>

#include "engine/core/Fields.h"
#include "game/rules/Worth.h"

namespace game {

// When the player leaves, gold turns into coins. A day's mushrooms are worth about the same work at every
// level. A piece of gold is worth whole coins, so that what a player reads of mushrooms and paths adds up.
constexpr int kGoldAMinute = 32;  // of work
constexpr int CoinsForGold(int level, int gold) {
  return gold * std::max(1, (EarnedAMinute(level) + kGoldAMinute / 2) / kGoldAMinute);
}

constexpr int kWitheredMushroom = 2;  // the kind that all withered ones are; it never sprouts

// The bed is three logs of nine. One sweep picks a path over neighbours, and the more it holds, the more each
// one pays: the first two their value, the next two twice that, and so on without an end.
struct MushroomPath {
  static constexpr int kColumns = 9;
  struct Step {
    int place, kind, value;
  };

  // These shine: they fit into any path, and any kind fits behind them.
  static constexpr bool IsPrecious(int value) { return value >= 3; }
  static constexpr bool AreBeside(int one, int other) {
    const auto isClose = [](int a, int b) { return a - b >= -1 && a - b <= 1; };
    return one != other && isClose(one / kColumns, other / kColumns) &&
           isClose(one % kColumns, other % kColumns);
  }
  static constexpr bool GoesOn(const Step& last, const Step& next) {
    return AreBeside(last.place, next.place) &&
           (last.kind == next.kind || IsPrecious(last.value) || IsPrecious(next.value));
  }
  static constexpr int GoldAt(int place, int value) { return (1 + place / 2) * value; }
  static int GoldOf(const std::vector<Step>& path) {
    int gold = 0;
    for (size_t place = 0; place < path.size(); ++place) gold += GoldAt(int(place), path[place].value);
    return gold;
  }
};

// What the day has brought, and the marks to beat. The server keeps them, and tells the game.
struct MushroomMarks {
  int longest = 0, gold = 0;         // of the day
  int bestDay = 0, longestEver = 0;  // the day's in gold
  FIELDS(longest, gold, bestDay, longestEver)

  void BeginDay() { *this = {.bestDay = bestDay, .longestEver = longestEver}; }
  // Its gold.
  int Sweep(const std::vector<MushroomPath::Step>& path) {
    longest = std::max(longest, int(path.size()));
    longestEver = std::max(longestEver, longest);
    const int paid = MushroomPath::GoldOf(path);
    gold += paid;
    bestDay = std::max(bestDay, gold);
    return paid;
  }
};

// A sweep as the game tells it to the server. They are counted, so that one that is told again isn't paid
// again.
struct MushroomSweep {
  int Number = 0;
  std::vector<int> Places, Kinds;  // along the path
  FIELDS(Number, Places, Kinds)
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
