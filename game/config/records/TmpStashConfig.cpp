/*
 * Finds how long an item lasts in the temporary store and what a warehouse level holds and costs,
 * searching the configured rows in order.
 */
#include "game/config/records/TmpStashConfig.h"

namespace game {

int TmpStoreConfig::RotTime(ItemUseingType type, int num) const {
  const auto time = std::ranges::find(rotTimeConfigs, type, &RotTimeConfig::itemType);
  if (time == rotTimeConfigs.end()) return 0;
  const RotRateConfig* highest = nullptr;
  for (const RotRateConfig& rate : rotRateConfigs) {
    if (rate.startNum < num && (!highest || rate.startNum > highest->startNum)) highest = &rate;
  }
  // Widened to 64 bits so the product can't overflow: 600 seconds at rate 50 give 300.
  return static_cast<int>(int64_t(time->rotTime) * (highest ? highest->rotRate : 100) / 100);
}

const StorageConfData* TmpStashConfig::Find(int storeType, int level) const {
  const StorageLevelData* store =
      FindRow(storeDetail.storeLevelInfos, &StorageLevelData::storeType, storeType);
  return store ? FindRow(store->levels, &StorageConfData::level, level) : nullptr;
}

}  // namespace game
