/*
 * Keeps the floors and terrain of the home island in step across stored tiles, scene objects, the
 * land's free cells and the server, and shows a friend's tiles under a parent of their own. The
 * server's state is split into the two layers, which are either filled silently, for
 * InitFloorAndTerrainPrefab to show later, or compared and changed cell by cell. Changes from the
 * editor pass through Put and are then sent. The friend's tiles stay in separate maps and never
 * reach the layers.
 */
#include "game/map/roads/RoadManager.h"

#include <unordered_set>

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/art/FrameShare.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/BuildRules.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/world/Craftable.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

bool IsSoil(int type) { return Tile::IsTerrain(type) && !Tile::IsWater(type); }

// The cells of that kind that are still free: Put takes a cell out when a tile is laid and returns
// it when the tile goes.
CellSet& LandOf(MapType type) {
  MapLockModule& land = GameManager::MapLockModule();
  return type == MapType::Floor ? land.floorCells : land.terrainCells;
}

// Of the player's state or a friend's. The server keeps some terrain among the floors.
template <class State>
TileLayer::Map ReadTiles(const State& state, MapType kind) {
  TileLayer::Map tiles;
  const auto add = [&](int id, int type) { tiles[Tile::CellOf(id)] = {type, Tile::DirOf(id)}; };
  for (const auto& [id, type] : state.groundunits()) {
    // Sorted by type, not by list: a terrain type among the ground units goes to the terrain. The
    // terrain units are read after them and so win where both name a cell.
    if (Tile::IsTerrain(type) == (kind == MapType::Terrain)) add(id, type);
  }
  if (kind == MapType::Terrain) {
    for (const auto& [id, type] : state.terrainunits()) add(id, type);
  }
  return tiles;
}

}  // namespace

void RoadManager::Init() {
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { InitFloorAndTerrainData(state); });
}

void RoadManager::Destroy() {
  floors.Assign({});
  terrain.Assign({});
}

// --- The player's tiles ---

void RoadManager::InitFloorAndTerrainData(const ws::GetUserAssetResp& state) {
  soilInFloors_.clear();
  for (const auto& [id, type] : state.groundunits()) {
    if (IsSoil(type)) soilInFloors_.insert(id);
  }
  // Tiles are changed in place only if the scene stands and the state comes from a heartbeat
  // reconnect; otherwise the layers are just filled.
  const bool isShown = GameManager::InitGameModule().spawnTransform &&
                       Run::Get<Situation>().reconnectType == ReconnectType::HeartBeat;
  for (const MapType type : {MapType::Floor, MapType::Terrain}) {
    TileLayer::Map tiles = ReadTiles(state, type);
    if (!isShown) {
      Layer(type).Assign(std::move(tiles));
      continue;
    }
    // In a running game only what differs is touched.
    for (const auto& [cell, tile] : TileLayer::Map(Layer(type).Tiles())) {
      // The loop runs over a copy, because Put changes the layer's own map.
      if (!tiles.contains(cell)) Put(type, cell, {});
    }
    for (const auto& [cell, tile] : tiles) {
      if (const Tile* known = Layer(type).Get(cell); !known || *known != tile) Put(type, cell, tile);
    }
  }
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
    for (const auto& [cell, first] : TileLayer::Map(Layer(type).Tiles())) {
      // Looked up again, since a tile may have been removed or replaced during a pause. Cells laid
      // meanwhile aren't in the copy, but Change has shown them already.
      if (const Tile* tile = Layer(type).Get(cell)) Put(type, cell, *tile);
      // The count runs on over both layers: 2500 tiles make two pauses, after 1001 and 2002.
      if (++count % kPerFrame == 0) co_await NextFrame(stop);
    }
  }
}

void RoadManager::Put(MapType type, IVec3 cell, std::optional<Tile> tile) {
  Layer(type).Set(cell, tile);
  Layer(type).Show(cell, tile);
  LandOf(type).Set(cell, !tile);
}

void RoadManager::Change(MapType type, const Tiles& removed, const Tiles& added) {
  // Removing comes first, here and on the server, because a replaced tile is in both lists and
  // would otherwise end up missing.
  for (const auto& [cell, tile] : removed) Put(type, cell, {});
  for (const auto& [cell, tile] : added) Put(type, cell, tile);
  enum { kAdd = 1, kRemove };
  Save(type, kRemove, removed);
  Save(type, kAdd, added);
}

void RoadManager::Save(MapType type, int action, const Tiles& tiles) const {
  if (tiles.empty()) return;
  ws::BuildingOperateMapReq request;
  const auto add = [&](int id, int tile, MapType kind) {
    *request.add_operatelist() =
        ws::OperateData({.uniqueid = id, .unitid = tile, .optype = action, .maptype = int(kind)});
  };
  for (const auto& [cell, tile] : tiles) {
    const int id = Tile::Id(cell, tile.dir);
    // Soil that the server also keeps among the floors needs a second operation there, or the two
    // records would differ. One such tile sends two operations, water only one. The id includes
    // the direction, so a turned piece doesn't match.
    if (type == MapType::Terrain && IsSoil(tile.type) && soilInFloors_.contains(id))
      add(id, tile.type, MapType::Floor);
    add(id, tile.type, type);
  }
  WebsocketClient::SendEvent("building.operate.map", request);
}

// --- A friend's tiles ---

void RoadManager::SetFriendFloorAndTerrainData(const ws::GetFriendAssetResp& state) {
  friendFloors_ = ReadTiles(state, MapType::Floor);
  friendTerrain_ = ReadTiles(state, MapType::Terrain);
}

// A part in each frame, for as long as the parent is there.
static Task<> Lay(RoadManager::Tiles tiles, Ref<Object> parent, std::stop_token stop) {
  FrameShare share(300);
  // The parent is tested again after each pause, as the visit may have ended. The tiles are the
  // coroutine's own, so later changes to the friend's maps don't disturb it.
  for (size_t i = 0; i < tiles.size() && parent; ++i) {
    TileLayer::Make(tiles[i].first, tiles[i].second, parent);
    if (share.IsUsedUp()) co_await NextFrame(stop);
  }
}

void RoadManager::VisitFriend() {
  // Ends an earlier visit first; without its parent, a Lay still under way stops.
  BackHome();
  roadFriendParent = Object::Create("AreaFriendParent");
  Tiles tiles(friendFloors_.begin(), friendFloors_.end());
  tiles.insert(tiles.end(), friendTerrain_.begin(), friendTerrain_.end());
  Forget(Lay(std::move(tiles), roadFriendParent, session_.Token()));
}

void RoadManager::FollowFriend(const ws::GetFriendAssetResp& state) {
  // The old maps are kept for the comparison, as the next call overwrites them.
  const std::array before = {std::move(friendFloors_), std::move(friendTerrain_)};
  SetFriendFloorAndTerrainData(state);
  // Without a visit there is nothing to redraw, but the new data is already stored for the next
  // one.
  if (!roadFriendParent) return;
  std::unordered_set<IVec3> changed;
  const auto compare = [&](const TileLayer::Map& some, const TileLayer::Map& others) {
    for (const auto& [cell, tile] : some)
      if (const Tile* other = FindValue(others, cell); !other || *other != tile) changed.insert(cell);
  };
  for (const auto& [old, now] :
       {std::pair(&before[0], &friendFloors_), std::pair(&before[1], &friendTerrain_)}) {
    // Both directions are needed. With A and B before, and a different B and C now, the first
    // finds A and B, the second adds C.
    compare(*old, *now);
    compare(*now, *old);
  }
  if (changed.empty()) return;
  // Objects are matched by position alone, so floor and terrain of a changed cell both go, and
  // both are made again below. Making them first would destroy the new ones too.
  for (Object* tile : roadFriendParent->Children())
    if (changed.contains(GridUtil::GetCellIndexFromWorldPosition(tile->Position()))) tile->Destroy();
  for (const TileLayer::Map* tiles : {&friendFloors_, &friendTerrain_})
    for (const IVec3 cell : changed)
      if (const Tile* tile = FindValue(*tiles, cell)) TileLayer::Make(cell, *tile, roadFriendParent);
}

void RoadManager::BackHome() {
  if (roadFriendParent) roadFriendParent->DestroyNow();
}

// --- What terrain lets stand on it ---

int RoadManager::TerrainAt(IVec3 cell) const {
  const Tile* tile = terrain.Get(cell);
  return tile ? tile->type : 0;
}

bool RoadManager::BuildIsCanBuildInTerrain(const CellRect& cells, int unitId) const {
  return BuildRules::TerrainAdmits(cells, unitId, [this](IVec3 cell) { return TerrainAt(cell); });
}

// The floor's own type plays no part: only the terrain beneath decides, and a cell without any
// counts as type 0.
bool RoadManager::FloorIsCanBuildInTerrain(IVec3 cell, int) const {
  return !BuildRules::IsBound(TerrainAt(cell));
}

bool RoadManager::TerrainIsCanBuildInTerrain(IVec3 cell, int terrainType) const {
  // Water can't go under a floor. Other terrain is refused only if it is bound and a building
  // other than a bridge covers the cell.
  if (Tile::IsWater(terrainType) && floors.Get(cell)) return false;
  if (!BuildRules::IsBound(terrainType)) return true;
  // Buildings are found by the cell that they stand on, up to two cells away from what they cover.
  for (const IVec3 near : GridUtil::GetCells(cell, {5, 0, 5})) {
    const Object* object = GameManager::UserResourceManager().GetConstructionAsset(near);
    const auto* unit = object ? object->Get<Craftable>() : nullptr;
    // Being near isn't enough: for cell (10,0,10), a building that stands on (12,0,10) counts only
    // if its own cells, turned as it is, reach that far.
    if (unit && unit->unitId != kBridge &&
        Placement::GetCells(unit->unitId, unit->Cell(), unit->Dir()).Contains(cell))
      return false;
  }
  return true;
}

}  // namespace game
