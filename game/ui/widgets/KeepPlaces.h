// Rows keep their places while the player looks at them, whatever they are sorted by: after a "Claim", the
// next tap there mustn't meet a row that has moved up.
#pragma once
#include <algorithm>
#include <vector>

namespace game {

// `sorted` has the rows in the order of a list that has just opened, for which `shown` is empty. Rows that
// have come since then stand last.
inline void KeepPlaces(std::vector<int>& shown, const std::vector<int>& sorted) {
  const auto isIn = [](const std::vector<int>& ids, int id) { return std::ranges::count(ids, id) > 0; };
  std::erase_if(shown, [&](int id) { return !isIn(sorted, id); });
  for (const int id : sorted)
    if (!isIn(shown, id)) shown.push_back(id);
}

}  // namespace game
