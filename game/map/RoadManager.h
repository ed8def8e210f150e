// Roads, floors and terrain tiles, and the ways over them.
#pragma once
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class RoadManager : public BaseModule {
 public:
  RoadManager() : BaseModule(ModuleType::Farm) {}

  void InitRoadDate() {}
  Task<> InitFloorAndTerrainPrefab(std::stop_token stop) { return {}; }

  Ref<Object> roadFriendParent;  // of the tiles on an island that is visited
};

}  // namespace game
