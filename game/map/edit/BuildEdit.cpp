/*
 * Runs the mode in which the player places, moves, turns, sells and stashes buildings, one in the
 * hand at a time. SetSelect picks a building up, and LetGo ends the hold, after which the caller
 * gives it cells, stashes it or destroys it. SwitchTo leads from one edit type to another: it
 * settles the held building, then opens the batch edit or puts it back. Outside the batch edit
 * each operation goes to the server at once; inside it moves change only the local records until
 * Batch().Confirm().
 */
#include "game/map/edit/BuildEdit.h"

#include "engine/animation/Tween.h"
#include "engine/core/EventBus.h"
#include "engine/core/Run.h"
#include "engine/ui/Box.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/ExtensionPopupDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BatchEdit.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/edit/SellDecorationDialog.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/net/Underway.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/rules/ItemIds.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/TheGame.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/RoadEdit.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Reconnection.h"
#include "game/tasks/TaskModule.h"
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
BatchEdit& Batch() { return Run::Get<BatchEdit>(); }

// The part's present position is where it ends, so it must be at rest when this is called. With x
// at 40 and from at -200 it starts at -160 and is back at 40 after half a second.
void SlideIn(Object* part, Vec2 from) {
  Box* box = Box::Of(part);
  const Vec2 place = box->Position();
  box->SetPosition(place + from);
  Tween::To<&Box::Position, &Box::SetPosition>(box, place, 0.5f, {.ease = Ease::InOutSine});
}

// The price goes by the number of the next copy, so it has to be read before a new copy is
// counted.
const std::vector<ItemConf>& PriceOfNext(int unitId) {
  return BuildingInfo::GetBuildCostById(unitId,
                                        GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId));
}

// Fences and trees are put up in rows, and the next one is held out at once. After a lighthouse, whoever taps
// the tick again only means that the lighthouse may stay there.
bool IsBoughtInRows(int unitId) {
  // A single cost in something other than coins, or above the limit, is enough for no: 500 coins
  // pass, 501 don't. An empty price passes.
  constexpr int kMost = 500;  // coins
  return std::ranges::all_of(PriceOfNext(unitId),
                             [](const ItemConf& cost) { return cost.id == kCoinKey && cost.num <= kMost; });
}

// For each of these buildings one guide leads to the store, and the next to its place.
void PlayGuide(int placed) {
  // The two guides of a building have consecutive numbers, so a placed bakery ends 207 and 208.
  // Other buildings end none.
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

// There is one frame at most. If it is open it changes its type in place instead of being shown
// again.
BuildEdit* BuildEdit::ShowBuildEdit(BuildEditType type) {
  BuildEdit* open = Find();
  if (!open) return UI::Show<BuildEdit>(type);
  open->SwitchTo(type);
  return open;
}

// The order matters. The held building is settled while type_ is still the old one, because where
// it goes depends on the mode it was picked up in. Only then may the batch edit be opened or put
// back, as BatchEdit wants nothing in the player's hand. Both calls do nothing when there is
// nothing to open or to put back.
void BuildEdit::SwitchTo(BuildEditType next) {
  RestBuildEditData();
  type_ = next;
  // Asked before the reset, which leaves no changes to find. Callers that confirm or undo the
  // batch themselves do so before SwitchTo, and so this message stays away.
  if (!IsTmpBuild() && Batch().HasChanges()) Toast("stash_mode_interrupted");
  IsTmpBuild() ? Batch().SyncBuiltConstructionDic() : Batch().ResetConstructionData();
  MultiModeShow();
}

void BuildEdit::Awake() {
  cancelButton->onClick.Add([this] { Cancel(); });
  rotateButton->onClick.Add([this] { Rotate(); });
  confirmButton->onClick.Add([this] { Confirm(); });
  returnButton->onClick.Add([this] { Close(); });
  roadButton->onClick.Add([this] { ShowRoadEdit(RoadEdit::kRoad); });
  cellButton->onClick.Add([this] { Sell(); });
  takeInButton->onClick.Add([this] { IsTmpBuild() ? TmpStorageBuild() : TakeIn(); });
  ownButton->onClick.Add(BuildStoreDialog::ShowOwnDecorations);
  tmpBuildButton->onClick.Add([this] { OpenTmpBuild(); });
  // What has no id yet couldn't be put away.
  tmpBuildButton->busyWhile = [] { return Underway::Has("resource.unit.multi.operate"); };
  tmpReturnButton->onClick.Add([this] { OfferRestore(); });
  tmpConfirmButton->onClick.Add([this] { TmpConfirm(false); });
  stashPanel->storeAll->onClick.Add([this] { TmpStorageBuildByType(); });
  // Comes from TakeIn in BuildDataModule once the server has answered for a unit. HandleFirstBuild
  // locks the button after a plot.
  Listen<RefreshBuildEidtConfimBtn>([this] { confirmButton->interactable = true; });
  // All dialogs close before the island is brought up to date.
  subscriptions_ += GameManager::UIModule().CloseAllDialogAction.Subscribe([this] { Interrupt(); });
  subscriptions_ += Run::Get<PlayerControlsMouse>().onClickSelectable.Subscribe(
      [this](Vec3, const SelectableBase* tapped) { SayWhetherItStays(tapped); });
}

void BuildEdit::ShowStart() {
  FirebaseAnalyticsUtil::LogEditModeClickEvent(dialogContext == BuildEditType::Multi, true);
  // The tutorial wants the building just there.
  const bool free = !GameManager::GuideModule().IsInGuide();
  rotateButton->interactable = cancelButton->interactable = free;
  SwitchTo(dialogContext);
  ShowAni();
  // Kept in subscriptions_ like the HUD mode in ShowAni, which is why CloseStart doesn't undo
  // either by hand.
  subscriptions_ += Run::Get<ResourceAnimController>().ShieldForEditMode();
  GameManager::BubbleModule().DisableAllBuildingBubbleObject();
  GameManager::SoundModule().PlayClick();
  TheGame::ShowOrHideGiftObj(false);
  Publish(BuildStart{true});
}

void BuildEdit::ShowAni() {
  subscriptions_ += IsFirstBuild() ? Run::Get<TheUI>().AdvertisingMode() : Run::Get<TheUI>().EditModeShow();
  SlideIn(editModeTag->object, {0, 200});
  SlideIn(roadButton->object, {-200, 0});
  SlideIn(tmpBuildButton->object, {-400, 0});
  SlideIn(ownButton->object, {-600, 0});
}

// However the frame was closed, the player can use the island again.
void BuildEdit::CloseStart() {
  // Goes by dialogContext, as in ShowStart, and not by type_, which may have changed since. The
  // start and the end are thus logged for the same mode.
  FirebaseAnalyticsUtil::LogEditModeClickEvent(dialogContext == BuildEditType::Multi, false);
  // Settles what is still held and puts an open batch edit back, before bubbles and gifts return
  // to the island.
  SwitchTo(BuildEditType::Single);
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

// Needs a selection, also to hide the price. When the price is hidden or has no coins in it,
// ShowSavings gets 0.
void BuildEdit::ShowCostItemInfo(bool on) {
  const std::vector<ItemConf>& costs = PriceOfNext(selectObject->UnitId());
  costContent->object->SetActive(on && !costs.empty() && costs.front().num > 0);
  costContent->Show(costs);
  const ItemConf* coins = on ? FindRow(costs, &ItemConf::id, kCoinKey) : nullptr;
  ShowSavings(selectObject->UnitId(), coins ? coins->num : 0);
}

void BuildEdit::ShowSavings(int unitId, int price) {
  const std::vector<TaskCondition>& hints = GameManager::TaskModule().TaskConditionInfos;
  // Takes the first goal in the list that this purchase would set back, say from 80 to 75 percent.
  // A goal for the very building that is being bought doesn't count.
  const auto goal = std::ranges::find_if(hints, [&](const TaskCondition& hint) {
    return hint.condneedid() != unitId && TaskTitles::IsSavedFor(hint) &&
           TaskTitles::PercentSaved(hint, price) < TaskTitles::PercentSaved(hint);
  });
  savings->SetActive(goal != hints.end());
  if (goal == hints.end()) return;
  savingsIcon->sprite = ItemArt::GetItemSprite(goal->condneedid());
  savingsText->Set(TaskTitles::Savings(*goal, price));
}

// --- The selection ---

void BuildEdit::SetSelect(Selectable& building, BuildUseType use) {
  // Set before anything else, because ShowCostItemInfo below reads both. Whoever was held before
  // must have been let go by the caller.
  selectObject = &building;
  takeInType = use;
  heldInSightAt_.reset();
  // Only decorations can be sold or stored, and not before they are bought. In the batch edit any
  // building may go into the stash.
  const bool canLeave = BuildDataManager::IsGarnishId(building.UnitId()) && !IsFirstBuild();
  cellButton->object->SetActive(canLeave && !IsTmpBuild());
  takeInButton->object->SetActive(canLeave || IsTmpBuild());
  ShowCostItemInfo(IsFirstBuild() && takeInType == BuildUseType::Normal);
  confirmButton->costs = IsFirstBuild() && takeInType == BuildUseType::Normal;
  confirmButton->SetAbout(
      {building.UnitId(), int(use)});  // one field after the other is the same to the hand
  MultiModeShow();

  auto* buildable = building.object->Get<Buildable>();
  // The way back is noted before FindAutoPosition may move the building; RestBuildEditData returns
  // it to that place.
  buildable->SetRestorePositionAndRotate();
  buildable->StartBuild();
  buildable->FindAutoPosition(GridUtil::GetCellPositionFromGridCellIndex(building.Craft().Cell()));
  // What the player has placed stays where they see it. Where a new one could stand they are yet to see.
  if (IsFirstBuild()) Run::Get<CameraPerspective>().KeepInSight(*building.object);
}

void BuildEdit::Rotate() {
  if (selectObject) selectObject->object->Get<Buildable>()->RotateManually();
}

// Needs a selection. The building is left without cells, so each caller has to finish the job:
// TakeCells where it stays, AddTmpBuild for the stash, or Destroy.
Construction& BuildEdit::LetGo() {
  auto* building = selectObject->object->Get<Construction>();
  building->object->Get<Buildable>()->FinishBuild();
  selectObject = nullptr;
  return *building;
}

// Settles the hand before a step that concerns more than one building. What fits stays where it
// is, what doesn't goes back to where it came from. In either case nothing is held afterwards,
// which Batch().Confirm() requires.
void BuildEdit::TmpConfirmBuildData() {
  if (!selectObject) return;
  if (selectObject->object->Get<Buildable>()->CheckIfCanBuild()) return HandleNormalBuild();
  if (!IsTmpBuild()) Toast("building_cant_build_toast");
  RestBuildEditData();
}

void BuildEdit::RestBuildEditData() {
  if (!selectObject) return;
  // Has to be asked first: a decoration from the player's store is also held as TakeIn, but
  // without a batch edit there is no stash to return it to.
  if (IsFirstBuild()) return LetGo().object->Destroy();
  if (takeInType == BuildUseType::TakeIn) return TmpStorageBuild();
  // Before TakeCells, which would otherwise take the cells that the building was dragged to.
  selectObject->object->Get<Buildable>()->RestorePositionAndRotate();
  LetGo().TakeCells();
  MultiModeShow();
}

// Compares with the record and not with the last pick-up, so a building that was moved away and
// back counts as unchanged and isn't sent. One without a record counts as changed.
bool BuildEdit::IsBuildingChange() const {
  const Craftable& unit = selectObject->Craft();
  const BuiltConstructionData* before = Run::Get<BuildDataManager>().GetBuiltConstructionData(unit.uid);
  return !before || before->pos != unit.Cell() || before->dir != unit.Dir();
}

void BuildEdit::HandleNormalBuild() {
  const Craftable& unit = selectObject->Craft();
  auto& map = Run::Get<BuildDataManager>();
  if (!map.GetBuiltConstructionData(unit.uid)) {
    // The server's state brings the building again, if the player still has it.
    LetGo().object->Destroy();
    return Run::Get<Reconnection>().ReloadData();
  }
  // The record is brought up to date in both modes. In the batch edit that is all, and
  // Batch().Confirm() sends the result later.
  if (IsBuildingChange()) {
    map.UpdateMapInfo(unit.uid, unit.Cell(), unit.Dir());
    if (!IsTmpBuild())
      GameManager::BuildDataModule().UpdateUnit(unit.uid, unit.unitId, unit.Cell(), unit.Dir(),
                                                UnitOperation::Move);
  }
  LetGo().TakeCells();
  MultiModeShow();
}

// Single mode ends after one building, Multi and the batch edit go on. The harvest guide can hold
// a Single edit open, but not a first build.
void BuildEdit::CloseAfterOne() {
  const bool isKeptByGuide = GameManager::GuideModule().IsInGuide(GuideTypeForHarvest, 2);
  if (IsFirstBuild() || (type_ == BuildEditType::Single && !isKeptByGuide)) Close();
}

// --- Confirming ---

void BuildEdit::Confirm() {
  if (!selectObject) return Dismiss();
  if (!selectObject->object->Get<Buildable>()->CheckIfCanBuild()) return Toast("building_cant_build_toast");
  if (IsFirstBuild()) return HandleFirstBuild();
  // Copied now, because HandleNormalBuild lets go of the building and may destroy it.
  const int unitId = selectObject->UnitId();
  const IVec3 cell = selectObject->Craft().Cell();
  HandleNormalBuild();
  // In the batch edit the next unit of the same kind is held out beside this one, as long as the
  // stash has one.
  IsTmpBuild() ? CreateBuildId(unitId, cell, false) : CloseAfterOne();
}

// Every check that can refuse comes before the payment; from there on the building is placed in
// any case. One from the player's store costs nothing and is only taken off the stored number.
void BuildEdit::HandleFirstBuild() {
  const Craftable& unit = selectObject->Craft();
  const int unitId = unit.unitId;
  const IVec3 cell = unit.Cell();
  NewPlayerData& player = GameManager::PlayerData();
  const bool isPaid = takeInType == BuildUseType::Normal;
  std::vector<ItemConf> price;
  if (isPaid) {
    const int number = GameManager::UserResourceManager().GetNextBuildNumOrMax(unitId);
    if (!BuildingInfo::IsCoinEnough(unitId, number)) return;
    if (!BuildingInfo::CheckGarnishActivityTime(unitId)) return Toast("festival_special");
    price = BuildingInfo::GetBuildCostById(unitId, number);
    player.SubItems(price);
  } else {
    player.RemoveBuildTakeInNum(unitId);
  }
  // The next plot has to wait until this one has its id.
  if (unitId == kPlowland) confirmButton->interactable = false;

  GameManager::BuildDataModule().BuildUnit(unitId, cell, unit.Dir());
  // Before it is counted: its time is that of the next copy.
  selectObject->object->Get<Buildable>()->OnBuilding();
  Construction& placed = LetGo();
  placed.TakeCells();
  // For a stored decoration the price is still empty here.
  Run::Get<ResourceAnimController>().ShowPayment(price, *placed.object);
  PlayGuide(unitId);
  // Others still have to be built.
  if (isPaid && BuildDataManager::IsGarnishId(unitId))
    placed.object->Get<Buildable>()->Celebrate(LanguageHelper::Text("complete"));

  // LetGo leaves takeInType as it was, and CheckBulkBuilding needs it to know whether this one was
  // bought or stored.
  isNext_ = CheckBulkBuilding(unitId, cell);
  if (!isNext_) Close();
}

// True means that the next copy has been asked for and the frame has to stay open for it.
bool BuildEdit::CheckBulkBuilding(int unitId, IVec3 cell) {
  const UserResourceManager& units = GameManager::UserResourceManager();
  if (unitId == kPlowland) {
    // Any one of these ends the row. With 6 plots of 6 allowed at this level, no seventh is
    // offered.
    if (units.IsBuildExceedsNumLimit(unitId) || GameManager::GuideModule().IsInGuide() ||
        BuildingInfo::IsTillAndFactoryExceedsNumLimit(unitId, false) ||
        units.GetOwnBuildNum(unitId) >= BuildingInfo::GetBuildNumberForLevel(unitId))
      return false;
    Input().BulkBuilding(unitId, cell, BuildUseType::Normal);
    return true;
  }
  if (!BuildDataManager::IsGarnishId(unitId)) return false;
  // The placed one is already taken off, so this is what remains. From 3 stored ones 2 are left
  // and the next comes from the store as well; from 1 none is left and the row ends, even for a
  // cheap fence.
  const bool hasMore = GameManager::PlayerData().GetBuildTakeInNum(unitId) > 0;
  // A player who has put up their last stored decoration isn't asked to buy another one.
  if (!hasMore && (takeInType == BuildUseType::TakeIn || !IsBoughtInRows(unitId) ||
                   !BuildingInfo::CheckGarnishActivityTime(unitId)))
    return false;
  Input().BulkBuilding(unitId, cell, hasMore ? BuildUseType::TakeIn : BuildUseType::Normal);
  return true;
}

// --- Leaving the island ---

void BuildEdit::Sell() {
  if (!selectObject) return;
  // The dialog may outlast the hold. If the frame is gone, the building destroyed or another one
  // picked up by the time of the answer, nothing is sold.
  SellDecorationDialog::ShowDialog(selectObject->UnitId(), [self = Ref(this), sold = selectObject] {
    if (self && sold && self->selectObject.Get() == sold.Get())
      self->SellOrTakeInOperation(UnitOperation::Sell);
  });
}

void BuildEdit::TakeIn() {
  if (!selectObject) return;
  // Before SellOrTakeInOperation, which destroys the object that the reward animation starts from.
  GameManager::PlayerData().AddPlayerResources(
      {.itemList = {{selectObject->UnitId(), 1}}, .startObject = selectObject->object});
  SellOrTakeInOperation(UnitOperation::Store);
}

void BuildEdit::SellOrTakeInOperation(UnitOperation way) {
  const Craftable& unit = selectObject->Craft();
  auto& map = Run::Get<BuildDataManager>();
  // The building's cells are free since it was picked up. The server is told where the building stood before.
  GameManager::BuildDataModule().UpdateUnit(unit.uid, unit.unitId, map.GetBuildPos(unit.uid), 0, way);
  // After UpdateUnit, which still needs the recorded position, and before Destroy, since unit
  // belongs to the object.
  map.RemoveConstruction(unit.uid);
  LetGo().object->Destroy();
  MultiModeShow();
  CloseAfterOne();
}

// --- Closing ---

void BuildEdit::Cancel() {
  if (!selectObject) return Dismiss();
  // The price that is on offer would be paid for nothing.
  GameManager::UIModule().CloseDialog("SellDecorationDialog");
  RestBuildEditData();
  CloseAfterOne();
}

// Goes back one step at a time: first the held building, then the batch edit, then the frame.
// Cancel and Dismiss hand over to each other, but on opposite answers to whether something is
// held, so they can't go round in circles.
void BuildEdit::Dismiss() { selectObject ? Cancel() : IsTmpBuild() ? TmpReturn() : Close(); }

void BuildEdit::ShowRoadEdit(int unitId) {
  constexpr int kRoadMode = 2;  // as the analytics know it
  FirebaseAnalyticsUtil::LogEditModeClickEvent(kRoadMode, true);
  Close();
  RoadEdit::ShowFrame(unitId);
}

// --- The whole island ---

void BuildEdit::OpenTmpBuild() {
  // The state of the island is noted before the panel opens, so that whatever is done there can be
  // undone.
  SwitchTo(BuildEditType::TmpBuild);
  stashPanel->ShowStart();
}

void BuildEdit::TmpStorageBuild() {
  // Read before LetGo, which clears the selection.
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(selectObject->UnitId());
  Batch().AddTmpBuild(LetGo());
  stashPanel->RefBuildDataByType(type);
  MultiModeShow();
}

// Settles the building in hand, then takes a unit from the stash. If there is none, it ends with
// empty hands.
void BuildEdit::CreateBuildId(int unitId, std::optional<IVec3> beside, bool isDragged) {
  TmpConfirmBuildData();
  Construction* building = Batch().Take(unitId);
  if (!building) return;
  const auto& placement = Run::Get<Placement>();
  Vec3 place(0);
  // A dragged unit appears under the pointer. If it isn't dragged, or the ray misses the floor, it
  // goes next to the given cell, or to the default place for its kind when there is no such cell.
  if (!isDragged || !PlayerControlsMouse::RaycastFloor(Run::Get<PlayerControlsMouse>().Position(), place)) {
    place = beside ? GridUtil::GetCellPositionFromGridCellIndex(placement.GetBuildPositions(*beside, unitId))
                   : placement.GetBuildInitPos(unitId, {});
  }
  // Placed before SetSelect, which looks for a free spot starting from the cell the building is
  // on.
  Placement::UpdateObjectPosition(*building->object, unitId, place, building->Dir());
  // Held as TakeIn, so that cancelling returns it to the stash and not to a former place.
  SetSelect(*building->object->Get<Selectable>(), BuildUseType::TakeIn);
  building->object->Get<Buildable>()->SetOnDragMode(isDragged);
}

// The answer counts only while the frame exists and the batch edit is still on, so yes and no may
// use a bare this. An empty no means that nothing happens on refusal.
void BuildEdit::Ask(Phrase question, std::string_view title, std::function<void()> yes,
                    std::function<void()> no) {
  const auto answer = [self = Ref(this), yes, no](int, bool agreed) {
    if (const auto& next = agreed ? yes : no; next && self && self->IsTmpBuild()) next();
  };
  ExtensionPopupDialog::ShowDialog(std::move(question), 0, answer, LanguageHelper::Text(title));
}

void BuildEdit::TmpStorageBuildByType() {
  // Fixed when the question is asked: the answer concerns the kind named in it, even if the panel
  // shows another by then.
  const BuildingType type = stashPanel->CurBuildingType();
  Ask(LanguageHelper::Format("StorageAllBuildTip", TmpBuildStashPanel::NameOf(type)), "Storage",
      [this, type] {
        TmpConfirmBuildData();
        Batch().StoreAll(type);
      });
}

// Runs a second time, with isSure set, when the player agrees to the question. All checks are then
// made again. 9 leaving decorations go without a question, 10 bring it up.
void BuildEdit::TmpConfirm(bool isSure) {
  constexpr int kMany = 10;
  TmpConfirmBuildData();
  // Only decorations may be left in the stash. Anything else has to be put down first, so the edit
  // stays open.
  if (!Batch().ConfirmTmpBuildStashPanelDic()) {
    stashPanel->ShowStart();  // on what is left
    return Toast("TmpBuildIsHava");
  }
  const int leaving = Batch().CountLeaving();
  if (!isSure && leaving >= kMany)
    return Ask(LanguageHelper::Format("stash_keep_question", leaving), "stash_mode_keep",
               [this] { TmpConfirm(true); });
  // Before SwitchTo, which would otherwise put everything back.
  Batch().Confirm();
  SwitchTo(BuildEditType::Multi);
}

void BuildEdit::TmpReturn() {
  const auto undo = [this] {
    // Put back here already, so that SwitchTo finds no changes and doesn't speak of an
    // interruption.
    Batch().ResetConstructionData();
    SwitchTo(BuildEditType::Multi);
  };
  Batch().HasChanges() ? Ask(LanguageHelper::Text("TmpBuildReturnDesc"), "TmpBuildReturnTitle", undo)
                       : undo();
}

// "Put back" has nothing to undo yet, but the time before may have emptied half of the island.
void BuildEdit::OfferRestore() {
  // The offer is made only while this edit has no changes and something of the last one is still
  // in the store. Restored decorations count as part of the open edit and need to be confirmed
  // like other moves. On refusal TmpReturn leaves at once, as there is nothing to undo.
  const int count = Batch().CountRestorable();
  if (Batch().HasChanges() || count == 0) return TmpReturn();
  Ask(
      LanguageHelper::Format("stash_restore_question", count), "TmpBuildReturnTitle",
      [] { Batch().Restore(); }, [this] { TmpReturn(); });
}

// Puts the rearranged island back without asking, and stays open in Multi mode.
void BuildEdit::Interrupt() {
  if (IsTmpBuild()) SwitchTo(BuildEditType::Multi);
}

}  // namespace game
