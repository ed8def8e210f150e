#include "game/home/HomeGround.h"

#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "engine/render/Terrain.h"
#include "engine/stage/Stage.h"
#include "game/map/GridUtil.h"
#include "game/map/MapLockModule.h"

namespace game {
namespace {

// The land reaches further than the plots that can be unlocked: the last of them have a beach in front.
constexpr float kBeach = 26;

std::shared_ptr<Terrain> MakeTerrain() {
  using namespace palette;
  const float edge = GridUtil::kEdge;
  auto terrain = std::make_shared<Terrain>(
      Rect{-edge, -edge, 2 * edge, 2 * edge},
      GroundColors{Grass, SunnyGrass, Path, SunnyPath, Sand, SunnySand, Soil, ShoreWater, Water, DeepWater});
  const Vec3 low = GridUtil::GetCellPositionFromGridCellIndex(MapLockModule::kStart.min) - Vec3(kBeach);
  const Vec3 high = GridUtil::GetCellPositionFromGridCellIndex(MapLockModule::kStart.max) + Vec3(kBeach);
  // A rectangle whose sides swing in and out, so that it looks grown.
  std::vector<Vec2> outline;
  const Vec2 corners[] = {{low.x, low.z}, {high.x, low.z}, {high.x, high.z}, {low.x, high.z}};
  for (int side = 0; side < 4; ++side) {
    const Vec2 from = corners[side], to = corners[(side + 1) % 4],
               out = glm::normalize(Vec2(to.y - from.y, from.x - to.x));
    constexpr float kSwing[] = {-6, 2, -2, 4, -1, 3, -3, 1};
    for (int i = 0; i < 8; ++i)
      outline.push_back(glm::mix(from, to, (float(i) + 0.5f) / 8) + out * kSwing[(i + side * 3) % 8]);
  }
  terrain->Paint(Terrain::Land, Terrain::Area(outline));
  return terrain;
}

}  // namespace

Object* HomeGround::Create(Object* parent) {
  Object* ground = Object::Create("SceneBasePrefab", parent);
  ground->Add<HomeGround>();
  return ground;
}

void HomeGround::OnEnable() { Run::Get<Stage>().world.terrain = MakeTerrain(); }

void HomeGround::OnDisable() {
  if (Stage* stage = Run::Find<Stage>()) stage->world.terrain = nullptr;
}

}  // namespace game
