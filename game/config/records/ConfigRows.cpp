/*
 * Reads up to three comma-separated whole numbers, ignoring whatever follows the third.
 */
#include "game/config/records/ConfigRows.h"

#include <charconv>

namespace game {

IVec3 ParseCell(std::string_view text) {
  IVec3 cell(0);
  const char* at = text.data();
  const char* const end = at + text.size();
  for (int axis = 0; axis < 3 && at < end; ++axis) {
    at = std::find_if(at, end, [](char c) { return c != ' '; });
    // On failure the axis stays 0: "4,,-6" gives 4, 0, -6.
    std::from_chars(at, end, cell[axis]);
    at = std::find(at, end, ',');
    if (at < end) ++at;
  }
  return cell;
}

}  // namespace game
