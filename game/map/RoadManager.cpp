/*
 * Holds the player's floor and terrain tiles in two layers and keeps the land's cell sets and the
 * server in step with them. The state from the server fills the layers with data first;
 * InitFloorAndTerrainPrefab then makes the objects over several frames. Later edits go through
 * Change, which updates data, objects and cell sets before it reports to the server. The checks at
 * the end read the layers and the constructions on the map to tell what may lie or stand where.
 */
#include "game/map/RoadManager.h"

#include "engine/core/Run.h"
#include "game/home/Craftable.h"
#include "game/map/BuildDataManager.h"
#include "game/map/MapLockModule.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/ItemIds.h"
#include "game/protocol/Game.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr int kOpenGround = 13;
// Nothing but a bridge stands there.
bool IsBound(int terrain) { return Tile::IsWater(terrain) || terrain == kOpenGround; }
bool IsSoil(int type) { return Tile::IsTerrain(type) && !Tile::IsWater(type); }

// The cells of that kind which hold no tile: a cell is cleared when a tile is laid there and set
// again when the tile is removed.
CellSet& LandOf(MapType type) {
  MapLockModule& land = GameManager::MapLockModule();
  return type == MapType::Floor ? land.floorCells : land.terrainCells;
}

}  // namespace

void RoadManager::Init() {
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { InitFloorAndTerrainData(state); });
}

void RoadManager::Destroy() {
  floors.Clear();
  terrain.Clear();
}

// --- The player's tiles ---

void RoadManager::InitFloorAndTerrainData(const ws::GetUserAssetResp& state) {
  floors.Clear();
  terrain.Clear();
  soilInFloors_.clear();
  const auto add = [](TileLayer& layer, int id, int type) {
    layer.Set(Tile::CellOf(id), Tile{type, Tile::DirOf(id)});
  };
  // Ground units can hold terrain types too. Those go to the terrain layer, and soil among them is
  // remembered by id, since Save has to report it under both map types.
  for (const auto& [id, type] : state.groundunits()) {
    add(Tile::IsTerrain(type) ? terrain : floors, id, type);
    if (IsSoil(type)) soilInFloors_.insert(id);
  }
  // These come second, so on a cell that both lists name, the tile from this one stays.
  for (const auto& [id, type] : state.terrainunits()) add(terrain, id, type);
}

void RoadManager::InitRoadDate() {
  floors.ForgetObjects();
  terrain.ForgetObjects();
}

Task<> RoadManager::InitFloorAndTerrainPrefab(std::stop_token stop) {
  constexpr int kPerFrame = 1001;
  int count = 0;
  for (const MapType type : {MapType::Floor, MapType::Terrain}) {
    // The player may lay more while this goes on.
    const auto tiles = Layer(type).Tiles();
    for (const auto& [cell, tile] : tiles) {
      Layer(type).Show(cell, tile);
      LandOf(type).Set(cell, false);
      // The count runs on across both layers: 2500 tiles in all give way twice, after 1001 and
      // after 2002.
      if (++count % kPerFrame == 0) co_await NextFrame(stop);
    }
  }
}

// Removal comes before adding, here and in what is sent, so a cell may be in both lists. A tile
// that is only turned is removed with its old direction and added with the new one, and its cell
// ends up occupied.
void RoadManager::Change(MapType type, const Tiles& removed, const Tiles& added) {
  for (const auto& [cell, tile] : removed) {
    Layer(type).Set(cell, {});
    Layer(type).Show(cell, {});
    LandOf(type).Set(cell, true);
  }
  for (const auto& [cell, tile] : added) {
    Layer(type).Set(cell, tile);
    Layer(type).Show(cell, tile);
    LandOf(type).Set(cell, false);
  }
  enum { kAdd = 1, kRemove };
  Save(type, kRemove, removed);
  Save(type, kAdd, added);
}

void RoadManager::Save(MapType type, int action, const Tiles& tiles) const {
  if (tiles.empty()) return;
  ws::BuildingOperateMapReq request;
  const auto add = [&](int id, int tile, MapType kind) {
    ws::OperateData& change = *request.add_operatelist();
    change.set_uniqueid(id);
    change.set_unitid(tile);
    change.set_optype(action);
    change.set_maptype(int(kind));
  };
  for (const auto& [cell, tile] : tiles) {
    const int id = Tile::Id(cell, tile.dir);
    // Soil that the server listed among the ground units makes two entries with the same id and
    // action, one for each map type.
    if (type == MapType::Terrain && IsSoil(tile.type) && soilInFloors_.contains(id))
      add(id, tile.type, MapType::Floor);
    add(id, tile.type, type);
  }
  WebsocketClient::SendEvent("building.operate.map", request);
}

// --- What terrain lets stand on it ---

bool RoadManager::BuildIsCanBuildInTerrain(const CellRect& cells, int unitId) const {
  // A bridge has to lie on one kind of bound terrain throughout, so its first cell sets the type:
  // water, water, open ground fails at the third. Anything else fails at the first bound cell. A
  // cell without a tile isn't bound, so it bears a building but no bridge.
  const Tile* first = terrain.Get(cells.min);
  for (const IVec3 cell : cells) {
    const Tile* tile = terrain.Get(cell);
    const bool isBound = tile && IsBound(tile->type);
    if (unitId == kBridge ? !isBound || !first || tile->type != first->type : isBound) return false;
  }
  return true;
}

bool RoadManager::FloorIsCanBuildInTerrain(IVec3 cell, int) const {
  const Tile* ground = terrain.Get(cell);
  return !ground || !IsBound(ground->type);
}

bool RoadManager::TerrainIsCanBuildInTerrain(IVec3 cell, int terrainType) const {
  // Only water is refused under a floor tile; open ground goes on to the check for buildings.
  if (Tile::IsWater(terrainType) && floors.Get(cell)) return false;
  if (!IsBound(terrainType)) return true;
  // Buildings are found by the cell that they stand on, up to two cells away from what they cover.
  for (const IVec3 near : GridUtil::GetCells(cell, {4, 0, 4})) {
    const Object* object = GameManager::UserResourceManager().GetConstructionAsset(near);
    const auto* unit = object ? object->Get<Craftable>() : nullptr;
    // Bridges are passed over because they need such terrain beneath them. For the rest, the
    // turned footprint decides, not the distance.
    if (unit && unit->unitId != kBridge &&
        Placement::GetCells(unit->unitId, unit->Cell(), unit->Dir()).Contains(cell))
      return false;
  }
  return true;
}

}  // namespace game
