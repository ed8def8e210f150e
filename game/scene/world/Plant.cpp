/*
 * Runs a crop from sowing to harvest. On the player's own island its time comes from the
 * production slot with the plot's uid, on a visited one from a value kept in the plant. Create
 * ties plant and soil to each other, and both ways of spawning then refresh the state. A refresh
 * derives the stage from the seconds left, redraws on a change and sets a timer for the next
 * stage. Harvesting cuts the tie to the soil before the object is destroyed.
 */
#include "game/scene/world/Plant.h"

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "game/art/ModelView.h"
#include "game/events/BuffModule.h"
#include "game/map/BuildDataManager.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/fields/HarvestDialog.h"
#include "game/scene/Selectable.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/CropStealingModule.h"
#include "game/social/cropsteal/CropStealingBubbles.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

void Plant::Spawn(Uid plot) {
  auto& map = Run::Get<BuildDataManager>();
  const SowedPlantData* record = map.GetSowedPlant(plot);
  if (!record) return;
  const Construction* construction = map.GetConstruction(plot);
  Soil* soil = construction ? construction->object->Get<Soil>() : nullptr;
  if (!soil) return LogError("soilConstruction is null");
  Create(record->unitId, plot, *soil)->RefreshPlantState();
}

Plant* Plant::SimpleSpawn(int itemId, Uid plot, int64_t finishTime, Soil& soil) {
  Plant* plant = Create(itemId, plot, soil);
  // On a visited island this call supplies the finish time, so it has to follow Create directly:
  // until then the plant has no time to derive a stage from.
  plant->RefreshFinishTimeAndState(finishTime, false, true);
  return plant;
}

Plant* Plant::Create(int itemId, Uid plot, Soil& soil) {
  Object* object = Object::Create(ItemInfo::GetItemNameById(itemId), soil.object);
  object->SetLocalPosition(Vec3(0));
  object->SetLocalRotation(Quat(1, 0, 0, 0));
  auto* plant = object->Add<Plant>();
  plant->unitId = itemId;
  plant->uid = plot;
  plant->island = soil.object->Get<Craftable>()->island;
  plant->soil = &soil;
  soil.plant = plant;
  object->Add<BuildInfo>(*soil.object->Get<BuildInfo>());
  object->Add<ModelView>();
  object->Add<BoxCollider>(Vec3(1.8f, 1, 1.8f), Vec3(0, 0.5f, 0));
  object->Add<Selectable>();
  object->Add<Buildable>();
  // Comes last because it reads the item, the soil and the stage, and needs the ModelView and
  // Selectable added above.
  plant->ShowStage();
  return plant;
}

Plant* Plant::On(Uid plot) {
  const Construction* there = ValueOr(Run::Get<BuildDataManager>().constructions, plot);
  const Soil* soil = there ? there->object->Get<Soil>() : nullptr;
  return soil ? soil->plant.Get() : nullptr;
}

int64_t Plant::GetCreateFinishTime(int itemId) {
  return DateUtil::NewDate() + GameManager::BuffModule().GetItemProductTime(itemId);
}

// --- Growing ---

const ProductSlot* Plant::Slot() const {
  const UserProduct* product =
      island == OnIsland::Own ? GameManager::BuildTimeManager().GetProduct(uid) : nullptr;
  const ProductSlot* slot = product ? product->Number(0) : nullptr;
  // A slot that holds another item isn't this plant's, so callers must expect null even on the
  // player's own island.
  return slot && slot->itemId == unitId ? slot : nullptr;
}

int64_t Plant::FinishTime() const {
  const ProductSlot* slot = Slot();
  return slot ? slot->finishTime : visitedFinishTime_;
}

int Plant::GetAccelerateTime() const {
  const ProductSlot* slot = Slot();
  return slot ? slot->buffTime : 0;
}

// The player's workers help on the player's island only.
float Plant::RemainingSeconds() const {
  const ProductSlot* slot = Slot();
  return slot ? GameManager::BuildTimeManager().RemainingSeconds(*slot)
              : float(visitedFinishTime_ - DateUtil::NewDate());
}

void Plant::FollowSlot() {
  if (!Slot()) return;  // it is being harvested
  BubblePlanting::ShowPlantTime(*this, true, false);
  RefreshPlantState();
}

// Whole seconds count, so less than one second left is already ripe. Of 90 seconds, 61 left means
// 29 have passed, which is still Seed; with 59 left it is Growing.
GrowthStage Plant::GetGrowthState() const {
  const int remaining = static_cast<int>(RemainingSeconds());
  if (remaining < 1) return GrowthStage::Finished;
  const float total = float(GameManager::BuffModule().GetItemProductTime(unitId));
  return (total - float(remaining)) / total * 3 < 1 ? GrowthStage::Seed : GrowthStage::Growing;
}

void Plant::ShowStage() {
  Draw(*object->Get<ModelView>());
  // The cast relies on BuildState listing the growth stages in the same order as GrowthStage, one
  // number higher.
  object->Get<Selectable>()->SetIsBuildingState(BuildState(int(stage_) + 1));
}

void Plant::Draw(ModelView& figure) const {
  const IVec3 cell = soil->GetGridPos();
  // The number comes from the cell alone, so it stays the same through all stages while neighbours
  // differ: cell (3, 4) gives 11, and the next one along x gives 12.
  figure.Show(fmt::format("{}/{}", ItemInfo::GetItemNameById(unitId), int(stage_)), cell.x + cell.z * 2);
}

void Plant::UpdatePlantPrefab(int itemId) {
  // The slot must change while unitId still names the old crop. Slot() compares the two, so with
  // unitId set first it would return null and the slot would keep the old item.
  if (Slot()) GameManager::BuildTimeManager().SetCrop(uid, itemId);
  if (SowedPlantData* record =
          island == OnIsland::Own ? Run::Get<BuildDataManager>().GetSowedPlant(uid) : nullptr)
    record->unitId = itemId;
  unitId = itemId;
  ShowStage();
}

void Plant::SetGrowStage(GrowthStage stage) {
  // Refreshes come often; without a change of stage nothing is redrawn and no particles or
  // messages are started again.
  if (std::exchange(stage_, stage) == stage) return;
  ShowStage();
  soil->PlayMellowParticle(stage == GrowthStage::Finished);
  if (stage == GrowthStage::Finished && island == OnIsland::Own)
    GameManager::CropStealingModule().PushPlantHarvestRefreshSelfSceneOtherNpcStealState(uid);
}

void Plant::RefreshPlantState() {
  SetGrowStage(GetGrowthState());
  // Refreshes also come from taps and changed times, so the pending timer goes first; otherwise
  // timers would pile up.
  CancelInvokes();
  if (stage_ == GrowthStage::Finished) return GameManager::BuildTimeManager().CheckSoilHarvestPlantAnim();
  // The crop looks different when it is a third older, and when it is ripe.
  const float third = float(GameManager::BuffModule().GetItemProductTime(unitId)) / 3;
  const float left = RemainingSeconds();
  // Of 90 seconds with 80 left, the seed waits 80 - 60 = 20 seconds, and a growing crop with 40
  // left waits all 40. The extra 0.1 puts the refresh just past the boundary, where the new stage
  // already holds.
  Invoke(std::max(stage_ == GrowthStage::Seed ? left - 2 * third : left, 0.f) + 0.1f,
         [this] { RefreshPlantState(); });
}

bool Plant::CanHarvest(bool refresh) {
  if (refresh) RefreshPlantState();
  return stage_ == GrowthStage::Finished;
}

void Plant::RefreshFinishTimeAndState(int64_t finishTime, bool isOn, bool isUpdateShow) {
  if (island == OnIsland::Visited)
    visitedFinishTime_ = finishTime;
  else if (Slot())
    GameManager::BuildTimeManager().SetCropTime(uid, finishTime);
  // The new time has to be stored before this, as the bubble and the refresh are both given the
  // plant and work from its current time.
  BubblePlanting::ShowPlantTime(*this, isOn, isUpdateShow);
  RefreshPlantState();
}

void Plant::HarvestServer() {
  if (soil) {
    // The leaping figure needs the soil as its parent and the crop's present stage, so it is made
    // before the tie is cut. If the soil is already gone, only the object is destroyed and the
    // records stay untouched.
    Leap();
    soil->PlayMellowParticle(false);
    soil->plant = nullptr;
  }
  if (soil && island == OnIsland::Own) {
    Run::Get<BuildDataManager>().RemovePlant(uid);
    GameManager::CropStealingModule().DealWithHoldHarvestForOtherNpcData(uid);
  }
  object->Destroy();
}

void Plant::Leap() const {
  constexpr float kSeconds = 0.1f, kHigh = 1;
  // A separate figure under the soil, since the plant's own object is destroyed right after. It
  // removes itself when the shrinking ends, at the same moment as the rise.
  Object* plucked = Object::Create("Plucked", soil->object);
  Draw(*plucked->Add<ModelView>());
  Tween::Move(plucked, {0, kHigh, 0}, kSeconds);
  Tween::Scale(plucked, 0.3f, kSeconds, {.onComplete = [plucked] { plucked->Destroy(); }});
}

void Plant::PlaySeedAnimation() {
  // Only the height grows, from a tenth to full, as width and depth are 1 from the start.
  object->SetLocalScale({1, 0.1f, 1});
  Tween::Scale(object, 1, 0.5f, {.ease = Ease::InOutBack});
}

// --- Taps ---

void Plant::ShowPlantInfo() {
  // The stage may be out of date until the timer fires, so it is worked out anew before choosing
  // between countdown and harvest dialog.
  RefreshPlantState();
  if (stage_ != GrowthStage::Finished) return BubblePlanting::ShowPlantTime(*this, true, true);
  if (!GameManager::UIModule().IfPlantUIFrame()) return;
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Collect, 0);
  HarvestDialog::ShowFrame(*soil);
}

void Plant::CropStealingNpcDispatch() {
  // The order decides which message wins, and the stage is refreshed only when no thief is in
  // sight and the plot passes its check.
  if (GameManager::CropStealingModule().ThiefInSight())  // which a finger has just missed
    Toast("cropStealing_toast_chase");
  else if (!GameManager::CropStealingModule().CheckPlantOnClickEvent(uid))
    Toast("cropStealing_toast_steal");
  else if (!CanHarvest(true))
    Toast("cropStealing_toast_not_harvest");
  else
    BubbleCropStealDispatch::SetDispatchNpcData(*this);
}

}  // namespace game
