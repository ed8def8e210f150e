/*
 * Moves things that own no cells to land where the player can see them. StepsAside tests its
 * object's cell on every update and passes the object on once the fountain or a tall building
 * covers it. PutInSight then gathers free cells from a growing square, ranks them by distance and
 * crowding, and tries them in turn. Nothing is kept between calls: the land's cells and the
 * present view decide each time.
 */
#include "game/scene/world/LooseThings.h"

#include <optional>

#include "engine/core/Run.h"
#include "game/art/ModelView.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildInfo.h"
#include "game/map/plots/MapLockModule.h"
#include "game/rules/CellSet.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/SeeThrough.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

CellRect CellsAround(IVec3 cell, int reach) {
  return {cell - IVec3(reach, 0, reach), cell + IVec3(reach, 0, reach)};
}

bool IsInBuilding(IVec3 cell) {
  constexpr int kLargest = 8;   // cells from where a building stands to its farthest corner
  constexpr float kLow = 1.2f;  // one can stand in flowers and fields
  if (places::kFountain.Contains(cell)) return true;
  // Spares the wide search below for a cell on which nothing stands.
  if (!LooseThings::IsBuiltOver(cell)) return false;
  for (const IVec3 near : CellsAround(cell, kLargest)) {
    const Object* object = GameManager::UserResourceManager().GetConstructionAsset(near);
    const auto* unit = object ? object->Get<Construction>() : nullptr;
    if (unit && unit->object->Get<ModelView>()->Size().Size().y > kLow &&
        Placement::GetCells(unit->unitId, unit->Cell(), unit->Dir()).Contains(cell))
      return true;
  }
  return false;
}

// Whether the woods on land that isn't the player's yet hide what lies there, as the view is turned now.
bool IsBehindWoods(IVec3 cell) {
  constexpr int kReach = 2;        // cells
  constexpr float kAslant = 0.6f;  // further aside they hide nothing
  const Vec3 toEye = Run::Get<TheCamera>().GetFacingRotation() * Vec3(0, 0, -1);
  for (const IVec3 near : CellsAround(cell, kReach)) {
    const bool isWild = !GameManager::MapLockModule().buildCells.Has(near) && places::IsFirmGround(near);
    // A dot product above 0.6 means that the wild cell lies within about 53 degrees of the
    // direction to the eye.
    if (isWild && glm::dot(glm::normalize(Vec3(near - cell)), toEye) > kAslant) return true;
  }
  return false;
}

}  // namespace

bool LooseThings::IsBuiltOver(IVec3 cell) {
  const CellSet& land = GameManager::MapLockModule().buildCells;
  return land.Has(cell) && !land.IsFree(cell);
}

void LooseThings::PutInSight(Object& thing, float crowding, const std::vector<IVec3>& others) {
  constexpr int kReach = 6, kSight = 2;  // cells; it goes further only if all land so near is taken or hidden
  const CellSet& land = GameManager::MapLockModule().buildCells;
  const Vec3 spot = thing.Position();
  // Position and cell index change together, or the object's BuildInfo would still name the old
  // cell.
  const auto put = [&thing](IVec3 cell) {
    thing.SetPosition(GridUtil::GetCellPositionFromGridCellIndex(cell));
    thing.Get<BuildInfo>()->cellIndex = cell;
  };

  struct Place {
    IVec3 cell;
    float cost;
  };
  std::optional<IVec3> nearest;
  for (int reach = kReach; reach < CellSet::kSide; reach *= 2) {
    std::vector<Place> free;
    for (const IVec3 cell : CellsAround(GridUtil::GetCellIndexFromWorldPosition(spot), reach)) {
      if (!land.IsFree(cell) || !places::IsFirmGround(cell) || std::ranges::count(others, cell) > 0) continue;
      if (IsBehindWoods(cell)) continue;
      int inTheWay = 0;
      for (const IVec3 near : CellsAround(cell, kSight)) inTheWay += IsBuiltOver(near);
      const Vec3 place = GridUtil::GetCellPositionFromGridCellIndex(cell);
      // With a crowding of 0.5, four taken cells nearby cost 2 units: a spot 3 units away then
      // costs 5 and loses to an uncrowded one at 4.
      free.push_back({cell, glm::distance(place, spot) + crowding * float(inTheWay)});
    }
    std::ranges::sort(free, {}, &Place::cost);
    for (const Place& place : free) {
      // The test looks at the object itself, so it has to be moved to each place before it can be
      // judged.
      put(place.cell);
      if (SeeThrough::IsInTheOpen(thing)) return;
    }
    if (!nearest && !free.empty()) nearest = free.front().cell;
  }
  // No place was in the open, and the object now stands on the last one tried. It goes back to the
  // cheapest cell of the first square that had any; if none had, it was never moved.
  if (nearest) put(*nearest);
}

void StepsAside::Update() {
  if (IsInBuilding(GridUtil::GetCellIndexFromWorldPosition(object->Position())))
    LooseThings::PutInSight(*object, 0.5f);
}

}  // namespace game
