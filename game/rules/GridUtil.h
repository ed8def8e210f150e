// The home map: a square of 152 by 152 cells on the ground, each 2 units wide, with its middle at the origin.
// Cells are addressed by x and z; their y is 0.
#pragma once
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace game {

// Cells that form a rectangle, both corners included: the ground under a building, for instance.
struct CellRect {
  IVec3 min{0}, max{-1};

  int Count() const { return (max.x - min.x + 1) * (max.z - min.z + 1); }
  bool Contains(IVec3 cell) const {
    return cell.x >= min.x && cell.x <= max.x && cell.z >= min.z && cell.z <= max.z;
  }

  // for (IVec3 cell : rect): row by row along z.
  struct Iterator {
    IVec3 cell;
    int first, last;
    IVec3 operator*() const { return cell; }
    Iterator& operator++() {
      if (++cell.z > last) cell.z = first, ++cell.x;
      return *this;
    }
    bool operator==(const Iterator& o) const { return cell == o.cell; }
  };
  Iterator begin() const { return {max.z < min.z ? end().cell : min, min.z, max.z}; }
  Iterator end() const { return {{std::max(min.x, max.x + 1), 0, min.z}, min.z, max.z}; }
};

struct GridUtil {
  static constexpr float kCellSize = 2;
  static constexpr float kEdge = 152;  // the map reaches that far from the origin
  static constexpr int kCells = 152;

  // Neither is cut to the map.
  static IVec3 GetCellIndexFromWorldPosition(Vec3 position) {
    return {static_cast<int>(std::floor((position.x + kEdge) / kCellSize)), 0,
            static_cast<int>(std::floor((position.z + kEdge) / kCellSize))};
  }
  // The middle of the cell, on the ground.
  static Vec3 GetCellPositionFromGridCellIndex(IVec3 cell) {
    return {float(cell.x) * kCellSize + 1 - kEdge, 0, float(cell.z) * kCellSize + 1 - kEdge};
  }

  // What something of that size covers when it stands on the cell. One that is an even number of cells wide
  // reaches one cell further down than up.
  static CellRect GetCells(IVec3 cell, IVec3 size) {
    const IVec3 half(size.x / 2, 0, size.z / 2);
    const IVec3 even(size.x > 1 && size.x % 2 == 0, 0, size.z > 1 && size.z % 2 == 0);
    const IVec3 ground(cell.x, 0, cell.z);
    return {ground - half, ground + half - even};
  }
  // The middle of those cells, from the middle of the one that it stands on.
  static Vec3 GetCenterOfGridArea(Vec3 position, IVec3 size) {
    return position - Vec3(size.x % 2 == 0, 0, size.z % 2 == 0);
  }
  // The size after that many quarter turns.
  static IVec3 Turned(IVec3 size, int quarters) {
    return quarters % 2 == 0 ? size : IVec3(size.z, size.y, size.x);
  }

  // "40,0,55", as the server writes cells. What is missing or no number is 0.
  static std::string GetPosStr(IVec3 cell);
  static IVec3 GetPos(std::string_view text);

  // Quarter turns from whole degrees; 0 for anything in between.
  static int GetBuildDir(int degrees);
};

}  // namespace game
