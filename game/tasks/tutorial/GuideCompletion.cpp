/*
 * Finishes a skipped guide's task. Fields and animals are dealt with at once, and `done` is called
 * before Start returns. A building goes through the coroutine SkipBuildById: it takes an
 * unfinished building or places a new one, waits until the server knows it, buys the remaining
 * time and opens the finished building. A guide without work of its own only gets its `done`. Stop
 * acts through the token that every wait of the coroutine carries.
 */
#include "game/tasks/tutorial/GuideCompletion.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Raised.h"
#include "engine/core/Run.h"
#include "engine/core/Scheduler.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/edit/BuildManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"

namespace game {
namespace {

constexpr double kPatience = 10;  // seconds for the server's answer

// Ends in any case, so that no guide waits for an answer that doesn't come.
Wait UntilAnswered(std::function<bool()> isAnswered, std::stop_token stop) {
  // Unscaled time, so that a slowed or halted game clock doesn't stretch the patience.
  const double end = Run::Get<Clock>().UnscaledTime() + kPatience;
  return WaitUntil([isAnswered = std::move(isAnswered),
                    end] { return isAnswered() || Run::Get<Clock>().UnscaledTime() > end; },
                   std::move(stop));
}

BuildState StateOf(const Construction& building) {
  return building.object->Get<Selectable>()->IsBuildingState();
}

}  // namespace

void GuideCompletion::Start(int guideId, std::function<void()> done) {
  // Zero stands for a guide with no building to wait for.
  int unitId = 0;
  switch (guideId) {
    case GuideTypeForHarvest:
    case GuideTypeForSeed:
      SkipPlantAndCut(guideId == GuideTypeForHarvest);
      break;
    case GuideTypeForBreed:
      SkipBreed();
      break;
    case GuideTypeForBuild:
      unitId = kBakery;
      break;
    case GuideTypeForResidence:
      unitId = kFarmhouse;
      break;
    case GuideTypeForAgriculture:
      unitId = kPlowland;
      break;
  }
  if (unitId == 0) return done();
  Forget(SkipBuildById(unitId, std::move(done), work_.Token()));
}

// --- Fields and animals ---

void GuideCompletion::SkipPlantAndCut(bool isHarvest) {
  auto& work = Run::Get<BuildManager>();
  // Each field changes on the island at once and is entered in the manager's list. The two
  // releases after the loop close the stroke once all fields are in; both are called, whichever
  // list was filled.
  for (Soil* soil : GameManager::GuideModule().GetSoilList(isHarvest)) {
    if (isHarvest) {
      work.AddToHarvestUnitList(soil->GetUid());
      soil->plant->HarvestServer();
      soil->PlayHarvestParticle();
    } else {
      soil->PlayPlantingParticle();
      work.AddToOperateUnitList(soil->GetGridPos(), soil->GetUid(), kWheat);
      Plant::SimpleSpawn(kWheat, soil->GetUid(), Plant::GetCreateFinishTime(kWheat), *soil);
    }
  }
  work.OnMouseReleaseHarvest();
  work.OnMouseReleasePlant();
}

void GuideCompletion::SkipBreed() {
  const auto pastures = Run::Get<BuildDataManager>().GetUnits(kCowPasture);
  // Only the first pasture is finished, and without one nothing happens.
  if (!pastures.empty()) GameManager::BuildTimeManager().LocalProductionFinish(pastures.front()->uid);
}

// --- A building ---

Construction* GuideCompletion::FindUnfinished(int unitId) {
  const auto& map = Run::Get<BuildDataManager>();
  for (const BuiltConstructionData* unit : map.GetUnits(unitId)) {
    Construction* building = map.GetConstruction(unit->uid);
    // Both states are wanted: one still needs its time bought, the other only the last step. A
    // unit without an object on the map is passed over.
    if (building &&
        (StateOf(*building) == BuildState::InBuilding || StateOf(*building) == BuildState::BuildFinish))
      return building;
  }
  return nullptr;
}

Construction* GuideCompletion::BuildBakery(int unitId) {
  // Whoever owns as many as their level allows gets no further one: with one owned and a limit of
  // one, nothing is placed.
  if (GameManager::UserResourceManager().GetOwnBuildNum(unitId) >=
      BuildingInfo::GetBuildNumberForLevel(unitId))
    return nullptr;
  auto& work = Run::Get<BuildManager>();
  work.Place(unitId, Run::Get<Placement>().GetBuildInitPos(unitId, {}), BuildUseType::Normal);
  BuildEdit* frame = BuildEdit::Find();
  // Held as a Ref, because the object may be gone after Confirm; it is tested again below.
  const Ref<Selectable> placed = frame ? frame->selectObject : nullptr;
  if (!placed) return nullptr;
  frame->Confirm();
  auto* building = placed ? placed->object->Get<Construction>() : nullptr;
  if (building && building->IsStanding()) return building;
  // The building doesn't stand, so a frame that is still open is cancelled, or it would stay
  // behind over the island. It is looked up anew, since Confirm may have closed the first.
  if (BuildEdit* open = BuildEdit::Find()) open->Cancel();
  return nullptr;
}

// Only asks for the purchase. Whether it went through is learned by the caller, from the request
// that is sent.
void GuideCompletion::Accelerate(Construction& building) {
  // A building with a countdown over it is finished by that bubble, which buys the same time.
  if (auto* bubble = GameManager::BubbleModule().Get<BubbleBuilding>(*building.object))
    return bubble->FinishNow();
  GameManager::BuildTimeManager().ConsumeGemForTime(TimePurchaseType::Construction, building.uid,
                                                    float(BuildingInfo::GetBuildTimeById(building.unitId)), 0,
                                                    0);
}

Task<> GuideCompletion::SkipBuildById(int unitId, std::function<void()> done, std::stop_token stop) {
  // The camera is held and the flag raised for as long as the coroutine lives, so both must stay
  // local variables here.
  const Hold camera = Run::Get<TheCamera>().SetCameraStatic();
  const Raised running(isSkipTime_);
  GameManager::UnlockControlModule().buildRedPoint.SetBuildNotNewLock(unitId);
  // Whatever the player was placing has to go first: BuildBakery looks for the open frame and
  // would otherwise take this one for its own.
  if (BuildEdit* open = BuildEdit::Find()) open->Cancel();

  Ref<Construction> building = FindUnfinished(unitId);
  // There is only one bakery; another farmhouse or plot is welcome.
  const bool hasAll = unitId == kBakery && GameManager::UserResourceManager().GetBuildNum(kBakery) > 0;
  if (!building && !hasAll) building = BuildBakery(unitId);
  // A plot needs no time bought, so it is done as soon as it is placed.
  if (building && unitId != kPlowland) {
    // A new building has uid 0 until it is answered for, and the purchase names it by its uid.
    co_await UntilAnswered(
        [building] { return !building || (building->uid != 0 && StateOf(*building) != BuildState::Default); },
        stop);
    co_await Delay(0.1, stop);  // its bubble begins to count
    // Everything is tested again, because the wait also ends when patience runs out or the
    // building disappears.
    if (building && building->uid != 0 && StateOf(*building) == BuildState::InBuilding) {
      bool isBought = false;
      // Listening begins before the purchase, or a request sent within that call would be missed.
      // The subscription is declared after the flag it writes to, so it ends first.
      const Subscription heard = Subscribe<ws::ExchangeTimeReq>([&](const auto&) { isBought = true; });
      Accelerate(*building);
      co_await UntilAnswered(
          [&] { return isBought || !building || StateOf(*building) != BuildState::InBuilding; }, stop);
      // Without its bubble nobody else has noticed.
      if (isBought && building) building->object->Get<Buildable>()->SetBuildingComplete();
    }
    // Reached by a building just completed as well as by one that was found finished at the start.
    if (building && StateOf(*building) == BuildState::BuildFinish)
      building->object->Get<Selectable>()->DealWithBuildingFinishMode();
  }
  // Also called when nothing could be placed or no answer came, so that the guide goes on.
  done();
}

}  // namespace game
