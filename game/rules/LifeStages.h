// The stages of the life tree, as game and server read them.
#pragma once
#include "game/config/records/LifeSystemConfig.h"

namespace game {

// Orders bring one heart each, and so do so many crops.
constexpr int kCropsPerHeart = 15;

// Null above the last.
inline const LifeStageItem* StageAt(const LifeSystemConfig& config, int vitality) {
  for (const LifeStageItem& stage : config.lifeStage)
    if (stage.maxVal >= vitality) return &stage;
  return nullptr;
}

inline std::vector<int> BuffsOf(const LifeStageItem& stage) {
  std::vector<int> all;
  for (const LifeEvent& event : stage.events)
    all.insert(all.end(), event.buffIds.begin(), event.buffIds.end());
  return all;
}

}  // namespace game
