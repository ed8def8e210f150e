/*
 * Works out where people stand at a building and how they turn to it, using the map's grid for
 * sizes and free cells.
 */
#include "game/npc/fsm/NpcMoveUtil.h"

#include "engine/animation/Tween.h"
#include "game/map/Placement.h"
#include "game/map/plots/MapLockModule.h"
#include "game/shell/GameManager.h"

namespace game {

std::vector<Vec3> NpcMoveUtil::GetBuildPosition(const Construction& building) {
  const Vec3 half = Vec3(Placement::GetBuildBoundsById(building.unitId)) * (GridUtil::kCellSize / 2);
  // Listed in order round the building, so that MoveBuild goes from side to side without crossing
  // it. Below, each is rotated with the building and put at height 0.
  std::vector<Vec3> sides{{0, 0, -half.z}, {-half.x, 0, 0}, {0, 0, half.z}, {half.x, 0, 0}};
  for (Vec3& side : sides)
    side = (building.object->Position() + building.object->Rotation() * side) * Vec3(1, 0, 1);
  return sides;
}

Vec3 NpcMoveUtil::GetNearestFreePosition(const Object& building) {
  const Vec3 middle = building.Position();
  std::optional<Vec3> nearest;
  for (const IVec3 cell : GridUtil::GetCells(GridUtil::GetCellIndexFromWorldPosition(middle), {5, 0, 5})) {
    const Vec3 place = GridUtil::GetCellPositionFromGridCellIndex(cell);
    if (GameManager::MapLockModule().buildCells.IsFree(cell) &&
        (!nearest || glm::distance(place, middle) < glm::distance(*nearest, middle)))
      nearest = place;
  }
  // With no free cell in reach, the middle of the building itself is the answer.
  return nearest.value_or(middle);
}

Quat NpcMoveUtil::GetAdjustPositionToDestination(const Object* target, const Object& agent) {
  const Vec3 way = target ? target->Position() - agent.Position() : Vec3(0);
  // The angle is counted from the z axis: a target straight along x gives 90 degrees. Without a
  // target, or with one directly above, they keep their rotation.
  return way.x == 0 && way.z == 0 ? agent.Rotation()
                                  : glm::angleAxis(std::atan2(way.x, way.z), Vec3(0, 1, 0));
}

Task<> NpcMoveUtil::RotateToQuaternionAsync(Quat rotation, Ref<Object> object, std::stop_token stop) {
  const Quat parent = object->Parent() ? object->Parent()->Rotation() : Quat(1, 0, 0, 0);
  // The wanted rotation is in world terms and the tween works in the parent's, so the parent's
  // part is taken out first.
  return Tween::Rotate(object, glm::inverse(parent) * rotation, 0.3f, {.ease = Ease::Linear}).End(stop);
}

}  // namespace game
