// Roads, floors and terrain that players lay on their islands.
#include <set>

#include "game/protocol/game/island.pb.h"
#include "game/rules/BuildRules.h"
#include "game/rules/IslandPlaces.h"
#include "server/content/Content.h"
#include "server/features/Features.h"
#include "server/features/Island.h"
#include "server/features/Items.h"

namespace server {
namespace {

using game::MapType;
using game::NetWorkErrorCode;
using game::Tile;

// The numbers are those the client sends as optype, so kRemove has to stay 2.
enum Action { kAdd = 1, kRemove };

// Looked up once for a request, which may lay thousands of tiles.
struct Ground {
  // Bridges are left out of built, so a bridge over a cell doesn't keep bound terrain away from
  // it.
  explicit Ground(const Island& island) : open(Land(island)) {
    for (const game::CellRect& area : ClosedAreas(island))
      for (const engine::IVec3 cell : area) open.Remove(cell);
    for (const auto& [id, building] : island.buildings)
      if (building.unit != game::kBridge) built.Set(Cells(building), true);
  }
  game::CellSet open, built;
};

// A tile is open when its entry of the build store is.
void CheckLevel(Player& player, int type) {
  const int entry = Tile::IsTerrain(type)                     ? game::BuildRules::kTerrain
                    : Tile::Model(type).starts_with("Floor_") ? game::BuildRules::kFloor
                                                              : game::BuildRules::kRoad;
  for (const game::LevelConfData& row : Data().levels.growConfig.levelConfig) {
    // One row above the player's level that lists the entry is enough to refuse: at level 5, a row
    // for level 7 does. An entry that no row lists is open from the start.
    if (row.level > CountItem(player, game::kLevelKey) && std::ranges::count(row.unlockBuilds, entry) > 0)
      throw Refusal{NetWorkErrorCode::ErrUnlock, fmt::format("tile {} needs level {}", type, row.level)};
  }
}

void CheckRoom(const Island& island, const Ground& ground, engine::IVec3 cell, int type) {
  const std::optional<int> floor = TileAt(island.floors, cell), terrain = TileAt(island.terrain, cell);
  // Floors and terrain are two layers, and one cell may have both, except that water and a floor
  // shut each other out, whichever came first. A tile of the same layer has to be removed before
  // another is laid there.
  const bool isTaken = Tile::IsTerrain(type) ? terrain || (floor && Tile::IsWater(type)) ||
                                                   (game::BuildRules::IsBound(type) && ground.built.Has(cell))
                                             : floor || Tile::IsWater(terrain.value_or(0));
  if (isTaken || !ground.open.Has(cell) || !game::places::IsFirmGround(cell))
    throw Refusal{NetWorkErrorCode::StateError, "no room for a tile at " + game::GridUtil::GetPosStr(cell)};
}

void OperateMap(Player& player, const ws::BuildingOperateMapReq& request) {
  Island& island = player.Edit<Island>();
  // Made once, before the loop: the changes touch floors and terrain but no buildings, so built
  // stays right. CheckRoom reads the two maps anew, so a tile removed earlier in the request
  // leaves room for a later one.
  const Ground ground(island);
  std::set<int> openTypes;
  for (const ws::OperateData& change : request.operatelist()) {
    const int id = change.uniqueid(), type = change.unitid();
    const MapType kind = Tile::IsTerrain(type) ? MapType::Terrain : MapType::Floor;
    // An id holds a cell and a direction. One that doesn't come out the same when taken apart and
    // put together again is refused, so it never becomes a key of the map.
    const bool isKnown = !Tile::Model(type).empty() && change.maptype() == int(kind) &&
                         Tile::Id(Tile::CellOf(id), Tile::DirOf(id)) == id;
    if (!isKnown || (change.optype() != kAdd && change.optype() != kRemove))
      throw Refusal{NetWorkErrorCode::ParamError, fmt::format("no tile {} at {}", type, id)};

    std::map<int, int>& tiles = kind == MapType::Floor ? island.floors : island.terrain;
    if (change.optype() == kRemove) {
      tiles.erase(id);
    } else {
      // The insertion succeeds only for the first tile of a type, so the levels are searched once
      // per type and not once per tile.
      if (openTypes.insert(type).second) CheckLevel(player, type);
      CheckRoom(island, ground, Tile::CellOf(id), type);
      tiles[id] = type;
    }
  }
}

}  // namespace

FEATURE(Paving) { game.Answer("building.operate.map", OperateMap); }

}  // namespace server
