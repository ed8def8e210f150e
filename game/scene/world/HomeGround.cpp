#include "game/scene/world/HomeGround.h"

#include "game/art/land/HomeLand.h"
#include "game/map/plots/MapLockModule.h"
#include "game/rules/GridUtil.h"
#include "game/shell/GameManager.h"

namespace game {

Object* HomeGround::Create(Object* parent) {
  std::vector<Rect> land;
  auto add = [&](const CellRect& cells) {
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
