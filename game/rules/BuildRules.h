// What may stand where on the island, as far as the game and the server have to agree on it.
#pragma once
#include <algorithm>

#include "game/config/records/ConfigEnums.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/rules/Tile.h"

namespace game {

struct BuildRules {
  // Harbours, posts and other places that the island is laid out around.
  static bool IsFixed(int unitId) {
    constexpr int kFixed[] = {6405, 12505, 12405, 12605, 12705,  6305, 2305,
                              2405, 12905, 14705, 27805, 303105, 12805};
    return std::ranges::find(kFixed, unitId) != std::end(kFixed);
  }

  // Seconds to open a closed area, for a player who saves so many percent of every wait.
  static int AreaTime(int usual, float percent) { return std::max(3, usual * (100 - int(percent)) / 100); }

  // What is drawn tile by tile.
  static constexpr int kRoad = 3205, kFloor = 400105, kTerrain = 400205;
  static bool IsDrawn(int unitId) { return unitId == kRoad || unitId == kFloor || unitId == kTerrain; }
  // Lies flat on the ground and can't be picked up.
  static bool IsFlat(BuildingType type, int unitId) {
    constexpr int kRoads[] = {2705, 2805, 2905, 3005, 3105};
    return IsDrawn(unitId) ||
           (type == BuildingType::Garnish && std::ranges::find(kRoads, unitId) != std::end(kRoads));
  }

  // Water and open ground, on which nothing but a bridge stands.
  static bool IsBound(int terrainType) { return Tile::IsWater(terrainType) || terrainType == 13; }

  // A bridge has to lie on one such type with all its cells; everything else keeps off them. `terrainAt`
  // tells the type of a cell's terrain, 0 for none.
  template <class TerrainAt>
  static bool TerrainAdmits(const CellRect& cells, int unitId, TerrainAt terrainAt) {
    for (const IVec3 cell : cells) {
      const int type = terrainAt(cell);
      if (unitId == kBridge ? !IsBound(type) || type != terrainAt(cells.min) : IsBound(type)) return false;
    }
    return true;
  }
};

}  // namespace game
