// What can be tapped keeps its place while a finger may be on its way there: the one rule for all that comes
// and goes in rows.
#pragma once
#include <cstddef>
#include <vector>

namespace engine {

// The place of each new row: those that were shown stay where they are, the others take the free places in
// their order, and the rest follow behind.
//   isSame(place, row): the row is what that place showed        isFree(place): if not, others may come there
template <class IsSame, class IsFree>
std::vector<size_t> KeepPlaces(size_t places, size_t rows, IsSame isSame, IsFree isFree) {
  constexpr size_t kNone = size_t(-1);
  std::vector<size_t> placeOf(rows, kNone);
  std::vector<bool> isTaken(places);
  for (size_t place = 0; place < places; ++place)
    for (size_t row = 0; row < rows && !isTaken[place]; ++row)
      if (placeOf[row] == kNone && isSame(place, row)) {
        placeOf[row] = place;
        isTaken[place] = true;
      }
  size_t next = 0;
  for (size_t& place : placeOf) {
    if (place != kNone) continue;
    while (next < places && (isTaken[next] || !isFree(next))) ++next;
    place = next++;
  }
  return placeOf;
}

}  // namespace engine
