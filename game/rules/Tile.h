// What a cell of the home map is paved with. Roads and water consist of pieces that join: which piece lies in
// a cell, and how it is turned, follows from its neighbours.
#pragma once
#include <string>

#include "engine/core/Math.h"

namespace game {

enum class MapType { Terrain = 1, Floor };  // as in messages

struct Tile {
  static constexpr int kEarthRoad = 121;

  int type = 0;  // 0 is a floor as well: whether there is a tile, its layer tells
  int dir = 0;   // quarter turns
  friend bool operator==(const Tile&, const Tile&) = default;

  // Ground such as soil and water; the others are floors and roads.
  static bool IsTerrain(int type);
  static bool IsWater(int type) { return type > 200; }
  // The first piece of the type's family; of what has no pieces, the type itself.
  static int GetInitFloorType(int type) {
    return type > 200 ? 201 : type > 100 ? type - (type - 101) % 5 : type;
  }
  static bool HasPieces(int type) { return type > 100; }
  // The piece of the family that is open to those sides. Bits: 1 up (z + 1), 2 right (x + 1), 4 down, 8 left.
  static Tile Joining(int family, int sides);
  // The sides that this piece is open to, as it lies.
  int OpenSides() const;
  static IVec3 Side(int bit);

  // The name of its model; "" for a type that there isn't.
  static std::string Model(int type);

  // A cell and a tile's turn in one number, as the server keeps them.
  static int Id(IVec3 cell, int dir) { return cell.x * 1'000'000 + dir * 1'000 + cell.z; }
  static IVec3 CellOf(int id) { return {id / 1'000'000, 0, id % 1'000}; }
  static int DirOf(int id) { return id / 1'000 % 1'000 & 3; }
};

}  // namespace game
