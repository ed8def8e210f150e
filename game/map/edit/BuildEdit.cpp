#include "game/map/edit/BuildEdit.h"

#include "engine/animation/Tween.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Box.h"
#include "game/art/land/HomeLand.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/edit/SellDecorationDialog.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/TheGame.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/RoadEdit.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Reconnection.h"
#include "game/shell/Situation.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/audio/SoundModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(BuildEdit, UIFrame)

namespace {

BuildManager& Input() { return Run::Get<BuildManager>(); }
bool IsFirstBuild() { return Input().buildType == BuildType::FirstBuild; }

// The text key of why it can't stand there; none when it can.
std::string_view WhyNot(const Selectable& held) {
  if (held.object->Get<Buildable>()->CheckIfCanBuild()) return {};
  const Craftable& unit = held.Craft();
  switch (Run::Get<Placement>().FindObstacle(unit.unitId, unit.Cell(), unit.Dir())) {
    case Obstacle::NoLand:
      return "building_never_here";
    case Obstacle::ForeignLand:
      return "building_not_your_land";
    case Obstacle::Terrain:
      return unit.unitId == kBridge ? "building_needs_water" : "building_wrong_ground";
    default:
      return "building_in_the_way";
  }
}

void SlideIn(Object* part, Vec2 from) {
  Box* box = Box::Of(part);
  const Vec2 place = box->Position();
  box->SetPosition(place + from);
  Tween::To<&Box::Position, &Box::SetPosition>(box, place, 0.5f, {.ease = Ease::InOutSine});
}

// "2 Glass, 3 Bricks": what is asked for only when the building's time is over.
Phrase MaterialsToFinish(int unitId) {
  Phrase list;
  for (const ItemConf& item : BuildingInfo::GetBuildCostAfterById(unitId, 1))
    list = list + fmt::format("{}{} ", list.Str().empty() ? "" : ", ", item.num) +
           ItemInfo::GetNameByUnitId(item.id);
  return list;
}

const std::vector<ItemConf>& PriceOfNext(int unitId) {
  return BuildingInfo::GetBuildCostById(unitId,
                                        GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId));
}

// Whether the next copy costs more than the player spends without a thought.
bool IsDear(int unitId) {
  constexpr int64_t kTrifle = 30;  // the part of what the player owns that is none
  return std::ranges::any_of(PriceOfNext(unitId), [](const ItemConf& cost) {
    return cost.num * kTrifle > GameManager::PlayerData().GetItemNum(cost.id);
  });
}

// Fences and trees are put up in rows, and the next one is held out at once. After a lighthouse, whoever taps
// the tick again only means that the lighthouse may stay there.
bool IsBoughtInRows(int unitId) {
  constexpr int kMost = 500;  // coins
  return std::ranges::all_of(PriceOfNext(unitId),
                             [](const ItemConf& cost) { return cost.id == kCoinKey && cost.num <= kMost; });
}

// For each of these buildings one guide leads to the store, and the next to its place.
void PlayGuide(int placed) {
  constexpr std::pair<int, int> kFirstGuides[] = {{kBakery, 207}, {kFarmhouse, 215}, {kPlowland, 219}};
  for (const auto& [unitId, guide] : kFirstGuides) {
    if (unitId != placed) continue;
    GameManager::NewGuideModule().EndGuide(guide);
    GameManager::NewGuideModule().EndGuide(guide + 1);
  }
}

}  // namespace

// --- The frame ---

BuildEdit* BuildEdit::Find() { return GameManager::UIModule().FindFrame<BuildEdit>(); }

BuildEdit* BuildEdit::ShowBuildEdit() {
  BuildEdit* open = Find();
  return open ? open : UI::Show<BuildEdit>();
}

void BuildEdit::ShowEditMode() {
  Input().buildEditType = BuildEditType::Multi;
  if (BuildEdit* frame = ShowBuildEdit()) frame->ShowAni();
}

void BuildEdit::Awake() {
  cancelButton->onClick.Add([this] { Cancel(); });
  rotateButton->onClick.Add([this] { Rotate(); });
  confirmButton->onClick.Add([this] { Confirm(); });
  returnButton->onClick.Add([this] { ExitBuildEdit(); });
  roadButton->onClick.Add([this] { ShowRoadEdit(RoadEdit::kRoad); });
  cellButton->onClick.Add([this] { Sell(); });
  takeInButton->onClick.Add([this] { IsTmpBuild() ? TmpStorageBuild() : TakeIn(); });
  tmpBuildButton->onClick.Add([this] { OpenTmpBuild(); });
  // What has no id yet couldn't be put away.
  tmpBuildButton->busyWhile = [] { return Underway::Has("resource.unit.multi.operate"); };
  tmpReturnButton->onClick.Add([this] { OfferRestore(); });
  tmpConfirmButton->onClick.Add([this] { TmpConfirm(false); });
  stashPanel->storeAll->onClick.Add([this] { TmpStorageBuildByType(); });
  Listen<RefreshBuildEidtConfimBtn>([this] { confirmButton->interactable = true; });
  // All dialogs close before the island is brought up to date.
  subscriptions_ += GameManager::UIModule().CloseAllDialogAction.Subscribe([this] { TmpInterrupt(); });
  subscriptions_ += Run::Get<PlayerControlsMouse>().onClickSelectable.Subscribe(
      [this](Vec3, const SelectableBase* tapped) { SayWhetherItStays(tapped); });
}

void BuildEdit::ShowStart() {
  FirebaseAnalyticsUtil::LogEditModeClickEvent(int(Input().buildEditType), true);
  // The tutorial wants the building just there.
  const bool free = !GameManager::GuideModule().IsInGuide();
  rotateButton->interactable = cancelButton->interactable = free;
  MultiModeShow();
  subscriptions_ += IsFirstBuild() ? Run::Get<TheUI>().AdvertisingMode() : Run::Get<TheUI>().EditModeShow();
  subscriptions_ += Run::Get<ResourceAnimController>().ShieldForEditMode();
  GameManager::BubbleModule().DisableAllBuildingBubbleObject();
  GameManager::SoundModule().PlayClick();
  TheGame::ShowOrHideGiftObj(false);
  Publish(BuildStart{true});
}

// However the frame was closed, the player can use the island again.
void BuildEdit::CloseStart() {
  // A sign-in takes everything down: there is nothing to put back.
  if (!Run::Get<Situation>().isInitModule) Input().buildEditType = BuildEditType::Single;
  TmpReturnClear();
  RestBuildEditData();
  Input().buildType = BuildType::NormalBuild;
  Input().buildEditType = BuildEditType::Single;
  Input().ReleaseClickSoil();
  GameManager::BubbleModule().RecoverAllBuildingBubbleObject();
  TheGame::ShowOrHideGiftObj(true);
  Publish(BuildStart{false});
}

void BuildEdit::Refresh() {
  // The server's state has come, in place of an answer that the button may wait for.
  confirmButton->interactable = true;
  MultiModeShow();
}

void BuildEdit::Update() {
  KeepHeldInSight();
  const std::string_view whyNot = selectObject ? WhyNot(*selectObject) : "";
  std::string_view key = whyNot;
  if (!selectObject)
    key = IsTmpBuild() ? "stash_mode_hint" : "building_pick_hint";
  else if (whyNot.empty())
    key = IsTmpBuild() ? "stash_held_hint" : "building_move_hint";
  const int unitId = selectObject ? selectObject->UnitId() : 0;
  if (hintFor_ == std::pair(key, unitId)) return;
  hintFor_ = {key, unitId};
  const Phrase materials = unitId && whyNot.empty() && IsFirstBuild() ? MaterialsToFinish(unitId) : Phrase();
  if (!materials.Str().empty())
    hint->Set(LanguageHelper::Format("building_finish_needs", materials));
  else
    hint->Set(unitId ? LanguageHelper::Format(key, ItemInfo::GetNameByUnitId(unitId))
                     : LanguageHelper::Text(key));
  // A grey button still takes taps, and then says why the building can't stand here.
  confirmButton->skin = whyNot.empty() ? "button/green" : "button/grey";
  hint->skin = whyNot.empty() ? "toast" : "toast/alert";
}

void BuildEdit::MultiModeShow() {
  const bool isIdle = Input().buildEditType == BuildEditType::Multi && !selectObject;
  editModeTag->object->SetActive(!IsFirstBuild());
  editModeTag->Set(LanguageHelper::Text(IsTmpBuild() ? "stash_mode_title" : "building_edit_mode"));
  buildEditSingle->SetActive(selectObject || Input().buildEditType == BuildEditType::Single);
  tmpBuildButton->object->SetActive(isIdle);
  tmpEnd->SetActive(IsTmpBuild() && !selectObject);
  stashPanel->object->SetActive(IsTmpBuild());
  decorScore->SetActive(!IsTmpBuild());
  returnButton->object->SetActive(isIdle);
  roadButton->object->SetActive(isIdle);
  decorScoreText->Set(std::to_string(GameManager::UserResourceManager().GetDecorScore()));
}

void BuildEdit::ShowAni() {
  if (std::exchange(hasEntered_, true)) return;
  SlideIn(editModeTag->object, {0, 200});
  SlideIn(roadButton->object, {-200, 0});
  SlideIn(tmpBuildButton->object, {-400, 0});
}

void BuildEdit::ShowCostItemInfo(bool on) {
  const std::vector<ItemConf>& costs = PriceOfNext(selectObject->UnitId());
  costContent->object->SetActive(on && !costs.empty() && costs.front().num > 0);
  costContent->Show(costs);
}

// --- The selection ---

void BuildEdit::SetSelect(Selectable& building) {
  selectObject = &building;
  heldInSightAt_.reset();
  const bool canLeave = BuildDataManager::IsGarnishId(building.UnitId()) && !IsFirstBuild();
  cellButton->object->SetActive(canLeave && !IsTmpBuild());
  takeInButton->object->SetActive(canLeave || IsTmpBuild());
  ShowCostItemInfo(IsFirstBuild() && takeInType == BuildUseType::Normal);
  confirmButton->SetAbout(building.object->InstanceId());
  confirmButton->costs = IsFirstBuild() && IsDear(building.UnitId());
  MultiModeShow();

  auto* buildable = building.object->Get<Buildable>();
  buildable->SetRestorePositionAndRotate();
  buildable->StartBuild();
  buildable->FindAutoPosition(GridUtil::GetCellPositionFromGridCellIndex(building.Craft().Cell()));
}

void BuildEdit::KeepHeldInSight() {
  constexpr float kRest = 0.3f;  // seconds: a hand that goes on to another place needs no help
  auto& camera = Run::Get<CameraPerspective>();
  if (!selectObject || heldInSightAt_ == selectObject->Craft().Cell() || camera.GetCameraMove() ||
      Run::Get<PlayerControlsMouse>().GetTimeSinceLastMouseMove() < kRest)
    return;
  heldInSightAt_ = selectObject->Craft().Cell();
  auto& room = Run::Get<BubbleRoom>();
  room.Update();  // the selection has brought buttons
  const Vec3 place = selectObject->object->Position();
  if (!room.Shows(place)) camera.FocusStayingNear(place);
}

void BuildEdit::SayWhetherItStays(const SelectableBase* tapped) const {
  if (selectObject || GameManager::GuideModule().IsInGuide()) return;
  const auto* building = dynamic_cast<const Selectable*>(tapped);
  const auto* land = Run::Get<World>().FindByType<HomeLand>();
  const auto ray = Run::Get<PlayerControlsMouse>().GetMouseCameraRay();
  const bool stays = building ? BuildManager::CheckIsNotMoveBuild(building->UnitId())
                     : tapped ? tapped->SelectType() == SelectableType::Build
                              : land && ray && land->MeetsWildThing(*ray);
  if (stays) EventTipMessageOnce::ShowTipMessage(LanguageHelper::Text("building_immobile_toast"));
}

void BuildEdit::Rotate() {
  if (selectObject) selectObject->object->Get<Buildable>()->RotateManually();
}

bool BuildEdit::IsBuildingChange() const {
  const Craftable& unit = selectObject->Craft();
  const BuiltConstructionData* record = Run::Get<BuildDataManager>().GetBuiltConstructionData(unit.uid);
  return !record || record->pos != unit.Cell() || record->dir != unit.Dir();
}

void BuildEdit::PutDown() {
  selectObject->object->Get<Buildable>()->FinishBuild();
  selectObject->object->Get<Construction>()->TakeCells();
  selectObject = nullptr;
}

void BuildEdit::Discard() {
  selectObject->object->Get<Buildable>()->FinishBuild();
  selectObject->object->Destroy();
  selectObject = nullptr;
}

void BuildEdit::RestBuildEditData() {
  if (!selectObject) return;
  if (Input().buildEditType == BuildEditType::Single)
    FirebaseAnalyticsUtil::LogEditModeClickEvent(int(BuildEditType::Single), false);
  if (IsFirstBuild()) return Discard();
  selectObject->object->Get<Buildable>()->RestorePositionAndRotate();
  PutDown();
}

// --- Confirming ---

void BuildEdit::Confirm() { IsTmpBuild() ? TmpConfirmBuild() : Build(false); }

void BuildEdit::Build(bool automatic) {
  if (!selectObject) return Close();
  if (!selectObject->object->Get<Buildable>()->CheckIfCanBuild()) {
    Toast("building_cant_build_toast");
    if (automatic) Cancel();
  } else if (IsFirstBuild()) {
    HandleFirstBuild();
  } else {
    HandleNormalBuild();
  }
}

void BuildEdit::HandleFirstBuild() {
  const Craftable& unit = selectObject->Craft();
  const int unitId = unit.unitId;
  const IVec3 cell = unit.Cell();
  NewPlayerData& player = GameManager::PlayerData();
  const bool isPaid = takeInType == BuildUseType::Normal;
  if (isPaid) {
    const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
    if (!BuildingInfo::IsCoinEnough(unitId, number)) return;
    if (!BuildingInfo::CheckGarnishActivityTime(unitId)) return Toast("festival_special");
    player.SubItems(BuildingInfo::GetBuildCostById(unitId, number));
  } else {
    player.RemoveBuildTakeInNum(unitId);
  }
  // The next plot has to wait until this one has its id.
  if (unitId == kPlowland) confirmButton->interactable = false;

  GameManager::BuildDataModule().BuildUnit(unitId, cell, unit.Dir());
  // Before it is counted: its time is that of the next copy.
  selectObject->object->Get<Buildable>()->OnBuilding();
  PutDown();
  PlayGuide(unitId);
  const std::vector<ItemConf>& costs = BuildingInfo::GetBuildCostById(unitId, 1);
  if (costs.empty() || costs.front().num == 0) Publish(PushUpdateTask{{TaskType::NewBuild}});

  if (!CheckBulkBuilding(unitId, cell)) Close();
}

bool BuildEdit::CheckBulkBuilding(int unitId, IVec3 cell) {
  const UserResourceManager& units = GameManager::UserResourceManager();
  if (unitId == kPlowland) {
    if (units.IsBuildExceedsNumLimit(unitId) || GameManager::GuideModule().IsInGuide() ||
        BuildingInfo::IsTillAndFactoryExceedsNumLimit(unitId, false) ||
        units.GetOwnBuildNum(unitId) >= BuildingInfo::GetBuildNumberForLevel(unitId))
      return false;
    Input().BulkBuilding(unitId, cell, BuildUseType::Normal);
    return true;
  }
  if (!BuildDataManager::IsGarnishId(unitId)) return false;
  const bool hasMore = GameManager::PlayerData().GetBuildTakeInNum(unitId) > 0;
  // A player who has put up their last stored decoration isn't asked to buy another one.
  if (!hasMore && (takeInType == BuildUseType::TakeIn || !IsBoughtInRows(unitId) ||
                   !BuildingInfo::CheckGarnishActivityTime(unitId)))
    return false;
  Input().BulkBuilding(unitId, cell, hasMore ? BuildUseType::TakeIn : BuildUseType::Normal);
  return true;
}

void BuildEdit::HandleNormalBuild() {
  const Craftable& unit = selectObject->Craft();
  auto& map = Run::Get<BuildDataManager>();
  // The server hasn't told its id: something went wrong between us.
  if (!map.GetBuiltConstructionData(unit.uid)) return Run::Get<Reconnection>().ReloadData();
  if (IsBuildingChange()) {
    map.UpdateMapInfo(unit.uid, unit.Cell(), unit.Dir());
    GameManager::BuildDataModule().UpdateUnit(unit.uid, unit.unitId, unit.Cell(), unit.Dir(),
                                              UnitOperation::Move);
  }
  PutDown();
  Hide();
}

// --- Leaving the island ---

void BuildEdit::Sell() {
  if (!selectObject) return;
  SellDecorationDialog::ShowDialog(selectObject->UnitId(), [self = Ref(this), sold = selectObject] {
    if (self && sold && self->selectObject.Get() == sold.Get())
      self->SellOrTakeInOperation(UnitOperation::Sell);
  });
}

void BuildEdit::TakeIn() {
  if (!selectObject) return;
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{selectObject->UnitId(), 1}}, .startObject = selectObject->object});
  SellOrTakeInOperation(UnitOperation::Store);
}

void BuildEdit::SellOrTakeInOperation(UnitOperation way) {
  const Craftable& unit = selectObject->Craft();
  auto& map = Run::Get<BuildDataManager>();
  // The building's cells are free since it was picked up. The server is told where the building stood before.
  GameManager::BuildDataModule().UpdateUnit(unit.uid, unit.unitId, map.GetBuildPos(unit.uid), 0, way);
  map.RemoveConstruction(unit.uid);
  Discard();
  Hide();
}

// --- Closing ---

void BuildEdit::Cancel() {
  if (IsTmpBuild()) return TmpCancelBuild();
  if (!selectObject) return Close();
  // The price that is on offer would be paid for nothing.
  GameManager::UIModule().CloseDialog("SellDecorationDialog");
  RestBuildEditData();
  Hide();
}

void BuildEdit::Dismiss() { selectObject ? Cancel() : IsTmpBuild() ? TmpReturn() : Close(); }

void BuildEdit::Hide() {
  const bool isKeptByGuide = GameManager::GuideModule().IsInGuide(GuideTypeForHarvest, 2);
  if (IsFirstBuild() || (Input().buildEditType == BuildEditType::Single && !isKeptByGuide))
    Close();
  else
    MultiModeShow();
}

void BuildEdit::ExitBuildEdit() {
  FirebaseAnalyticsUtil::LogEditModeClickEvent(int(BuildEditType::Multi), false);
  Close();
}

void BuildEdit::ShowRoadEdit(int unitId) {
  constexpr int kRoadMode = 2;  // as the analytics know it
  FirebaseAnalyticsUtil::LogEditModeClickEvent(kRoadMode, true);
  Close();
  RoadEdit::ShowFrame(unitId);
}

}  // namespace game
