/*
 * Turns the player's gestures on the map into building and field work. A new building from Place
 * and a standing one from PickUp both end up as the selection of the one BuildEdit frame, while
 * buildType keeps the two apart: during FirstBuild, taps on other buildings are ignored. Sowing
 * and harvesting take effect locally on each plot as the gesture passes over it and queue a
 * request in planted_ or harvested_. Releasing the gesture sets buildType back to NormalBuild and
 * hands the queues to ProductModule through SendFieldWork.
 */
#include "game/map/BuildManager.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/home/BuildPerformance.h"
#include "game/home/Buildable.h"
#include "game/home/CameraPerspective.h"
#include "game/home/Construction.h"
#include "game/home/Plant.h"
#include "game/home/Selectable.h"
#include "game/home/Soil.h"
#include "game/home/TheUI.h"
#include "game/map/BuildDataManager.h"
#include "game/map/BuildEdit.h"
#include "game/map/MapLockModule.h"
#include "game/map/MapManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/player/ItemInfo.h"
#include "game/player/NewPlayerData.h"
#include "game/player/StashFullDialog.h"
#include "game/player/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/protocol/game/production.pb.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/tasks/GuideModule.h"
#include "game/tasks/NewGuideModule.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/SoftGuideModule.h"
#include "game/ui/SoundModule.h"
#include "game/ui/UIModule.h"

namespace game {
namespace {

// Harbours, posts and other places that the island is laid out around.
constexpr int kNotMovedBuilds[] = {6405, 12505, 12405, 12605, 12705,  6305, 2305,
                                   2405, 12905, 14705, 27805, 303105, 12805};
constexpr int kHarvestGuide = 201, kSeedGuide = 202;

BuildEdit* EditFrame() { return GameManager::UIModule().FindFrame<BuildEdit>(); }

// A gesture passes over a plot more than once.
template <class Request>
void AddOnce(std::vector<Request>& requests, const Request& request) {
  // Only the plot is compared, not the item: the first request queued for a plot stays and a later
  // one for it is dropped.
  const auto isSame = [&](const Request& other) { return other.uniqueunitid() == request.uniqueunitid(); };
  if (std::none_of(requests.begin(), requests.end(), isSame)) requests.push_back(request);
}

}  // namespace

BuildManager::BuildManager() = default;
BuildManager::~BuildManager() = default;

bool BuildManager::CheckIsNotMoveBuild(int unitId) {
  const bool isFixed =
      std::find(std::begin(kNotMovedBuilds), std::end(kNotMovedBuilds), unitId) != std::end(kNotMovedBuilds);
  // Being an admin lifts the ban for the listed ids only. 6405 is refused to a player and allowed
  // to an admin, while a road is refused to both.
  return (isFixed && !Run::Get<GameManager>().GetIsAdmin()) || BuildDataManager::IsTypeIsRoad(unitId);
}

// --- A new building ---

void BuildManager::StartBuilding(int unitId, BuildUseType use) {
  LogInfo("修建的房子UID {}", unitId);
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Build, unitId);
  Place(unitId, Run::Get<Placement>().GetBuildInitPos(unitId, {}), use, false);
}

void BuildManager::BulkBuilding(int unitId, IVec3 center, BuildUseType use) {
  Place(unitId, Run::Get<Placement>().GetBuildInitPos(unitId, center), use, true);
}

void BuildManager::Place(int unitId, Vec3 position, BuildUseType use, bool bulk) {
  // OnShortClick and OnLongClick turn taps away until this is NormalBuild again.
  buildType = BuildType::FirstBuild;
  Construction* construction = Construction::CreateBuildMode(unitId, position);
  if (!construction) return;
  auto* buildable = construction->object->Get<Buildable>();
  buildable->StartBuild();
  buildable->FindAutoPosition(position);
  // Comes after FindAutoPosition, so that the camera looks at where the building ended up and not
  // at where it was created.
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(*construction->object);

  BuildEdit* frame = EditFrame();
  if (!frame) frame = BuildEdit::ShowBuildEdit(use);
  if (!frame) return;
  // A frame that was already open did not get `use` from ShowBuildEdit. Bulk placing therefore
  // writes it here, while StartBuilding leaves an open frame's takeInType as it is.
  if (bulk) frame->takeInType = use;
  frame->SetSelect(construction->object->Get<Selectable>());
  frame->ShowCostItemInfo(use == BuildUseType::Normal);
  frame->Move();
  Run::Get<TheUI>().AdvertisingMode(true);
}

// --- One that stands ---

void BuildManager::OnShortClick(Selectable& tapped) {
  BuildEdit* frame = EditFrame();
  // A short tap only moves the selection from one building to another: without an open edit frame
  // it does nothing here, and neither does a tap on the building already selected.
  if (GameManager::GuideModule().IsInGuide() || buildType == BuildType::FirstBuild || !frame ||
      frame->selectObject.Get() == &tapped || CheckIsNotMoveBuild(tapped.UnitId()))
    return;
  // The one that is held is put down first.
  if (frame->selectObject && frame->IsBuildingChange())
    frame->Build(true);
  else
    frame->RestBuildEditData();
  // Good for one pick-up: PickUp reads the flag and sets it back to true, so switching buildings
  // skips ShowAni and the next long press plays it again.
  animates_ = false;
  OnLongClick(tapped);
}

void BuildManager::OnLongClick(Selectable& pressed) {
  const auto* plant = pressed.object->Get<Plant>();
  // A crop stands for the plot it grows on, so pressing the crop lifts the soil. All checks below
  // are made on the soil's building.
  Selectable& building = plant && plant->soil ? *plant->soil->object->Get<Selectable>() : pressed;
  auto* buildable = building.object->Get<Buildable>();
  const UIModule& ui = GameManager::UIModule();
  // Any open frame blocks the pick-up except BuildEdit itself, which has to stay open while the
  // player goes from one building to the next.
  if (!buildable || buildType != BuildType::NormalBuild || CheckIsNotMoveBuild(building.UnitId()) ||
      !ui.IfInMainScene() || (ui.HasFrameOpen() && !EditFrame()))
    return;
  // Has to be noted while the building still stands in its old place, before PickUp lets it be
  // dragged.
  buildable->SetRestorePositionAndRotate();
  PickUp(building);
}

void BuildManager::PickUp(Selectable& building) {
  const Craftable& unit = building.Craft();
  // True marks cells as free. The building gives up its own cells first, or it would be in its own
  // way when put back down where it overlaps its old place.
  GameManager::MapLockModule().buildCells.Set(Placement::GetCells(unit.unitId, unit.Cell(), unit.Dir()),
                                              true);
  BuildEdit* frame = EditFrame();
  if (!frame) frame = BuildEdit::ShowBuildEdit(BuildUseType::Normal);
  if (!frame) return;
  building.ShowBubbleFinishBtn(false);
  GameManager::UserResourceManager().RemoveConstructionAsset(unit.Cell());
  frame->SetSelect(&building);
  frame->ShowCostItemInfo(false);
  frame->MultiModeShow();
  if (std::exchange(animates_, true)) frame->ShowAni();
  frame->Move();
  building.object->Get<Buildable>()->SetOnDragMode(true);
}

// --- The plot that was tapped ---

void BuildManager::SetClickSoil(Soil& soil) {
  // Drops the highlight of the earlier plot first, so that at most one plot has it.
  ReleaseClickSoil();
  clickedSoil_ = &soil;
  soil.object->Get<Buildable>()->Performance().IsStartChangerColor(true);
}

void BuildManager::ReleaseClickSoil() {
  if (clickedSoil_) clickedSoil_->object->Get<Buildable>()->Performance().IsStartChangerColor(false);
  clickedSoil_ = nullptr;
}

Soil* BuildManager::GetClickSoil() const { return clickedSoil_; }

bool BuildManager::IfCanPlant(Soil& soil) {
  // Not a mere question: a yes also ends the highlight. With plot A tapped, B is refused and A
  // stays highlighted; asking for A clears it, and after that B is accepted too.
  if (clickedSoil_ && clickedSoil_ != &soil) return false;
  ReleaseClickSoil();
  return true;
}

// --- Sowing ---

bool BuildManager::HasPlanted() const { return !planted_.empty(); }

void BuildManager::OnHoldPlant(Soil& soil) {
  if (plantingUnitId == 0 || !IfCanPlant(soil) || soil.plant) return;
  const std::vector<ItemConf>& cost = ItemInfo::GetItemCostList(plantingUnitId);
  NewPlayerData& player = GameManager::PlayerData();
  // The price is paid before anything is sown, and an empty cost list sows for free. When payment
  // fails, the dialog gets the shortfall: a price of 30 with 12 coins in hand asks for 18.
  if (!cost.empty() && !player.SubItems(cost))
    return JumpStoreDialog::ShowDialog(ShopItemType::Gold, cost.front().num - player.Coin());

  // Worked out once and given to both the stored data and the spawned plant, so that the two can't
  // disagree.
  const int64_t finishTime = Plant::GetCreateFinishTime(plantingUnitId);
  Run::Get<BuildDataManager>().AddPlant(
      {.uid = soil.GetUid(), .unitId = plantingUnitId, .pos = soil.GetGridPos(), .finishTime = finishTime});
  Plant::SimpleSpawn(plantingUnitId, soil.GetUid(), finishTime, soil);
  GameManager::SoundModule().PlayClickBuildSound();
  soil.PlayPlantingParticle();
  GameManager::GuideModule().UpdateSoilArrow();
  GameManager::NewGuideModule().EndGuide(kSeedGuide);

  ws::MakeProductReq request;
  request.set_itemid(plantingUnitId);
  request.set_uniqueunitid(soil.GetUid());
  request.set_productid(GameManager::BuildTimeManager().GetProductIdBySlotId(soil.GetUid(), 0));
  AddOnce(planted_, request);
  GameManager::BuildTimeManager().Make(soil.GetUid(), plantingUnitId, 0);
}

void BuildManager::OnMouseReleasePlant() {
  // Set before the early return, so that a gesture which sowed nothing also ends the mode.
  buildType = BuildType::NormalBuild;
  if (planted_.empty()) return;
  // Has to come before SendFieldWork, which empties planted_ and would leave no front to read. The
  // first request speaks for the whole gesture.
  if (planted_.front().itemid() == kWheat) Publish(PushUpdateTask{{TaskType::NewProduct}});
  SendFieldWork();
  GameManager::GuideModule().CountControl();
}

// --- Harvesting ---

bool BuildManager::HasHarvested() const { return !harvested_.empty(); }

void BuildManager::OnHoldHarvest(Soil& soil, bool checkStash) {
  if (!IfCanPlant(soil) || !soil.plant || !soil.plant->CanHarvest(true)) return;
  BuildTimeManager& production = GameManager::BuildTimeManager();
  const int multiple = production.GetProductInfoMultipleBySlotId(soil.GetUid(), 0);
  // The harvest needs room for multiple + 1 crops: 1 for a multiple of 0, 3 for a multiple of 2.
  // Without room it stops only if the dialog really opens; otherwise it goes on.
  if (checkStash && !GameManager::StashModule().IsStashCanPlace(multiple + 1, StashType::Crop) &&
      StashFullDialog::ShowDialog(StashType::Crop))
    return;

  // The registry forgets the crop with its production.
  ws::CollectProductReq request;
  request.set_uniqueunitid(soil.GetUid());
  request.set_multiple(multiple);
  request.set_productid(production.GetProductIdBySlotId(soil.GetUid(), 0));
  AddOnce(harvested_, request);
  production.Collect(soil.GetUid(), request.productid());

  GameManager::productModule().AddProductReward(soil.plant->unitId, multiple, soil.object);
  soil.plant->HarvestServer();
  GameManager::SoundModule().PlayClickBuildSound();
  soil.PlayHarvestParticle();
  GameManager::GuideModule().UpdateSoilArrow();
  GameManager::NewGuideModule().EndGuide(kHarvestGuide);
}

void BuildManager::OnMouseReleaseHarvest() {
  buildType = BuildType::NormalBuild;
  if (harvested_.empty()) return;
  SendFieldWork();
  GameManager::GuideModule().CountControl();
  Publish(PushUpdateTask{{TaskType::NewProductComplete}});
}

bool BuildManager::SendFieldWork() {
  // Asked before the exchanges below leave both queues empty. A second call in a row therefore
  // returns false and can't send the same work twice.
  const bool hasWorked = HasPlanted() || HasHarvested();
  ProductModule& requests = GameManager::productModule();
  requests.SendPlantProductList(std::exchange(planted_, {}), ProductType::Plant);
  requests.SendCollectProductList(std::exchange(harvested_, {}), ProductType::Plant);
  return hasWorked;
}

}  // namespace game
