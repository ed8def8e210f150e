// How high the island is for somebody on foot, cell by cell: what stands there can be climbed or is in the
// way.
#pragma once
#include <functional>
#include <vector>

#include "game/rules/GridUtil.h"

namespace game {

class Construction;

class WalkGround {
 public:
  // Water, and land that isn't the player's.
  static constexpr float kWall = 1000;

  // The player's island, as it stands now.
  static WalkGround OfHome();

  float HeightAt(Vec3 place) const;
  // The highest within that distance along x and z.
  float HeightAround(Vec3 place, float radius) const;
  // The middle of the nearest bare cell that has bare ones around and `suits`; else of the nearest bare one.
  // The place itself when there is none.
  Vec3 NearestBare(Vec3 place, const std::function<bool(Vec3)>& suits) const;

 private:
  static constexpr size_t kCells = size_t(GridUtil::kCells) * GridUtil::kCells;
  using Heights = std::vector<float>;  // by cell

  static void Set(Heights& heights, const CellRect& cells, float height);
  void Add(const Construction& building);

  Heights heights_ = Heights(kCells, kWall);
};

}  // namespace game
