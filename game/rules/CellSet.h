// A kind of use of the home map, cell by cell: not the player's land, free, or taken.
#pragma once
#include <array>

#include "game/rules/GridUtil.h"

namespace game {

class CellSet {
 public:
  // The registry admits one cell more on each side than the map has.
  static constexpr int kSide = GridUtil::kCells + 1;
  static bool IsInMap(IVec3 cell) {
    return unsigned(cell.x) < unsigned(kSide) && unsigned(cell.z) < unsigned(kSide);
  }
  static bool IsInMap(const CellRect& cells) { return IsInMap(cells.min) && IsInMap(cells.max); }

  bool Has(IVec3 cell) const { return Get(cell) != kNone; }
  bool IsFree(IVec3 cell) const { return Get(cell) == kFree; }

  // Land lies along an edge of those cells.
  bool Touches(const CellRect& cells) const {
    const auto [min, max] = cells;
    for (const IVec3 cell : CellRect{min - IVec3(1, 0, 1), max + IVec3(1, 0, 1)}) {
      const bool isBeside = cell.x < min.x || cell.x > max.x, isBefore = cell.z < min.z || cell.z > max.z;
      if (isBeside != isBefore && Has(cell)) return true;
    }
    return false;
  }

  // Makes it the player's land as well. Cells beyond the map are passed over.
  void Set(IVec3 cell, bool free) {
    if (IsInMap(cell)) cells_[Index(cell)] = free ? kFree : kTaken;
  }
  void Set(const CellRect& cells, bool free) {
    for (const IVec3 cell : cells) Set(cell, free);
  }
  // It is the player's land no more.
  void Remove(IVec3 cell) {
    if (IsInMap(cell)) cells_[Index(cell)] = kNone;
  }
  void Clear() { cells_.fill(kNone); }

 private:
  enum Use : uint8_t { kNone, kTaken, kFree };
  static size_t Index(IVec3 cell) { return size_t(cell.x) * kSide + size_t(cell.z); }
  Use Get(IVec3 cell) const { return IsInMap(cell) ? cells_[Index(cell)] : kNone; }

  std::array<Use, size_t(kSide) * kSide> cells_{};
};

}  // namespace game
