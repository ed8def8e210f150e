/*
 * Creates the ground object of the home island and hands it the land as rectangles in x and z, one
 * for the start area and one for each plot listed.
 */
#include "game/scene/HomeGround.h"

#include "game/art/HomeLand.h"
#include "game/map/GridUtil.h"
#include "game/map/MapLockModule.h"
#include "game/shell/GameManager.h"

namespace game {

Object* HomeGround::Create(Object* parent) {
  std::vector<Rect> land;
  auto add = [&](const CellRect& cells) {
    // Widened by 1 on both sides: positions 4 and 10 give a low of 3 and a size of 8.
    const Vec3 low = GridUtil::GetCellPositionFromGridCellIndex(cells.min) - 1.f,
               high = GridUtil::GetCellPositionFromGridCellIndex(cells.max) + 1.f;
    land.push_back({low.x, low.z, high.x - low.x, high.z - low.z});
  };
  add(MapLockModule::kStart);
  // The plots that can be unlocked are dry too.
  for (const UnlockedPlotData& plot : GameManager::MapLockModule().GetUnlockedPlotData())
    add(MapLockModule::PlotCells(plot.id));
  Object* ground = Object::Create("SceneBasePrefab", parent);
  ground->Add<HomeLand>(std::move(land));
  return ground;
}

}  // namespace game
