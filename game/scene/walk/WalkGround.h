// How high the island is for somebody on foot, cell by cell: what stands there can be climbed or is in the
// way.
#pragma once
#include <vector>

#include "game/rules/GridUtil.h"

namespace game {

class WalkGround {
 public:
  // Water, and land that isn't the player's.
  static constexpr float kWall = 1000;

  // The player's island, as it stands now.
  static WalkGround OfHome();

  float HeightAt(Vec3 place) const;
  // The highest within that distance along x and z.
  float HeightAround(Vec3 place, float radius) const;
  // The middle of the bare cell that is nearest; the place itself when there is none.
  Vec3 NearestBare(Vec3 place) const;

 private:
  void Set(const CellRect& cells, float height);

  std::vector<float> heights_ = std::vector<float>(GridUtil::kCells * GridUtil::kCells, kWall);
};

}  // namespace game
