// Finds two pieces of the merge garden that can be merged, for hints and the tutorial's hand.
#pragma once
#include <vector>

#include "game/minigames/merge/merge/MergeGameModel.h"

namespace game {

struct ResolutionFinder {
  // The first pair, or better one that frees a piece from its bag. Empty when there is none, else two.
  static std::vector<ChessPos> GetBetterMergeAns();
  static std::vector<ChessPos> GetMergeAns();
};

}  // namespace game
