// What may stand where on the island, as far as the game and the server have to agree on it.
#pragma once
#include <algorithm>

#include "game/map/GridUtil.h"
#include "game/map/Tile.h"
#include "game/player/ItemIds.h"

namespace game {

struct BuildRules {
  // Harbours, posts and other places that the island is laid out around.
  static bool IsFixed(int unitId) {
    constexpr int kFixed[] = {6405, 12505, 12405, 12605, 12705,  6305, 2305,
                              2405, 12905, 14705, 27805, 303105, 12805};
    return std::ranges::find(kFixed, unitId) != std::end(kFixed);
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
