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
  // How many lie in the row at the worst moment while somebody plays who completes threes, else begins what
  // can soon be completed, and looks no further. As many as it holds when they lose.
  static int CarefulCrowd(BattleManager match);
  // The same of the best game that a search of so many taps finds for each crowd: who thinks ahead can't do
  // with much fewer.
  static int LeastCrowd(BattleManager match, int taps = 5000);
  // The stacks that can be tapped, row by row.
  static std::vector<int> Moves(const BattleManager& match);
};

}  // namespace game::AnimalMatch
