/*
 * Finds the points called "Animal" in a building's model and hands them out in turn as places to
 * stand. Of() adds the component to a building on the first request and finds it there afterwards;
 * it does so only with at least one point, so that the remainder in NextSlot has something to
 * divide by.
 */
#include "game/npc/stamina/FarmerBuildPos.h"

#include "engine/core/Run.h"
#include "game/art/ModelLibrary.h"
#include "game/map/Placement.h"
#include "game/npc/fsm/NpcEffects.h"
#include "game/player/catalogue/ItemArt.h"

namespace game {
namespace {

Vec3 MiddleOfCell(Vec3 place) {
  return GridUtil::GetCellPositionFromGridCellIndex(GridUtil::GetCellIndexFromWorldPosition(place));
}

}  // namespace

FarmerBuildPos* FarmerBuildPos::Of(Construction* building) {
  if (!building) return nullptr;
  if (auto* known = building->object->Get<FarmerBuildPos>()) return known;
  std::vector<Vec3> animals;
  for (const ModelParts::Point& point :
       Run::Get<ModelLibrary>().Get(ItemArt::GetPathByUnitId(building->unitId)).points)
    if (point.name == "Animal") animals.push_back(point.position);
  if (animals.empty()) return nullptr;
  auto* pen = building->object->Add<FarmerBuildPos>();
  pen->slots_ = std::move(animals);
  return pen;
}

std::vector<Vec3> FarmerBuildPos::GetAllActionPos() const {
  // Along the front, and back to the gate.
  const float front = -float(Placement::GetBuildBoundsById(object->Get<Construction>()->unitId).z + 1);
  std::vector<Vec3> tour;
  for (const float x : {-2.f, 2.f, 0.f}) tour.push_back(MiddleOfCell(object->ToWorld({x, 0, front})));
  return tour;
}

Vec3 FarmerBuildPos::NextSlot(size_t& counter) const {
  // Steps before it reads, so the counter stays on the slot last handed out, which PlayLoveEffect
  // needs. With three slots the calls give 1, 2, 0.
  counter = (counter + 1) % slots_.size();
  return MiddleOfCell(object->ToWorld(slots_[counter]));
}

void FarmerBuildPos::PlayLoveEffect() const {
  NpcEffects::Heart(object->ToWorld(slots_[slotIndex_]) + Vec3(0, 1, 0));
}

}  // namespace game
