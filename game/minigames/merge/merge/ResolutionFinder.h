// Finds two pieces of the merge garden that can be merged, for hints and the tutorial's hand.
#pragma once
#include <vector>

#include "game/minigames/merge/merge/MergeGameModel.h"

namespace game {

struct ResolutionFinder {
  // The first pair that no customer waits for, or better one that frees a piece from its bag. Empty when
  // there is none, else two.
  static std::vector<ChessPos> GetBetterMergeAns();
  // Whatever can be merged.
  static std::vector<ChessPos> GetMergeAns();
};

}  // namespace game
