// Rows keep their places while the player looks at them, whatever they are sorted by: after a "Claim", the
// next tap there mustn't meet a row that has moved up.
#pragma once
#include <algorithm>
#include <functional>
#include <vector>

namespace game {

// `sorted` has the rows in the order of a list that has just opened, for which `shown` is empty. Rows that
// have come since then stand last.
template <class Id>
void KeepPlaces(std::vector<Id>& shown, const std::vector<Id>& sorted) {
  if (shown.empty()) return void(shown = sorted);
  const auto isIn = [](const std::vector<Id>& ids, const Id& id) { return std::ranges::count(ids, id) > 0; };
  std::erase_if(shown, [&](const Id& id) { return !isIn(sorted, id); });
  for (const Id& id : sorted)
    if (!isIn(shown, id)) shown.push_back(id);
}

// The same for the rows themselves, which come sorted and are put into their places.
template <class Id, class Row, class IdOf>
void KeepPlaces(std::vector<Id>& shown, std::vector<Row>& rows, IdOf idOf) {
  std::vector<Id> sorted;
  for (const Row& row : rows) sorted.push_back(std::invoke(idOf, row));
  KeepPlaces(shown, sorted);
  if (shown == sorted) return;
  std::ranges::sort(rows, {},
                    [&](const Row& row) { return std::ranges::find(shown, std::invoke(idOf, row)); });
}

}  // namespace game
