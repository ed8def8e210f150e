// What may be asked for goods on the market: so many percent of what they bring in the warehouse. Both sides
// reckon it here, in 32-bit floats, so that no price is refused that the game has offered.
#pragma once
#include <algorithm>
#include <cmath>

namespace game {

struct ListingPrice {
  int value = 0;  // of one, when sold from the warehouse
  int lowestPercent = 0, highestPercent = 0;

  int Highest(int count) const { return count * Share(highestPercent); }
  int Lowest(int count) const { return std::max(1, count * Share(lowestPercent)); }

 private:
  int Share(int percent) const {
    return static_cast<int>(std::floor(static_cast<float>(percent) / 100.f * static_cast<float>(value)));
  }
};

}  // namespace game
