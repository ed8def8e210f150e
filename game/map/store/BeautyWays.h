// The ways to the fairy's next gift: of all decorations that the build store sells now, the one that takes
// the fewest coins, the one that takes the least land, and the one for gems.
#pragma once
#include <string_view>
#include <vector>

namespace game {

struct BeautyWay {
  std::string_view text;  // its key
  int unitId = 0;
  int count = 0;  // so many bring the gift, beside those that wait in the player's store

  // Each decoration once. Empty when there is no higher grade, and before the fairy comes at all.
  static std::vector<BeautyWay> All();
};

}  // namespace game
