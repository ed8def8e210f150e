// A row of cells that scrolls sideways when there are many, and stands in the middle when there are few.
#pragma once
#include <algorithm>

#include "engine/ui/ListView.h"

namespace game {

// Before the list shows that many. Its template has to name the size of a cell.
inline void CenterFew(ListView& row, size_t count) {
  const float needed = (row.cell.x + row.spacing.x) * float(count) - row.spacing.x;
  row.margin = std::max(0.f, (row.GetBox().Size().x - needed) / 2);
}

}  // namespace game
