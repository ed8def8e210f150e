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
    if (building) ground.Add(*building, true);
  for (const MapArea& area : GameManager::AreaModule().ListArea()) {
    Set(ground.heights_, area.Cells(), kWall);
    if (const AreaSelectable* fenced = GameManager::AreaModule().GetArea(area.regionId))
      for (const Construction* building : fenced->Buildings()) ground.Add(*building, false);
  }
  // A deck or a pier may reach over the sea, but nobody walks on from there.
  for (const IVec3 cell : kMap) {
    if (ground.heights_[Index(cell)] < kWall && !places::IsFirmGround(cell))
      Set(ground.heights_, {cell, cell}, kWall);
  }
  return ground;
}

void WalkGround::Add(const Construction& building, bool isOwn) {
  const auto* body = building.object->Get<BoxCollider>();
  if (!body) return;
  const CellRect cells = Placement::GetCells(building.unitId, building.Cell(), building.Dir());
  const float height = building.unitId == kBridge ? 0 : body->Center().y + body->Size().y / 2;
  if (height > kKneeHigh) Set(roofs_, cells, height);
  if (isOwn && (height > kKneeHigh || building.unitId == kBridge)) Set(heights_, cells, height);
}

void WalkGround::Set(Heights& heights, const CellRect& cells, float height) {
  for (const IVec3 cell : cells) {
    if (kMap.Contains(cell)) heights[Index(cell)] = height;
  }
}

float WalkGround::At(const Heights& heights, Vec3 place, float outside) {
  const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(place);
  return kMap.Contains(cell) ? heights[Index(cell)] : outside;
}

float WalkGround::HeightAt(Vec3 place) const { return At(heights_, place, kWall); }

float WalkGround::HeightAround(Vec3 place, float radius) const {
  float highest = 0;
  for (const float x : {-radius, radius}) {
    for (const float z : {-radius, radius}) highest = std::max(highest, HeightAt(place + Vec3(x, 0, z)));
  }
  return highest;
}

float WalkGround::FreeSight(Vec3 head, Vec3 back, float farthest) const {
  constexpr float kStep = 0.25f, kEaves = 0.6f;  // roofs reach over their walls
  const auto isOutside = [this](Vec3 eye) { return At(roofs_, eye, 0) <= eye.y; };
  float free = 0;
  for (float distance = kStep; distance <= farthest; distance += kStep) {
    const Vec3 eye = head + back * distance;
    if (!isOutside(eye)) break;
    if (isOutside(eye + Vec3(kEaves, 0, 0)) && isOutside(eye - Vec3(kEaves, 0, 0)) &&
        isOutside(eye + Vec3(0, 0, kEaves)) && isOutside(eye - Vec3(0, 0, kEaves)))
      free = distance;
  }
  return free;
}

Vec3 WalkGround::NearestBare(Vec3 place, const std::function<bool(Vec3)>& suits) const {
  constexpr float kAnyBare = 1000;  // further away than any that suits
  Vec3 nearest = place;
  float least = std::numeric_limits<float>::max();
  for (const IVec3 cell : kMap) {
    if (heights_[Index(cell)] != 0) continue;
    const Vec3 middle = GridUtil::GetCellPositionFromGridCellIndex(cell);
    float distance = glm::distance(middle, place);
    if (distance >= least) continue;
    if (HeightAround(middle, GridUtil::kCellSize) > 0 || !suits(middle)) distance += kAnyBare;
    if (distance >= least) continue;
    nearest = middle;
    least = distance;
  }
  return nearest;
}

}  // namespace game
