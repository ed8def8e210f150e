/*
 * Plans the ground of an island: free_ has the cells to build on, paths_ and pathCells_ those of
 * the paths, all first filled from the island. FindRoom looks for a place, Put builds there and
 * takes its cells out of free_, and LayPath joins it to the paths. New paths reach the island only
 * through Pave, so that comes last.
 */
#include "server/neighbours/Site.h"

#include "engine/core/Run.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/Tile.h"
#include "server/content/Content.h"

namespace server {
namespace {

using engine::IVec3;
using game::CellRect;
using game::CellSet;
using game::GridUtil;
using game::Tile;

constexpr IVec3 kOne{1, 0, 1};
constexpr int kPlotsAtOnce = 8;

int Distance(IVec3 a, IVec3 b) { return std::abs(a.x - b.x) + std::abs(a.z - b.z); }

}  // namespace

Building& PutBuildingAt(Island& island, int unit, IVec3 corner) {
  Building building{.unit = unit};
  // Cells tells where the building lies while its cell is still the default; the difference brings
  // its lowest corner to `corner`.
  building.cell = corner - Cells(building).min;
  return island.buildings[++island.lastId] = building;
}

Site::Site(Island& island) : island_(island) {
  for (const auto& [id, type] : island.floors) {
    if (!Tile::HasPieces(type)) continue;
    paths_.Set(Tile::CellOf(id), true);
    pathCells_.push_back(Tile::CellOf(id));
  }
  FindFreeCells();
}

// Starts anew from the island, since ClearPlots has changed its land. Path cells aren't taken out
// here, which is why IsFree asks paths_ as well.
void Site::FindFreeCells() {
  free_ = Land(island_);
  for (const IVec3 cell : game::places::kFirstLand)
    if (!game::places::IsFirmGround(cell)) free_.Remove(cell);
  for (const auto& [id, type] : island_.terrain) free_.Remove(Tile::CellOf(id));
  for (const auto& [id, type] : island_.floors)
    if (!Tile::HasPieces(type)) free_.Remove(Tile::CellOf(id));
  for (const auto& region : Data().layout.lockRegionConfig.detailList) {
    for (const IVec3 cell : GridUtil::GetCells(GridUtil::GetPos(region.pos), GridUtil::GetPos(region.size)))
      free_.Remove(cell);
  }
  bounds_ = game::places::kFirstLand;
  for (const auto& plot : Data().layout.mapConfig.unlockedPlotDatas) {
    if (!island_.plots.contains(plot.id)) continue;
    const CellRect cells = GridUtil::GetCells(GridUtil::GetPos(plot.pos), kPlotSize);
    bounds_ = {glm::min(bounds_.min, cells.min), glm::max(bounds_.max, cells.max)};
  }
}

bool Site::Fits(const CellRect& cells, bool isApart) const {
  for (const IVec3 cell : cells)
    if (!IsFree(cell)) return false;
  if (!isApart) return true;
  // The ring around may hold paths, so this asks free_ alone.
  for (const IVec3 cell : CellRect{cells.min - kOne, cells.max + kOne})
    if (!free_.IsFree(cell)) return false;
  return true;
}

std::optional<CellRect> Site::FindRoom(IVec3 size, IVec3 near, bool isApart) {
  do {
    // No cell within the bounds is farther than the distances to both corners together. Each round
    // tries the cells at exactly one distance: for 2 and x = -1, those at z + 1 and z - 1.
    const int farthest = Distance(near, bounds_.min) + Distance(near, bounds_.max);
    for (int distance = 0; distance <= farthest; ++distance) {
      for (int x = -distance; x <= distance; ++x) {
        for (const int side : {1, -1}) {
          const IVec3 cell = near + IVec3(x, 0, side * (distance - std::abs(x)));
          if (!IsFree(cell)) continue;  // as nearly all
          const CellRect cells = GridUtil::GetCells(cell, size);
          if (Fits(cells, isApart)) return cells;
        }
      }
    }
  } while (ClearPlots(near));
  return {};
}

// A cleared plot gets its entry in `plots` and is no candidate again, so FindRoom's loop comes to
// an end. Of 11 candidates the nearest 8 become land, and 3 are left for the next call.
bool Site::ClearPlots(IVec3 near) {
  std::multimap<int, int> byDistance;
  for (const auto& plot : Data().layout.mapConfig.unlockedPlotDatas) {
    const IVec3 cell = GridUtil::GetPos(plot.pos);
    if (!island_.plots.contains(plot.id) && free_.Touches(GridUtil::GetCells(cell, kPlotSize)))
      byDistance.emplace(Distance(cell, near), plot.id);
  }
  int left = kPlotsAtOnce;
  for (const auto& [distance, id] : byDistance)
    if (left-- > 0) island_.plots[id].isLand = true;
  FindFreeCells();
  return !byDistance.empty();
}

void Site::Put(int unit, IVec3 corner) { free_.Set(Cells(PutBuildingAt(island_, unit, corner)), false); }

// Searches breadth first from the middle of the edge with the lowest z, so the path is a shortest
// one. Nothing is laid if that first cell is taken or already a path, or if no path can be
// reached.
void Site::LayPath(const CellRect& from) {
  struct Step {
    IVec3 cell;
    int before;  // among the steps
  };
  std::vector<Step> steps{{{(from.min.x + from.max.x + 1) / 2, 0, from.min.z - 1}, -1}};
  if (!IsFree(steps[0].cell)) return;
  CellSet seen;
  seen.Set(steps[0].cell, true);
  for (int at = 0; at < std::ssize(steps); ++at) {
    for (int side = 0; side < 4; ++side) {
      const IVec3 next = steps[size_t(at)].cell + Tile::Side(side);
      // Asked before IsFree, which is false for path cells. From here `before` leads back to the
      // first step, whose -1 ends the loop.
      if (paths_.Has(next)) {
        for (int back = at; back >= 0; back = steps[size_t(back)].before) {
          paths_.Set(steps[size_t(back)].cell, true);
          pathCells_.push_back(steps[size_t(back)].cell);
        }
        return;
      }
      if (seen.Has(next) || !IsFree(next)) continue;
      seen.Set(next, true);
      steps.push_back({next, at});
    }
  }
}

void Site::Pave(int road) {
  std::erase_if(island_.floors, [](const auto& floor) { return Tile::HasPieces(floor.second); });
  for (const IVec3 cell : pathCells_) {
    int sides = 0;
    // One bit for each side that has a path: sides 0 and 2 give 1 + 4 = 5.
    for (int side = 0; side < 4; ++side) sides |= int(paths_.Has(cell + Tile::Side(side))) << side;
    const Tile tile = Tile::Joining(road, sides);
    island_.floors[Tile::Id(cell, tile.dir)] = tile.type;
  }
}

}  // namespace server
