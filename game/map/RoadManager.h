// Roads, floors and terrain tiles, and the ways over them.
#pragma once
#include "engine/core/Task.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class RoadManager : public BaseModule {
 public:
  RoadManager() : BaseModule(ModuleType::Farm) {}

  void InitRoadDate() {}
  Task<> InitFloorAndTerrainPrefab() { return {}; }
};

}  // namespace game
