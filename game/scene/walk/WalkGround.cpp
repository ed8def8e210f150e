/*
 * Holds one height for each cell of the map, as it was when OfHome ran; later building doesn't
 * change it. Cells start as kWall, and OfHome opens, raises or closes them in passes where the
 * later one overwrites the earlier, so their order matters. The lookups treat anything off the map
 * as wall, which keeps a walker on it.
 */
#include "game/scene/walk/WalkGround.h"

#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr CellRect kMap{{0, 0, 0}, {GridUtil::kCells - 1, 0, GridUtil::kCells - 1}};
constexpr float kKneeHigh = 0.75f;  // flowers and the like are walked through

size_t Index(IVec3 cell) { return size_t(cell.x * GridUtil::kCells + cell.z); }

}  // namespace

WalkGround WalkGround::OfHome() {
  WalkGround ground;
  for (const IVec3 cell : kMap) {
    if (GameManager::MapLockModule().CheckUnlockMapCell(cell) && places::IsFirmGround(cell) &&
        GameManager::RoadManager().BuildIsCanBuildInTerrain({cell, cell}, kTree))
      Set(ground.heights_, {cell, cell}, 0);
  }
  for (const auto& [uid, building] : Run::Get<BuildDataManager>().constructions)
    if (building) ground.Add(*building);
  for (const MapArea& area : GameManager::AreaModule().ListArea()) Set(ground.heights_, area.Cells(), kWall);
  // A deck or a pier may reach over the sea, but nobody walks on from there.
  for (const IVec3 cell : kMap) {
    if (ground.heights_[Index(cell)] < kWall && !places::IsFirmGround(cell))
      Set(ground.heights_, {cell, cell}, kWall);
  }
  return ground;
}

void WalkGround::Add(const Construction& building) {
  const auto* body = building.object->Get<BoxCollider>();
  if (!body) return;
  const CellRect cells = Placement::GetCells(building.unitId, building.Cell(), building.Dir());
  // The top of the body: a centre at 1 and a height of 2 give 2. A bridge counts as level ground
  // and needs its own test below, since 0 isn't above knee height but must still replace what the
  // cells held.
  const float height = building.unitId == kBridge ? 0 : body->Center().y + body->Size().y / 2;
  if (height > kKneeHigh || building.unitId == kBridge) Set(heights_, cells, height);
}

void WalkGround::Set(Heights& heights, const CellRect& cells, float height) {
  for (const IVec3 cell : cells) {
    // A cell off the map would give the index of another cell, or one outside the vector.
    if (kMap.Contains(cell)) heights[Index(cell)] = height;
  }
}

float WalkGround::HeightAt(Vec3 place) const {
  const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(place);
  return kMap.Contains(cell) ? heights_[Index(cell)] : kWall;
}

float WalkGround::HeightAround(Vec3 place, float radius) const {
  // Reads the four corners of a square round the place. The result is at least 0.
  float highest = 0;
  for (const float x : {-radius, radius}) {
    for (const float z : {-radius, radius}) highest = std::max(highest, HeightAt(place + Vec3(x, 0, z)));
  }
  return highest;
}

Vec3 WalkGround::NearestBare(Vec3 place, const std::function<bool(Vec3)>& suits) const {
  constexpr float kAnyBare = 1000;  // further away than any that suits
  Vec3 nearest = place;
  float least = std::numeric_limits<float>::max();
  for (const IVec3 cell : kMap) {
    if (heights_[Index(cell)] != 0) continue;
    const Vec3 middle = GridUtil::GetCellPositionFromGridCellIndex(cell);
    float distance = glm::distance(middle, place);
    // Skips cells that can't win before the costlier question to `suits`.
    if (distance >= least) continue;
    // A bare cell 3 units away that doesn't suit counts as 1003, so one that suits at 40 wins;
    // without any such, the nearest bare one remains.
    if (HeightAround(middle, GridUtil::kCellSize) > 0 || !suits(middle)) distance += kAnyBare;
    if (distance >= least) continue;
    nearest = middle;
    least = distance;
  }
  return nearest;
}

}  // namespace game
