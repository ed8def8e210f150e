/*
 * Brings the looks of a building in line with its slots. Whether something is in production
 * settles the free state, the building's clip and the bees; the other animals are given the whole
 * output instead. Components that show the work are added on the way if they are missing, but a
 * Craftable has to be there.
 */
#include "game/production/looks/WorkLooks.h"

#include "game/map/BuildDataManager.h"
#include "game/production/looks/AnimControllerBase.h"
#include "game/production/looks/BeeAnim.h"
#include "game/production/looks/BreedingPlantAnime.h"
#include "game/production/looks/BuildProductAnimControl.h"
#include "game/production/looks/ProductAnimator.h"
#include "game/rules/ItemIds.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Craftable.h"

namespace game {

void ShowWork(Object& building, const UserProduct& product) {
  const bool isBusy = product.Has(SlotStatus::InProduct);
  auto* performance = building.GetOrAdd<BuildPerformance>();
  isBusy ? performance->RemoveFactorFreeState() : performance->AddFactorFreeState();
  BuildProductAnimControl::BuildingAnimationStatus(building, isBusy);

  const int unitId = building.Get<Craftable>()->unitId;
  // Bees, fish and otters come before the test of the type, so that a Till building among them
  // doesn't get the animals of a pen.
  if (unitId == kBeeFarm) {
    auto* bees = building.GetOrAdd<BeeAnim>();
    isBusy ? bees->PlayAnimation() : bees->StopAnimation();
  } else if (ProductAnimator::Is3DAnim(unitId)) {
    building.GetOrAdd<AnimControllerBase>()->PlayAnimation(product.output);
  } else if (unitId != kDecorationFactory &&
             BuildDataManager::GetBuildTypeByUnitId(unitId) == BuildingType::Till) {
    building.GetOrAdd<BreedingPlantAnime>()->RefreshAnimalAnimPlay(product.output);
  }
}

}  // namespace game
