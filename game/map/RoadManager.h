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
  // Whether a tile lies there, and what it lets stand on it.
  bool HasTile(IVec3 cell) const { return false; }
  bool BuildIsCanBuildInTerrain(IVec3 cell, int unitId) const { return true; }
  bool FloorIsCanBuildInTerrain(IVec3 cell, int floorType) const { return true; }
  bool TerrainIsCanBuildInTerrain(IVec3 cell, int terrainType) const { return true; }
};

}  // namespace game
