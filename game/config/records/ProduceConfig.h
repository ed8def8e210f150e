// "product_config": how many slots a production building has, and what more of them cost.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

// Rows with unit 0 are for all buildings without rows of their own.
struct ProductExpandSlotCostConfData {
  int id = 0;
  int unitId = 0;
  int index = 0;                                        // which copy of the building
  std::vector<std::pair<int, ItemConf>> unlockCntCost;  // by the number of the new slot; else the first
  int initSlotCount = 0;
  FIELDS(id, unitId, index, unlockCntCost, initSlotCount)
};
struct ProductSoltUnLocklevelConfData {
  int id = 0;
  int unitId = 0;
  int index = 0;
  int slotIndex = 0;
  int unLockLevel = 0;  // the player's
  FIELDS(id, unitId, index, slotIndex, unLockLevel)
};

struct ProduceConfig {
  std::vector<ProductExpandSlotCostConfData> slotCost;
  std::vector<ProductSoltUnLocklevelConfData> soltUnLockLevel;
  FIELDS(slotCost, soltUnLockLevel)
  void Init() {}

  // `number` tells which copy of the building it is, and `slot` which slot is bought.
  // The player's level that it takes; 0 when anybody may.
  int GetSlotLevel(int unitId, int number, int slot) const;
  ItemConf GetSlotCost(int unitId, int number, int slot) const;
  // As many slots as the building can ever have.
  int GetSlotMaxCount(int unitId, int number) const;
};

}  // namespace game
