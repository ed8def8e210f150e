// Gives the things in a row the room that there is: few stand apart or are larger, many stand close together
// or are smaller.
//
//   FitRow(*goods, {.room = 250, .largest = 1.3f});
#pragma once
#include <algorithm>

#include "engine/ui/Layout.h"

namespace game {

struct RowRoom {
  float room;          // how wide the row may be, in its parent
  float largest = 1;   // how much larger its things may become
  float farthest = 0;  // the widest gap between two of them; 0: it stays
};

// After adding, showing or hiding some of them.
inline void FitRow(Layout& row, RowRoom given) {
  int things = 0;
  float width = 0;
  for (const Object* thing : row.object->Children()) {
    if (!thing->ActiveSelf()) continue;
    ++things;
    width += Box::Of(thing)->Size().x;
  }
  if (things == 0) return;
  const auto gaps = float(things - 1);
  if (given.farthest > 0 && gaps > 0)
    row.spacing.x = std::clamp((given.room - width) / gaps, 0.f, given.farthest);
  row.object->SetLocalScale(std::min(given.largest, given.room / (width + gaps * row.spacing.x)));
  row.Refresh();
}

}  // namespace game
