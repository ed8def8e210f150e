/*
 * Draws coloured tiles under the unit that is being placed, and on demand the lines of the grid.
 * UpdataGridMapPlane judges the cells and keeps the verdicts; Show only paints what was kept, so
 * the tiles change with the next update and not by themselves.
 */
#include "game/map/MapGridEditCtrl.h"

#include "engine/render/Palette.h"
#include "game/map/MapLockModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kHeight = 0.1f;

// One line that runs up and down the map, and then to and fro.
Line GridLines() {
  Line line{.width = 0.06f, .color = {1, 1, 1, 0.3f}};
  const float edge = GridUtil::kEdge, step = GridUtil::kCellSize;
  for (const bool along : {true, false}) {
    float far = edge;
    for (float at = -edge; at <= edge; at += step) {
      for (const float end : {-far, far}) {
        line.points.push_back(along ? Vec3(at, kHeight, end) : Vec3(end, kHeight, at));
      }
      // Every other line runs backwards, so that it starts at the edge where the last one ended:
      // up at -edge, down one step further. The joints then lie on the border and not across the
      // map.
      far = -far;
    }
  }
  return line;
}

}  // namespace

void MapGridEditCtrl::UpdataGridMapPlane(const CellRect& cells, int unitId) {
  tiles_.clear();
  const MapLockModule& land = GameManager::MapLockModule();
  // Without a unit (id 0) nothing is checked and each tile counts as fitting.
  for (const IVec3 cell : cells)
    tiles_.push_back({cell, unitId == 0 || land.CheckGridCanBuildByPos(cell, unitId)});
}

void MapGridEditCtrl::SetMapLineShowOfClose(bool on) { showsLines_ = on; }

void MapGridEditCtrl::Show(RenderWorld& world) const {
  for (const Tile& tile : tiles_) {
    const Color color = tile.fits ? Color{0.35f, 0.9f, 0.3f, 1} : Color{0.95f, 0.2f, 0.15f, 1};
    world.marks.push_back(
        {.center = GridUtil::GetCellPositionFromGridCellIndex(tile.cell) + Vec3(0, kHeight, 0),
         .size = Vec2(GridUtil::kCellSize * 0.94f),
         .fill = color.WithAlpha(0.45f),
         .edge = color.WithAlpha(0.9f)});
  }
  static const Line kLines = GridLines();
  if (showsLines_) world.lines.push_back(kLines);
}

}  // namespace game
