/*
 * Answers what a building's slots need, cost and number by scanning the rows for its unit and
 * copy. Costs and the slot count fall back on rows of unit 0.
 */
#include "game/config/records/ProduceConfig.h"

namespace game {

int ProduceConfig::GetSlotLevel(int unitId, int number, int slot) const {
  for (const ProductSoltUnLocklevelConfData& row : soltUnLockLevel) {
    if (row.unitId == unitId && row.index == number && row.slotIndex == slot) return row.unLockLevel;
  }
  return 0;
}

ItemConf ProduceConfig::GetSlotCost(int unitId, int number, int slot) const {
  const ProductExpandSlotCostConfData* found = nullptr;
  for (const ProductExpandSlotCostConfData& row : slotCost) {
    // Only a fallback: the search goes on, and an exact match further down still replaces it.
    if (row.unitId == 0) found = &row;
    if (row.unitId != unitId || row.index != number) continue;
    found = &row;
    break;
  }
  if (!found || found->unlockCntCost.empty()) return {};
  for (const auto& [count, cost] : found->unlockCntCost) {
    if (count == slot) return cost;
  }
  // With prices for slots 4 and 5 only, slot 7 costs what the first entry says.
  return found->unlockCntCost.front().second;
}

int ProduceConfig::GetSlotMaxCount(int unitId, int number) const {
  int own = 0, others = 0;
  for (const ProductSoltUnLocklevelConfData& row : soltUnLockLevel) {
    if (row.unitId == unitId && row.index == number) own = std::max(own, row.slotIndex);
    if (row.unitId == 0) others = std::max(others, row.slotIndex);
  }
  // Own rows win even when they are fewer: own slots up to 5 give 5, though unit 0 goes up to 8.
  return own > 0 ? own : others;
}

}  // namespace game
