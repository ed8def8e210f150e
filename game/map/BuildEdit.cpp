/*
 * Lets the player place, move, turn, sell or store one selected building at a time. BuildManager
 * holds the two modes, first or normal build and single or multi edit, and hands the selection
 * over. Confirming goes through Build, which either pays for a new unit and requests it or reports
 * a move of an existing one. A held building has its cells free: PutDown takes them again, while
 * selling and storing destroy the object. The selection is then cleared, and BuildHide closes the
 * frame or goes back to the multi view.
 */
#include "game/map/BuildEdit.h"

#include "engine/anim/Tween.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/config/LanguageHelper.h"
#include "game/home/BubbleModule.h"
#include "game/home/Buildable.h"
#include "game/home/Construction.h"
#include "game/home/Selectable.h"
#include "game/home/Soil.h"
#include "game/home/TheCamera.h"
#include "game/home/TheUI.h"
#include "game/map/BuildDataManager.h"
#include "game/map/BuildDataModule.h"
#include "game/map/MapLockModule.h"
#include "game/map/MapManager.h"
#include "game/map/Placement.h"
#include "game/map/SellDecorationDialog.h"
#include "game/map/UserResourceManager.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemArt.h"
#include "game/player/ItemIds.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/tasks/GuideModule.h"
#include "game/tasks/NewGuideModule.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/ui/EventTipMessage.h"
#include "game/ui/UIModule.h"

namespace game {

VIEW(BuildEdit, UIFrame, "Edit/BuildEdit")

namespace {

BuildManager& Input() { return Run::Get<BuildManager>(); }
bool IsFirstBuild() { return Input().buildType == BuildType::FirstBuild; }
bool IsGarnish(int unitId) { return BuildDataManager::GetBuildTypeByUnitId(unitId) == BuildingType::Garnish; }

// Works on the whole footprint, so the cell and direction must be those at which the building
// stands; with others the wrong cells would be marked.
void SetCellsFree(int unitId, IVec3 cell, int dir, bool free) {
  GameManager::MapLockModule().buildCells.Set(Placement::GetCells(unitId, cell, dir), free);
}

}  // namespace

// --- The frame ---

BuildEdit* BuildEdit::ShowBuildEdit(BuildUseType use) {
  return GameManager::UIModule().ShowUIFrame<BuildEdit>(use);
}

void BuildEdit::Awake() {
  cancelButton->onClick.Add([this] { Cancel(); });
  rotateButton->onClick.Add([this] { Rotate(); });
  confirmButton->onClick.Add([this] { Confirm(); });
  returnButton->onClick.Add([this] { ExitBuildEdit(); });
  cellButton->onClick.Add([this] { Sell(); });
  takeInButton->onClick.Add([this] { TakeIn(); });
  // The counterpart of HandleFirstBuild, which switches the button off after a plot was placed.
  subscriptions_ += Subscribe<RefreshBuildEidtConfimBtn>(
      [this](const RefreshBuildEidtConfimBtn&) { confirmButton->interactable = true; });
}

void BuildEdit::ShowStart() {
  UIFrame::ShowStart();
  // When the frame is shown without a context, takeInType keeps the value it had.
  if (const auto* use = Context<BuildUseType>()) takeInType = *use;
  editModeTag->Set(LanguageHelper::Text("building_edit_mode"));
  FirebaseAnalyticsUtil::LogEditModeClickEvent(int(Input().buildEditType), true);
  // The tutorial wants the building just there.
  const bool free = !GameManager::GuideModule().IsInGuide();
  rotateButton->interactable = cancelButton->interactable = free;
  MultiModeShow();
  GameManager::BubbleModule().DisableAllBuildingBubbleObject();
  Publish(BuildStart{true});
}

void BuildEdit::CloseStart() {
  UIFrame::CloseStart();
  // Whatever is still held is undone on closing. After a confirmed build the selection is already
  // null, and this does nothing.
  RestBuildEditData();
  GameManager::BubbleModule().RecoverAllBuildingBubbleObject();
  Input().ReleaseClickSoil();
  Publish(BuildStart{false});
}

void BuildEdit::Update() {
  decorScoreText->Set(std::to_string(GameManager::UserResourceManager().GetDecorScore()));
}

void BuildEdit::MultiModeShow() {
  const bool isMulti = Input().buildEditType == BuildEditType::Multi, hasSelection = bool(selectObject);
  editModeTag->object->SetActive(!IsFirstBuild());
  // This condition and the one for the return button are opposites, so exactly one of the two is
  // shown. Hide later reads from this panel whether a selection was on show.
  buildEditSingle->SetActive(!isMulti || hasSelection);
  returnButton->object->SetActive(isMulti && !hasSelection);
}

void BuildEdit::ShowAni() {
  Box* tag = Box::Of(editModeTag->object);
  // Read before the tag is shifted, because the tween has to end here: a tag at height 40 starts
  // at 240 and comes back to 40.
  const Vec2 place = tag->Position();
  tag->SetPosition(place + Vec2(0, 200));
  Tween::To<&Box::Position, &Box::SetPosition>(tag, place, 0.5f, {.ease = Ease::InOutSine});
  if (IsFirstBuild())
    Run::Get<TheUI>().AdvertisingMode(true);
  else
    Run::Get<TheUI>().EditModeShow(true);
}

void BuildEdit::ShowCostItemInfo(bool on) {
  const int unitId = selectObject ? selectObject->UnitId() : 0;
  // The price depends on which copy it would be, so the number is determined first.
  const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
  const std::vector<ItemConf>& costs = BuildingInfo::GetBuildCostById(unitId, number);
  // The first cost decides for the whole panel: if its amount is 0, a second one isn't shown
  // either.
  costContent->SetActive(on && !costs.empty() && costs.front().num > 0);
  for (size_t i = 0; i < costIcon.size(); ++i) {
    // Slots without a cost are hidden, since they may still show the previous unit. Costs beyond
    // the two slots don't appear.
    const bool has = i < costs.size();
    costIcon[i]->object->SetActive(has);
    costNumber[i]->object->SetActive(has);
    if (!has) continue;
    costIcon[i]->sprite = ItemArt::GetItemSprite(costs[i].id);
    costNumber[i]->Set(std::to_string(costs[i].num));
  }
}

// --- The selection ---

void BuildEdit::SetSelect(Selectable* building) {
  selectObject = building;
  if (!building) return;
  // A new decoration isn't on the island yet, so it can be neither sold nor stored; Cancel is the
  // way to be rid of it.
  const bool canLeave = IsGarnish(building->UnitId()) && !IsFirstBuild();
  cellButton->object->SetActive(canLeave);
  takeInButton->object->SetActive(canLeave);
}

void BuildEdit::Move() {
  if (selectObject) {
    auto* buildable = selectObject->object->Get<Buildable>();
    // The old place has to be saved before FindAutoPosition may shift the building, or
    // RestorePositionAndRotate would bring it back to the wrong one.
    buildable->SetRestorePositionAndRotate();
    buildable->StartBuild();
    buildable->FindAutoPosition(selectObject->object->Position());
  }
  // From now on Confirm builds; without this it would just hide the frame.
  moveMode_ = true;
}

void BuildEdit::Rotate() {
  if (!selectObject) return;
  selectObject->object->Get<Buildable>()->RotateManually();
  moveMode_ = true;
}

// Needs a selection. A building without a record counts as changed.
bool BuildEdit::IsBuildingChange() const {
  const Craftable& unit = selectObject->Craft();
  const BuiltConstructionData* record = Run::Get<BuildDataManager>().GetBuiltConstructionData(unit.uid);
  return !record || record->pos != unit.Cell() || record->dir != unit.Dir();
}

void BuildEdit::PutDown() {
  const Craftable& unit = selectObject->Craft();
  selectObject->object->Get<Buildable>()->FinishBuild();
  // Takes the cells where the building is now, so any restoring has to be done before PutDown is
  // called.
  SetCellsFree(unit.unitId, unit.Cell(), unit.Dir(), false);
  GameManager::UserResourceManager().AddToConstructionAssets(unit.Cell(), *selectObject->object, unit.unitId);
}

void BuildEdit::RestBuildEditData() {
  if (!selectObject) return;
  auto* buildable = selectObject->object->Get<Buildable>();
  if (IsFirstBuild()) {
    // A new building never took any cells, so it is destroyed without PutDown.
    buildable->FinishBuild();
    selectObject->object->Destroy();
  } else {
    buildable->RestorePositionAndRotate();
    PutDown();
  }
  selectObject = nullptr;
}

// --- Confirming ---

void BuildEdit::Confirm() {
  if (moveMode_)
    Build(Input().buildEditType == BuildEditType::Multi);
  else
    Hide(false);
}

void BuildEdit::Build(bool automatic) {
  if (!selectObject) return;
  if (!selectObject->object->Get<Buildable>()->CheckIfCanBuild()) {
    // An automatic build that doesn't fit is undone at once. Otherwise the building stays held,
    // and the player can try another place.
    if (automatic) RestBuildEditData();
    return EventTipMessage::ShowTipMessage(LanguageHelper::Text("building_cant_build_toast"));
  }
  if (IsFirstBuild())
    HandleFirstBuild();
  else
    HandleNormalBuild(automatic);
}

void BuildEdit::HandleFirstBuild() {
  const Craftable& unit = selectObject->Craft();
  // Copied, because both are still needed after selectObject is cleared.
  const int unitId = unit.unitId;
  const IVec3 cell = unit.Cell();
  NewPlayerData& player = GameManager::PlayerData();
  const bool isPaid = takeInType == BuildUseType::Normal;
  if (isPaid) {
    // Asked before PutDown registers the new unit, so that the check and the payment use the price
    // of the same copy. Each refusal below leaves the building held and nothing paid.
    const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
    if (!BuildingInfo::IsCoinEnough(unitId, number)) return;
    if (!BuildingInfo::CheckGarnishActivityTime(unitId))
      return EventTipMessage::ShowTipMessage(LanguageHelper::Text("festival_special"));
    player.SubItems(BuildingInfo::GetBuildCostById(unitId, number));
  } else {
    player.RemoveBuildTakeInNum(unitId);
  }
  // The next plot has to wait until this one has its id.
  if (unitId == kPlowland) confirmButton->interactable = false;

  GameManager::BuildDataModule().BuildUnit(unitId, cell, unit.Dir());
  PutDown();
  selectObject->object->Get<Buildable>()->OnBuilding();
  selectObject = nullptr;
  GameManager::NewGuideModule().OnBuildingPlaced(unitId);
  // Looks at the price of the first copy, not of the one just placed: if the first is free, the
  // task is updated for later copies too, even when those cost something.
  const std::vector<ItemConf>& costs = BuildingInfo::GetBuildCostById(unitId, 1);
  if (costs.empty() || costs.front().num == 0) Publish(PushUpdateTask{{TaskType::NewBuild}});

  // When another copy follows, the frame stays open and buildType stays FirstBuild, so the next
  // confirmation comes through here again.
  if (CheckBulkBuilding(unitId, cell)) return;
  Run::Get<TheUI>().AdvertisingMode(false);
  BuildHide(true, false);
}

bool BuildEdit::CheckBulkBuilding(int unitId, IVec3 cell) {
  const UserResourceManager& units = GameManager::UserResourceManager();
  if (unitId == kPlowland) {
    // Plots counted by GetUnlockAreaBuildNum don't use up the level's allowance: 7 plots less 2
    // make 5, and with an allowance of 5 no further one is offered.
    const int count = units.GetBuildNum(unitId) - units.GetUnlockAreaBuildNum(unitId);
    if (units.IsBuildExceedsNumLimit(unitId) || GameManager::GuideModule().IsInGuide() ||
        BuildingInfo::IsTillAndFactoryExceedsNumLimit(unitId, false) ||
        count >= BuildingInfo::GetBuildNumberForLevel(unitId))
      return false;
    Input().BulkBuilding(unitId, cell, BuildUseType::Normal);
    return true;
  }
  if (!IsGarnish(unitId)) return false;
  const bool hasMore = GameManager::PlayerData().GetBuildTakeInNum(unitId) > 0;
  // Who has used up their store isn't asked to pay for the next one.
  if (!hasMore && (takeInType == BuildUseType::TakeIn || !BuildingInfo::CheckGarnishActivityTime(unitId)))
    return false;
  // Stored copies go first: if one is left, the next is taken from the store even when this one
  // was paid for.
  Input().BulkBuilding(unitId, cell, hasMore ? BuildUseType::TakeIn : BuildUseType::Normal);
  return true;
}

void BuildEdit::HandleNormalBuild(bool automatic) {
  const Craftable& unit = selectObject->Craft();
  auto& map = Run::Get<BuildDataManager>();
  BuiltConstructionData* record = map.GetBuiltConstructionData(unit.uid);
  // The server hasn't told its id: something went wrong between us.
  if (!record) return GameManager::BuildDataModule().GetUserAssetRespData();
  if (IsBuildingChange()) {
    // The record changes along with the request, without waiting for a reply. A building put down
    // where it stood sends nothing.
    map.UpdateMapInfo(unit.uid, unit.Cell(), unit.Dir());
    GameManager::BuildDataModule().UpdateUnit(unit.uid, unit.unitId, unit.Cell(), unit.Dir(),
                                              UnitOperation::Move);
  }
  PutDown();
  selectObject = nullptr;
  Hide(automatic);
}

// --- Leaving the island ---

void BuildEdit::Sell() {
  if (!selectObject) return;
  // The answer comes later, when the frame may be gone or the selection cleared, so both are
  // checked again.
  SellDecorationDialog::ShowDialog(selectObject->UnitId(), [self = Ref(this)] {
    if (!self || !self->selectObject) return;
    self->SellOrTakeInOperation(Leaving::Sell);
    self->Hide(false);
  });
}

void BuildEdit::TakeIn() {
  if (!selectObject) return;
  // Has to come before SellOrTakeInOperation, which destroys the object that is passed here as the
  // start.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{selectObject->UnitId(), 1}}, .startObject = selectObject->object});
  SellOrTakeInOperation(Leaving::TakeIn);
  Hide(false);
}

void BuildEdit::SellOrTakeInOperation(Leaving way) {
  const Craftable& unit = selectObject->Craft();
  auto& map = Run::Get<BuildDataManager>();
  // Its cells are free since it was picked up. The server is told where it stood.
  const BuiltConstructionData* record = map.GetBuiltConstructionData(unit.uid);
  GameManager::BuildDataModule().UpdateUnit(
      unit.uid, unit.unitId, record ? record->pos : unit.Cell(), 0,
      way == Leaving::Sell ? UnitOperation::Sell : UnitOperation::Store);
  // Erases the entry that record points to, so the request with the old position has to be made
  // before.
  map.RemoveConstruction(unit.uid);
  selectObject->object->Get<Buildable>()->FinishBuild();
  selectObject->object->Destroy();
  selectObject = nullptr;
}

// --- Closing ---

void BuildEdit::Cancel() {
  const bool isNew = IsFirstBuild();
  RestBuildEditData();
  // A building that was there before follows the rules of Hide, which may keep the multi view
  // open. Cancelling a new one closes the frame in either mode.
  if (!isNew) return Hide(false);
  Run::Get<TheUI>().AdvertisingMode(false);
  BuildHide(true, false);
}

void BuildEdit::Hide(bool automatic) {
  const bool isSingle = Input().buildEditType == BuildEditType::Single;
  // In single mode the frame closes. In multi mode it closes only if the panel for a selection was
  // hidden; otherwise just the selection ends.
  BuildHide(isSingle || !buildEditSingle->ActiveSelf(), !automatic);
}

void BuildEdit::BuildHide(bool close, bool animate) {
  // Cleared first, because MultiModeShow decides by it whether to bring back the return button.
  selectObject = nullptr;
  if (!close) return MultiModeShow();
  Run::Get<TheCamera>().SetCameraStatic(GameManager::GuideModule().IsSkipTime());
  moveMode_ = false;
  Input().buildType = BuildType::NormalBuild;
  if (animate && Input().buildEditType != BuildEditType::Multi) Run::Get<TheUI>().EditModeShow(false);
  Close();
}

void BuildEdit::ExitBuildEdit() {
  FirebaseAnalyticsUtil::LogEditModeClickEvent(int(BuildEditType::Multi), false);
  RestBuildEditData();
  // Set before BuildHide, which skips EditModeShow(false) as long as the mode is Multi.
  Input().buildEditType = BuildEditType::Single;
  BuildHide(true, true);
}

}  // namespace game
