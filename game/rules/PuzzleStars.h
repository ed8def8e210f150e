// The most stars that a player has won on each level of animal parking, as the server keeps them: a digit for
// each level.
#pragma once
#include <algorithm>
#include <string>

namespace game {

struct PuzzleStars {
  static int Of(const std::string& all, int level) {
    const size_t place = PlaceOf(level);
    return place < all.size() ? all[place] - '0' : 0;
  }
  // With so many more on that level.
  static std::string With(std::string all, int level, int more) {
    const size_t place = PlaceOf(level);
    if (all.size() <= place) all.resize(place + 1, '0');
    all[place] = char(all[place] + more);
    return all;
  }

 private:
  static size_t PlaceOf(int level) { return size_t(std::max(level, 1)) - 1; }
};

}  // namespace game
