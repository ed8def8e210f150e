// "feature_config": what clover chests hold.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct ItemRateConf {
  int id = 0;
  int num = 0;
  int rate = 0;  // tenths of a percent
  FIELDS(id, num, rate)
};
struct ProbilityRewardConfData {
  int rewardId = 0;  // the chest
  std::vector<ItemRateConf> rewards;
  FIELDS(rewardId, rewards)
};

struct FeatureConfig {
  std::vector<ProbilityRewardConfData> cloverChestList;
  FIELDS(cloverChestList)
  void Init() {}
};

}  // namespace game
