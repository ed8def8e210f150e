/*
 * Builds the overlay for placing things from two layers that change apart from each other. Lines
 * and shade are worked out once, when SetMapLineShowOfClose switches them on, while
 * UpdataGridMapPlane replaces the tiles on each call. Show only copies what is stored. Land that
 * opens or closes while the lines are on therefore appears in them after they are switched off and
 * on again.
 */
#include "game/map/edit/MapGridEditCtrl.h"

#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "game/map/Placement.h"
#include "game/map/plots/MapLockModule.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kHeight = 0.1f;

// Calls `use` for each run of numbers up to `end` that are so.
template <class Is, class Use>
void ForRuns(int end, const Is& is, const Use& use) {
  // `end` is exclusive, both here and in what `use` gets. If 2, 3 and 5 pass and end is 6, `use`
  // is called with (2, 4) and (5, 6).
  for (int i = 0; i < end; ++i) {
    const int first = i;
    while (i < end && is(i)) ++i;
    if (i > first) use(first, i);
  }
}

}  // namespace

void MapGridEditCtrl::DrawGround() {
  constexpr int kCells = GridUtil::kCells;
  constexpr float kCell = GridUtil::kCellSize;
  constexpr Color kShade{0.04f, 0.08f, 0.2f, 0.42f};
  const Color ink = GameManager::WeatherModule().IsSnowing() ? kShade.WithAlpha(0.2f) : Color{1, 1, 1, 0.3f};
  std::vector<bool> open(kCells * kCells);
  for (int x = 0; x < kCells; ++x)
    for (int z = 0; z < kCells; ++z)
      open[x * kCells + z] =
          Run::Get<Placement>().CheckGridCanBuildByPos({x, 0, z}) && !Placement::IsForeignLand({x, 0, z});
  // Cells beyond the grid count as closed. The loops below rely on it, as they ask for neighbours
  // at -1 and at kCells.
  const auto isOpen = [&](int x, int z) {
    return x >= 0 && z >= 0 && x < kCells && z < kCells && open[x * kCells + z];
  };
  // A cell's position is its middle, so half a cell back gives the grid's outer corner, and whole
  // numbers fall on the edges between cells.
  const Vec3 corner =
      GridUtil::GetCellPositionFromGridCellIndex({0, 0, 0}) + Vec3(-kCell / 2, kHeight, -kCell / 2);
  const auto line = [&](Vec3 from, Vec3 to) {
    lines_.push_back({.points = {corner + from * kCell, corner + to * kCell}, .width = 0.06f, .color = ink});
  };
  // Here i counts edges, one more than there are cells. An edge is drawn if a cell on either side
  // is open, and neighbouring edges in a row become one long line.
  for (int i = 0; i <= kCells; ++i) {
    ForRuns(kCells, [&](int z) { return isOpen(i - 1, z) || isOpen(i, z); },
            [&](int first, int end) { line({i, 0, first}, {i, 0, end}); });
    ForRuns(kCells, [&](int x) { return isOpen(x, i - 1) || isOpen(x, i); },
            [&](int first, int end) { line({first, 0, i}, {end, 0, i}); });
  }
  for (int x = 0; x < kCells; ++x) {
    // One strip covers a whole run. In column 2, closed cells 4 to 6 give first 4 and end 7, so
    // length 3 and a middle at (2.5, 5.5) cells.
    ForRuns(kCells, [&](int z) { return !isOpen(x, z); }, [&](int first, int end) {
      const float length = float(end - first);
      shade_.push_back({.center = corner + Vec3(float(x) + 0.5f, 0, float(first) + length / 2) * kCell,
                        .size = Vec2(1, length) * kCell,
                        .fill = kShade,
                        .edge = kShade,
                        .edgeWidth = 0,
                        .corner = 0});
    });
  }
}

void MapGridEditCtrl::UpdataGridMapPlane(const CellRect& cells, int unitId) {
  tiles_.clear();
  const MapLockModule& land = GameManager::MapLockModule();
  for (const IVec3 cell : cells)
    tiles_.push_back({cell, unitId == 0 || land.CheckGridCanBuildByPos(cell, unitId)});
}

void MapGridEditCtrl::SetMapLineShowOfClose(bool on) {
  if (std::exchange(showsLines_, on) == on) return;
  lines_.clear();
  shade_.clear();
  if (on) DrawGround();
}

Mark MapGridEditCtrl::TileOn(IVec3 cell, Color color) {
  return {.center = GridUtil::GetCellPositionFromGridCellIndex(cell) + Vec3(0, kHeight, 0),
          .size = Vec2(GridUtil::kCellSize * 0.94f),
          .fill = color.WithAlpha(0.75f),
          .edge = palette::Panel};
}

void MapGridEditCtrl::Show(RenderWorld& world) const {
  world.marks.insert(world.marks.end(), shade_.begin(), shade_.end());
  for (const Tile& tile : tiles_)
    world.marks.push_back(TileOn(tile.cell, tile.fits ? palette::Go : palette::Alert));
  world.lines.insert(world.lines.end(), lines_.begin(), lines_.end());
}

}  // namespace game
