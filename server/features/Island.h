// What a player's island holds: land, buildings, and buildings in store.
#pragma once
#include <map>
#include <optional>
#include <set>

#include "game/rules/BuildRecords.h"
#include "game/rules/CellSet.h"
#include "server/Realm.h"

namespace server {

struct Building {
  int unit = 0;  // what it is
  engine::IVec3 cell{0};
  int dir = 0;
  game::BuildState state = game::BuildState::BuildComplete;
  Moment start = 0, finish = 0;  // of its construction, without help
  int buffTime = 0;              // seconds that a worker has spent on it before their present work
  FIELDS(unit, cell, dir, state, start, finish, buffTime)
};
// A plot beside the first land, or a closed area within it, that was ever begun.
struct Plot {
  Moment finish = 0;
  bool isLand = false;
  FIELDS(finish, isLand)
};

struct Island {
  // As every new player finds it.
  explicit Island(Owner owner = {});
  // What has left the sheets stands in nobody's way.
  void Loaded();

  std::map<int64_t, Building> buildings;  // by their ids
  int64_t lastId = 0;
  std::map<int, int> store;          // buildings taken in, by what they are
  std::map<int, Plot> plots, areas;  // by their numbers
  // What the ground is paved with, by cells and turns; see game/rules/Tile.h.
  std::map<int, int> terrain, floors;
  FIELDS(buildings, lastId, store, plots, areas, terrain, floors)
};

constexpr engine::IVec3 kPlotSize{3, 0, 3};

// The ground that it covers.
game::CellRect Cells(const Building& building);
std::vector<game::CellRect> ClosedAreas(const Island& island);
// All the player's land, taken in closed areas and where a building stands: any but those.
game::CellSet Land(const Island& island, const std::set<int64_t>& without = {});
int CountUnits(const Island& island, int unit);
bool HasFinished(const Island& island, int unit);
// The type of the tile on that cell, among an island's floors or its terrain.
std::optional<int> TileAt(const std::map<int, int>& tiles, engine::IVec3 cell);

// Refuses when the player has no such building.
const Building& GetBuilding(Player& player, int64_t id);
// When its construction ends, with the help of the worker who is at it.
int64_t FinishOf(Player& player, const Building& building);
void ToMessage(Player& player, int64_t id, const Building& building, ws::Unit& message);
void AddIsland(Player& player, ws::GetUserAssetResp& state);

}  // namespace server
