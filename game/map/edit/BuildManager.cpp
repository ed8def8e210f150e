/*
 * Turns touches into edits of the island and into field work. A new or picked-up building is
 * handed to the BuildEdit frame through SetSelect, and the frame decides what becomes of it. For
 * fields, the hold handlers run plot by plot: each changes the local records at once and queues a
 * request, and the release handlers pass the queues on through SendFieldWork. The sown crop is
 * remembered apart from its queue, because the queue may be sent and emptied in mid-stroke while
 * the release still has to count the sowing.
 */
#include "game/map/edit/BuildManager.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/plots/MapLockModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/player/warehouse/StashFullDialog.h"
#include "game/player/warehouse/StashModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/ProductModule.h"
#include "game/protocol/game/production.pb.h"
#include "game/rules/BuildRules.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shop/JumpStoreDialog.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/tasks/tutorial/SoftGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"

namespace game {
namespace {

// The tutorial's arrow goes on to the next plot.
void GuideOnFrom(Soil& soil, bool isCollect) {
  GuideModule& script = GameManager::GuideModule();
  NewGuideModule& guides = GameManager::NewGuideModule();
  const int guide = isCollect ? GuideTypeForHarvestNew : GuideTypeForSeedNew;
  if (script.IsInGuide()) script.UpdateSoilArrow(isCollect, &soil, false);
  // The new guide is asked whether it is running before EndGuide is called for it; afterwards the
  // arrow might no longer be moved on.
  if (guides.IsinNewGuide(guide)) script.NewGuideUpdateArrow(isCollect, &soil, false);
  guides.EndGuide(guide);
}

// A crop stands for its plot.
Selectable& BuildingOf(Selectable& touched) {
  const auto* plant = touched.object->Get<Plant>();
  // A crop without a plot stands for itself, so the result is always an object that exists.
  return plant && plant->soil ? *plant->soil->object->Get<Selectable>() : touched;
}

// A gesture passes over a plot more than once.
template <class Request>
void AddOnce(std::vector<Request>& requests, const Request& request) {
  // Requests are compared by unit id alone, and the first one wins: passing plot 17 twice leaves
  // one request. Sending empties the list, so this covers only what is still queued.
  const auto isSame = [&](const Request& other) { return other.uniqueunitid() == request.uniqueunitid(); };
  if (std::none_of(requests.begin(), requests.end(), isSame)) requests.push_back(request);
}

}  // namespace

// Defined here rather than in the header, where Soil is only declared, so that the members are
// built and destroyed with Soil and the request messages fully known.
BuildManager::BuildManager() = default;
BuildManager::~BuildManager() = default;

bool BuildManager::CheckIsNotMoveBuild(int unitId) {
  // Being an admin lifts only the rule for fixed units; roads and collections stay put for admins
  // too.
  return (BuildRules::IsFixed(unitId) && !Run::Get<GameManager>().GetIsAdmin()) ||
         BuildDataManager::IsTypeIsRoad(unitId) ||
         BuildDataManager::GetBuildTypeByUnitId(unitId) == BuildingType::Collection;
}

bool BuildManager::IsInEditMode() { return BuildEdit::Find(); }

bool BuildManager::IsFirstBuild() {
  const BuildEdit* frame = BuildEdit::Find();
  return frame && frame->IsFirstBuild();
}

// --- A new building ---

void BuildManager::StartBuilding(int unitId, BuildUseType use) {
  LogInfo("修建的房子UID {}", unitId);
  GameManager::SoftGuideModule().OnSoftGuideChange(SoftGuideType::Build, unitId);
  Place(unitId, Run::Get<Placement>().GetBuildInitPos(unitId, {}), use);
}

void BuildManager::BulkBuilding(int unitId, IVec3 center, BuildUseType use) {
  Place(unitId, Run::Get<Placement>().GetBuildInitPos(unitId, center), use);
}

void BuildManager::Place(int unitId, Vec3 position, BuildUseType use) {
  // The construction comes first, so no frame opens when it can't be made. If the frame then fails
  // to open, the construction is destroyed, or it would be left on the map with nobody holding it.
  Construction* construction = Construction::CreateBuildMode(unitId, position);
  if (!construction) return;
  BuildEdit* frame = BuildEdit::ShowBuildEdit(BuildEditType::FirstBuild);
  if (!frame) return construction->object->Destroy();
  Run::Get<CameraPerspective>().KeepInSight(construction->object->Position());
  frame->SetSelect(*construction->object->Get<Selectable>(), use);
}

// --- One that stands ---

bool BuildManager::CanPickUp(const Selectable& building) {
  // The answer that brings a new unit's id looks for it where it was put.
  return !IsFirstBuild() && building.UniqueID() != 0 && !CheckIsNotMoveBuild(building.UnitId()) &&
         building.object->Get<Construction>()->IsStanding();
}

void BuildManager::OnShortClick(Selectable& tapped) {
  Selectable& building = BuildingOf(tapped);
  // A tap needs an open frame and no running tutorial, while a long press can open the frame
  // itself.
  if (IsInEditMode() && !GameManager::GuideModule().IsInGuide() && CanPickUp(building)) PickUp(building);
}

void BuildManager::OnLongClick(Selectable& pressed) {
  Selectable& building = BuildingOf(pressed);
  if (!CanPickUp(building) || !GameManager::UIModule().IfInMainScene()) return;
  PickUp(building);
  building.object->Get<Buildable>()->SetOnDragMode(true);
}

void BuildManager::PickUp(Selectable& building) {
  BuildEdit* frame = BuildEdit::Find();
  if (!frame) frame = BuildEdit::ShowBuildEdit(BuildEditType::Single);
  // Without a frame the building hasn't been touched yet and keeps its cells.
  if (!frame) return;
  // The building held before is settled while this one still occupies its cells, so it can't be
  // set down on them. Only then are the cells freed, as SetSelect expects.
  frame->TmpConfirmBuildData();
  building.object->Get<Construction>()->LeaveCells();
  building.ShowBubbleFinishBtn(false);
  frame->SetSelect(building);
}

// --- The plot that was tapped ---

void BuildManager::SetClickSoil(Soil& soil) {
  // Releasing first keeps the glow to one plot at a time, and tapping the same plot again leaves
  // it glowing.
  ReleaseClickSoil();
  clickedSoil_ = &soil;
  soil.object->Get<Buildable>()->Performance().IsStartChangerColor(true);
}

void BuildManager::ReleaseClickSoil() {
  if (clickedSoil_) clickedSoil_->object->Get<Buildable>()->Performance().IsStartChangerColor(false);
  clickedSoil_ = nullptr;
}

Soil* BuildManager::GetClickSoil() const { return clickedSoil_; }

// --- Sowing ---

bool BuildManager::HasPlanted() const { return !planted_.empty(); }

void BuildManager::OnHoldPlant(Soil& soil) {
  // The server couldn't tell a plot without an id from others.
  if (plantingUnitId == 0 || soil.GetUid() == 0 || soil.plant) return;
  const std::vector<ItemConf>& cost = ItemInfo::GetItemCostList(plantingUnitId);
  NewPlayerData& player = GameManager::PlayerData();
  // Payment comes before any record, so a crop that can't be paid for leaves no trace. The shop is
  // told the shortfall against the first cost entry: with a price of 10 and 4 coins it is 6. A
  // crop without a cost list is sown free.
  if (!cost.empty() && !player.SubItems(cost))
    return JumpStoreDialog::ShowDialog(ShopItemType::Gold, cost.front().num - player.Coin());

  AddToOperateUnitList(soil.GetGridPos(), soil.GetUid(), plantingUnitId);
  Plant::SimpleSpawn(plantingUnitId, soil.GetUid(), Plant::GetCreateFinishTime(plantingUnitId), soil);
  GameManager::SoundModule().PlayClickBuildSound();
  soil.PlayPlantingParticle();
  GuideOnFrom(soil, false);
}

void BuildManager::AddToOperateUnitList(IVec3 cell, Uid uid, int itemId) {
  Run::Get<BuildDataManager>().AddPlant({.uid = uid, .unitId = itemId, .pos = cell});
  BuildTimeManager& production = GameManager::BuildTimeManager();
  // The request takes the product id of slot 0 before Make starts the new production there.
  // Nothing is charged here; OnHoldPlant has already taken the cost.
  AddOnce(planted_,
          ws::MakeProductReq(
              {.itemid = itemId, .uniqueunitid = uid, .productid = production.GetProductIdBySlotId(uid, 0)}));
  sown_ = itemId;
  production.Make(uid, itemId, 0);
}

void BuildManager::OnMouseReleasePlant() {
  // The crop is taken and cleared in one step, so a second release does nothing.
  const int crop = std::exchange(sown_, 0);
  if (crop == 0) return;
  if (crop == kWheat) Publish(PushUpdateTask{{TaskType::NewProduct}});
  SendFieldWork();
  GameManager::GuideModule().CountControl();
}

// --- Harvesting ---

void BuildManager::OnHoldHarvest(Soil& soil, bool checkStash) {
  if (!soil.plant || !soil.plant->CanHarvest(true)) return;
  // The multiple is read before AddToHarvestUnitList, which ends the production it belongs to.
  const int multiple = GameManager::BuildTimeManager().GetProductInfoMultipleBySlotId(soil.GetUid(), 0);
  // Room is asked for one more than the multiple: a multiple of 2 needs 3 free. The harvest stops
  // only if the dialog reports true as well.
  if (checkStash && !GameManager::StashModule().IsStashCanPlace(multiple + 1, StashType::Crop) &&
      StashFullDialog::ShowDialog(StashType::Crop))
    return;

  AddToHarvestUnitList(soil.GetUid());
  GameManager::productModule().AddProductReward(soil.plant->unitId, multiple, soil.object);
  soil.plant->HarvestServer();
  GameManager::SoundModule().PlayClickBuildSound();
  soil.PlayHarvestParticle();
  GuideOnFrom(soil, true);
}

void BuildManager::AddToHarvestUnitList(Uid uid) {
  BuildTimeManager& production = GameManager::BuildTimeManager();
  const ws::CollectProductReq request({.uniqueunitid = uid,
                                       .productid = production.GetProductIdBySlotId(uid, 0),
                                       .multiple = production.GetProductInfoMultipleBySlotId(uid, 0)});
  // The request already holds the product id and the multiple, which must be read before Collect.
  AddOnce(harvested_, request);
  // The registry forgets the crop with its production.
  production.Collect(uid, request.productid());
}

void BuildManager::OnMouseReleaseHarvest() {
  if (harvested_.empty()) return;
  SendFieldWork();
  GameManager::GuideModule().CountControl();
}

// --- Without a finger ---

void BuildManager::PlantByNpc(Soil& soil, int itemId) {
  // Takes the same path as a finger, so the crop is paid for and the same plots are refused. After
  // a refusal sown_ is still 0, and the release sends nothing.
  plantingUnitId = itemId;
  OnHoldPlant(soil);
  OnMouseReleasePlant();
}

void BuildManager::HarvestByNpc(Soil& soil) {
  OnHoldHarvest(soil, false);
  OnMouseReleaseHarvest();
}

void BuildManager::SendFieldWork() {
  ProductModule& requests = GameManager::productModule();
  // Each exchange empties its queue before the sender runs, so no request goes out twice. Either
  // list may be empty, as after a stroke that only harvested.
  requests.SendPlantProductList(std::exchange(planted_, {}), ProductType::Plant);
  requests.SendCollectProductList(std::exchange(harvested_, {}), ProductType::Plant);
}

}  // namespace game
