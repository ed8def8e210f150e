// The tables of mastery have several rows for a level, for cheap and dear, quick and slow goods.
#pragma once

namespace game {

// The row of that level with the highest stage that `value` reaches; null when there is none.
template <class Row>
const Row* MasteryRow(const std::vector<Row>& rows, int level, int value) {
  const Row* best = nullptr;
  for (const Row& row : rows)
    if (row.level == level && row.stage <= value && (!best || row.stage > best->stage)) best = &row;
  return best;
}

}  // namespace game
