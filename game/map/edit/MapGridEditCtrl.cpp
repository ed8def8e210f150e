#include "game/map/edit/MapGridEditCtrl.h"

#include "game/map/plots/MapLockModule.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kHeight = 0.1f;

// One line that winds over the whole map, along z or along x.
Line GridLines(bool alongZ) {
  Line line{.width = 0.06f, .color = {1, 1, 1, 0.3f}};
  float far = GridUtil::kEdge;
  for (float at = -GridUtil::kEdge; at <= GridUtil::kEdge; at += GridUtil::kCellSize, far = -far) {
    for (const float end : {-far, far})
      line.points.push_back(alongZ ? Vec3(at, kHeight, end) : Vec3(end, kHeight, at));
  }
  return line;
}

}  // namespace

void MapGridEditCtrl::UpdataGridMapPlane(const CellRect& cells, int unitId) {
  tiles_.clear();
  const MapLockModule& land = GameManager::MapLockModule();
  for (const IVec3 cell : cells)
    tiles_.push_back({cell, unitId == 0 || land.CheckGridCanBuildByPos(cell, unitId)});
}

void MapGridEditCtrl::SetMapLineShowOfClose(bool on) { showsLines_ = on; }

Mark MapGridEditCtrl::TileOn(IVec3 cell, Color color) {
  return {.center = GridUtil::GetCellPositionFromGridCellIndex(cell) + Vec3(0, kHeight, 0),
          .size = Vec2(GridUtil::kCellSize * 0.94f),
          .fill = color.WithAlpha(0.8f),
          .edge = color};
}

void MapGridEditCtrl::Show(RenderWorld& world) const {
  constexpr Color kFits{0.35f, 0.9f, 0.3f, 1}, kBlocked{0.95f, 0.2f, 0.15f, 1};
  for (const Tile& tile : tiles_) world.marks.push_back(TileOn(tile.cell, tile.fits ? kFits : kBlocked));
  static const Line kLines[] = {GridLines(true), GridLines(false)};
  if (showsLines_) world.lines.insert(world.lines.end(), std::begin(kLines), std::end(kLines));
}

}  // namespace game
