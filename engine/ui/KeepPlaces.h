// What can be tapped keeps its place while a finger may be on its way there: the one rule for all that comes
// and goes in rows.
#pragma once
#include <algorithm>
#include <optional>
#include <vector>

namespace engine {

// What stands in each place now: rows that were shown stay where they are, the others take the free places in
// their order, and the rest follow behind. A place is empty when its row has gone and no other has come.
//   isSame(place, row): the row is what that place showed
//   isFree(place): others may come there, once its row has gone
template <class Places, class Row, class IsSame, class IsFree>
std::vector<std::optional<Row>> KeepPlaces(const Places& shown, std::vector<Row> rows, IsSame isSame,
                                           IsFree isFree) {
  std::vector<std::optional<Row>> places(shown.size());
  for (size_t i = 0; i < shown.size(); ++i) {
    const auto same = std::ranges::find_if(rows, [&](const Row& row) { return isSame(shown[i], row); });
    if (same == rows.end()) continue;
    places[i] = std::move(*same);
    rows.erase(same);
  }
  size_t next = 0;
  for (Row& row : rows) {
    while (next < shown.size() && (places[next] || !isFree(shown[next]))) ++next;
    if (next == places.size()) places.emplace_back();
    places[next++] = std::move(row);
  }
  return places;
}
// The same for a list that remembers its rows: it shows these from now on.
template <class Row, class IsSame>
void KeepPlaces(std::vector<std::optional<Row>>& shown, std::vector<Row> rows, IsSame isSame) {
  shown = KeepPlaces(
      shown, std::move(rows),
      [&](const std::optional<Row>& before, const Row& row) { return before && isSame(*before, row); },
      [](const std::optional<Row>&) { return true; });
}

}  // namespace engine
