// "store_config": the levels of the warehouses, and how things rot in the temporary store.
#pragma once
#include "game/config/records/ConfigRows.h"
#include "game/config/records/ItemConfig.h"

namespace game {

struct RotTimeConfig {
  ItemUseingType itemType = ItemUseingType::Default;
  int rotTime = 0;
  FIELDS(itemType, rotTime)
};
struct RotRateConfig {
  int startNum = 0;  // for stores with more items than that, unless a higher row fits
  int rotRate = 0;   // hundredths
  FIELDS(startNum, rotRate)
};
struct TmpStoreConfig {
  std::vector<RotTimeConfig> rotTimeConfigs;
  std::vector<RotRateConfig> rotRateConfigs;
  FIELDS(rotTimeConfigs, rotRateConfigs)

  // Seconds until one of an item rots, when there are `num` of it; 0 for what doesn't rot.
  int RotTime(ItemUseingType type, int num) const;
};

struct StorageConfData {
  int level = 0;
  int capacity = 0;            // before buffs
  std::vector<ItemConf> cost;  // to reach this level
  FIELDS(level, capacity, cost)
};
struct StorageLevelData {
  int storeType = 0;
  std::vector<StorageConfData> levels;
  FIELDS(storeType, levels)
};
struct StoreDetail {
  std::vector<StorageLevelData> storeLevelInfos;
  FIELDS(storeLevelInfos)
};

struct TmpStashConfig {
  TmpStoreConfig tmpStoreConfig;
  StoreDetail storeDetail;
  FIELDS(tmpStoreConfig, storeDetail)
  void Init() {}
  // Null when the warehouse has no such level.
  const StorageConfData* Find(int storeType, int level) const;
};

}  // namespace game
