// Plays a match of animal tiles ahead, to see whether it can be won without props.
#pragma once
#include <optional>
#include <random>

#include "game/minigames/tilematch/rules/BattleManager.h"

namespace game::AnimalMatch {

struct MatchSolver {
  // The stacks to tap, in order, from this state on, to win with at least so many stars. Searches depth
  // first, at most so many taps in all; an empty result doesn't prove that there is no way.
  static std::optional<std::vector<int>> Solve(const BattleManager& match, int stars = 0, int taps = 200'000);
  // A tap with all that follows by itself: walls open and triples vanish. True when the match is won.
  static bool Play(BattleManager& match, int holder);
  // How many of ten games somebody wins who looks at no animal, but taps row by row or anybody in front.
  static int CarelessWins(const BattleManager& match);
  // How many of so many games somebody wins who thinks: they see who is free, whom each tap would free and
  // who stands right below, finish a three when they can, and else begin one that can soon be finished. Now
  // and then they overlook somebody.
  static int ThoughtfulWins(const BattleManager& match, int games);
  struct Band {
    int least, most;
    bool Has(int value) const { return least <= value && value <= most; }
  };
  // How many of a hundred games they are to win at a level: fewer and fewer up to a hard one, after which they
  // can breathe.
  static Band WantedWins(int level);
  // How many places of the row somebody fills who looks ahead and chooses the best way through, as far as a
  // short search finds it.
  static int PlacesNeeded(BattleManager match);
  static Band WantedPlaces(int level);
  // Whether three could still leave the row if it were one place longer.
  static bool HelpsOneMorePlace(BattleManager match);
  // The stacks that can be tapped, row by row.
  static std::vector<int> Moves(const BattleManager& match);
};

}  // namespace game::AnimalMatch
