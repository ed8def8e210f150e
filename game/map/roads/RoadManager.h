// Floors, roads and terrain of the home island: what lies where, and what may stand on it. RoadEditor changes
// them.
#pragma once
#include <set>

#include "engine/core/Task.h"
#include "game/map/roads/TileLayer.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/GridUtil.h"
#include "game/shell/BaseModule.h"

namespace game {

class RoadManager : public BaseModule {
 public:
  RoadManager() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void Destroy() override;

  // --- The player's tiles ---
  TileLayer floors, terrain;
  TileLayer& Layer(MapType type) { return type == MapType::Floor ? floors : terrain; }
  // As the server has them. A running game shows the difference at once.
  void InitFloorAndTerrainData(const ws::GetUserAssetResp& state);
  // The scene is built anew.
  void InitRoadDate();
  // Brings all of them into the scene, a part in each frame.
  Task<> InitFloorAndTerrainPrefab(std::stop_token stop);
  // Takes tiles away and lays others, here and on the server.
  using Tiles = std::vector<std::pair<IVec3, Tile>>;
  void Change(MapType type, const Tiles& removed, const Tiles& added);

  // --- A friend's tiles, which are only looked at ---
  void SetFriendFloorAndTerrainData(const ws::GetFriendAssetResp& state);
  const TileLayer::Map& FriendTerrain() const { return friendTerrain_; }
  void VisitFriend();
  // The friend has laid or taken away some since.
  void FollowFriend(const ws::GetFriendAssetResp& state);
  void BackHome();
  Ref<Object> roadFriendParent;  // of their objects, during a visit

  // --- What terrain lets stand on it ---
  bool HasTile(IVec3 cell) const { return floors.Get(cell); }
  // See BuildRules.h.
  bool BuildIsCanBuildInTerrain(const CellRect& cells, int unitId) const;
  bool FloorIsCanBuildInTerrain(IVec3 cell, int floorType) const;
  bool TerrainIsCanBuildInTerrain(IVec3 cell, int terrainType) const;

 private:
  int TerrainAt(IVec3 cell) const;
  void Put(MapType type, IVec3 cell, std::optional<Tile> tile);
  void Save(MapType type, int action, const Tiles& tiles) const;

  TileLayer::Map friendFloors_, friendTerrain_;
  std::set<int> soilInFloors_;  // ids of ground that the server keeps among the floors too
};

}  // namespace game
