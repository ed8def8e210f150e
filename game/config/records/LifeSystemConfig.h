// "life_system_config": the life tree, from withered to blooming.
#pragma once
#include "game/config/records/ConfigRows.h"

namespace game {

struct LifeEvent {
  int prob = 0;
  std::vector<int> buffIds;
  FIELDS(prob, buffIds)
};
struct LifeStageItem {
  int stage = 0;
  int modelStage = 0;  // which model the tree has
  int maxVal = 0;      // the first stage with at least the player's vitality is the one
  std::vector<LifeEvent> events;
  FIELDS(stage, modelStage, maxVal, events)
};

struct LifeSystemConfig {
  int lifeMin = 0, lifeMax = 0;
  std::vector<LifeStageItem> lifeStage;
  FIELDS(lifeMin, lifeMax, lifeStage)
  void Init() {}
};

}  // namespace game
