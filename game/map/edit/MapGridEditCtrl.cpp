#include "game/map/edit/MapGridEditCtrl.h"

#include "engine/core/Run.h"
#include "game/map/Placement.h"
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

// Shades the ground where the player can't build: sea, shore and land that isn't theirs. In strips along z.
std::vector<Mark> ShadeOfClosedGround() {
  constexpr Color kShade{0.04f, 0.08f, 0.2f, 0.42f};
  const auto isClosed = [](IVec3 cell) {
    return !Run::Get<Placement>().CheckGridCanBuildByPos(cell) || Placement::IsForeignLand(cell);
  };
  std::vector<Mark> strips;
  for (int x = 0; x < GridUtil::kCells; ++x) {
    for (int z = 0; z < GridUtil::kCells; ++z) {
      const int first = z;
      while (z < GridUtil::kCells && isClosed({x, 0, z})) ++z;
      if (z == first) continue;
      const float length = float(z - first) * GridUtil::kCellSize;
      const Vec3 begin = GridUtil::GetCellPositionFromGridCellIndex({x, 0, first});
      strips.push_back({.center = begin + Vec3(0, kHeight, (length - GridUtil::kCellSize) / 2),
                        .size = {GridUtil::kCellSize, length},
                        .fill = kShade,
                        .edge = kShade,
                        .edgeWidth = 0,
                        .corner = 0});
    }
  }
  return strips;
}

}  // namespace

void MapGridEditCtrl::UpdataGridMapPlane(const CellRect& cells, int unitId) {
  tiles_.clear();
  const MapLockModule& land = GameManager::MapLockModule();
  for (const IVec3 cell : cells)
    tiles_.push_back({cell, unitId == 0 || land.CheckGridCanBuildByPos(cell, unitId)});
}

void MapGridEditCtrl::SetMapLineShowOfClose(bool on) {
  if (std::exchange(showsLines_, on) != on) shade_ = on ? ShadeOfClosedGround() : std::vector<Mark>();
}

Mark MapGridEditCtrl::TileOn(IVec3 cell, Color color) {
  return {.center = GridUtil::GetCellPositionFromGridCellIndex(cell) + Vec3(0, kHeight, 0),
          .size = Vec2(GridUtil::kCellSize * 0.94f),
          .fill = color.WithAlpha(0.8f),
          .edge = color};
}

void MapGridEditCtrl::Show(RenderWorld& world) const {
  constexpr Color kFits{0.35f, 0.9f, 0.3f, 1}, kBlocked{0.95f, 0.2f, 0.15f, 1};
  world.marks.insert(world.marks.end(), shade_.begin(), shade_.end());
  for (const Tile& tile : tiles_) world.marks.push_back(TileOn(tile.cell, tile.fits ? kFits : kBlocked));
  static const Line kLines[] = {GridLines(true), GridLines(false)};
  if (showsLines_) world.lines.insert(world.lines.end(), std::begin(kLines), std::end(kLines));
}

}  // namespace game
