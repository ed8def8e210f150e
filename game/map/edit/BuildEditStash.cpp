// The frame's stash mode. BatchEdit keeps the books.
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/items/ExtensionPopupDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/edit/BatchEdit.h"
#include "game/map/edit/BuildEdit.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

BatchEdit& Batch() { return Run::Get<BatchEdit>(); }

}  // namespace

bool BuildEdit::IsTmpBuild() { return Run::Get<BuildManager>().buildEditType == BuildEditType::TmpBuild; }

// The hand is emptied before the mode changes, so the batch syncs with nothing held. MultiModeShow
// reads the mode to switch the stash panel on, so it comes after the mode is set and before the
// panel's ShowStart.
void BuildEdit::OpenTmpBuild() {
  RestBuildEditData();
  Run::Get<BuildManager>().buildEditType = BuildEditType::TmpBuild;
  Batch().SyncBuiltConstructionDic();
  MultiModeShow();
  stashPanel->ShowStart();
}

// --- Into the stash, and out of it ---

void BuildEdit::TmpStorageBuild() {
  if (!selectObject) return;
  Construction& building = *selectObject->object->Get<Construction>();
  // A building that may not be stored goes back to where it came from. Otherwise the frame lets go
  // of it before AddTmpBuild, so the batch receives one that is no longer in the hand.
  if (BatchEdit::CheckCanStored(building)) {
    building.object->Get<Buildable>()->FinishBuild();
    selectObject = nullptr;
    Batch().AddTmpBuild(building);
    stashPanel->RefBuildDataByType(BuildDataManager::GetBuildTypeByUnitId(building.unitId));
  } else {
    RestBuildEditData();
  }
  isTakeTmp_ = false;
  MultiModeShow();
}

void BuildEdit::TmpStorageBuildByType() {
  // The type is fixed when the question is put, so turning to another type while the dialog is
  // open doesn't change what a yes stores. What is held gets settled before StoreAll runs.
  const BuildingType type = stashPanel->CurBuildingType();
  ExtensionPopupDialog::ShowDialog(
      LanguageHelper::Format("StorageAllBuildTip", TmpBuildStashPanel::NameOf(type)), 0,
      [self = Ref(this), type](int, bool agreed) {
        if (!agreed || !self || !IsTmpBuild()) return;
        self->TmpConfirmBuildData();
        Batch().StoreAll(type);
      },
      LanguageHelper::Text("Storage"));
}

void BuildEdit::CreateBuildId(int buildId, std::optional<IVec3> beside, bool isDragMode) {
  // Settling the held building also clears isTakeTmp_ before it is set for the new one. When the
  // stash has none of buildId to give, the hand simply stays empty.
  TmpConfirmBuildData();
  Construction* building = Batch().TakeTmpBuild(buildId);
  if (!building) return;
  const auto& placement = Run::Get<Placement>();
  Vec3 place(0);
  // The pointer counts only during a drag. If its ray misses the floor, the place is chosen as it
  // would be without a drag.
  if (!isDragMode || !PlayerControlsMouse::RaycastFloor(Run::Get<PlayerControlsMouse>().Position(), place)) {
    place = beside ? GridUtil::GetCellPositionFromGridCellIndex(placement.GetBuildPositions(*beside, buildId))
                   : placement.GetBuildInitPos(buildId, {});
  }
  Placement::UpdateObjectPosition(*building->object, buildId, place, building->Dir());
  isTakeTmp_ = true;
  SetSelect(*building->object->Get<Selectable>());
  building->object->Get<Buildable>()->SetOnDragMode(isDragMode);
}

// --- The selection ---

void BuildEdit::TmpCancelBuild() {
  // isTakeTmp_ decides where a cancel leads: back into the stash, or back to the old place on the
  // island.
  if (isTakeTmp_) return TmpStorageBuild();
  RestBuildEditData();
  MultiModeShow();
}

void BuildEdit::TmpConfirmBuildData() {
  if (!selectObject) return;
  // A building that doesn't fit is cancelled, so UpdateMapInfo records only places that passed the
  // check.
  if (!selectObject->object->Get<Buildable>()->CheckIfCanBuild()) return TmpCancelBuild();
  const Craftable& unit = selectObject->Craft();
  Run::Get<BuildDataManager>().UpdateMapInfo(unit.uid, unit.Cell(), unit.Dir());
  PutDown();
  isTakeTmp_ = false;
  MultiModeShow();
}

void BuildEdit::TmpConfirmBuild() {
  if (!selectObject) return;
  if (!selectObject->object->Get<Buildable>()->CheckIfCanBuild()) return Toast("building_cant_build_toast");
  // Unit and cell are read before the call, because CreateBuildId first puts this building down.
  // With two more of the unit in the stash, three confirms in a row place three, and the hand is
  // then empty.
  CreateBuildId(selectObject->UnitId(), selectObject->Craft().Cell(), false);
}

// --- The end ---

void BuildEdit::TmpConfirm(bool isSure) {
  constexpr int kMany = 10;
  TmpConfirmBuildData();
  if (!Batch().ConfirmTmpBuildStashPanelDic()) {
    stashPanel->ShowStart();  // on what is left
    return Toast("TmpBuildIsHava");
  }
  const int leaving = Batch().CountLeaving();
  // Nine buildings left over pass without a question, ten bring up the dialog. A yes runs the
  // whole method again, so the hand and the stash are checked anew.
  if (!isSure && leaving >= kMany) {
    return ExtensionPopupDialog::ShowDialog(
        LanguageHelper::Format("stash_keep_question", leaving), 0,
        [self = Ref(this)](int, bool agreed) {
          if (agreed && self && IsTmpBuild()) self->TmpConfirm(true);
        },
        LanguageHelper::Text("stash_mode_keep"));
  }
  Batch().Confirm();
  LeaveTmpBuild();
}

void BuildEdit::TmpReturn() {
  if (!Batch().HasChanges()) return TmpReturnClear();
  ExtensionPopupDialog::ShowDialog(
      LanguageHelper::Text("TmpBuildReturnDesc"), 0,
      [self = Ref(this)](int, bool agreed) {
        if (agreed && self) self->TmpReturnClear();
      },
      LanguageHelper::Text("TmpBuildReturnTitle"));
}

// "Put back" has nothing to undo yet, but the time before may have emptied half of the island.
void BuildEdit::OfferRestore() {
  const int count = Batch().CountRestorable();
  // A yes restores and stays in the mode. A no goes on to TmpReturn, which leaves at once if there
  // are still no changes.
  if (Batch().HasChanges() || count == 0) return TmpReturn();
  ExtensionPopupDialog::ShowDialog(
      LanguageHelper::Format("stash_restore_question", count), 0,
      [self = Ref(this)](int, bool agreed) {
        if (!self || !IsTmpBuild()) return;
        agreed ? Batch().Restore() : self->TmpReturn();
      },
      LanguageHelper::Text("TmpBuildReturnTitle"));
}

void BuildEdit::TmpReturnClear() {
  // A dialog may be answered after the mode has ended, and TmpInterrupt may come outside it; both
  // stop here.
  if (!IsTmpBuild()) return;
  TmpCancelBuild();
  Batch().ResetConstructionData();
  LeaveTmpBuild();
}

void BuildEdit::TmpInterrupt() {
  // The toast is decided first, since TmpReturnClear ends the mode and IsTmpBuild would then be
  // false.
  if (IsTmpBuild() && Batch().HasChanges()) Toast("stash_mode_interrupted");
  TmpReturnClear();
}

void BuildEdit::LeaveTmpBuild() {
  Run::Get<BuildManager>().buildEditType = BuildEditType::Multi;
  MultiModeShow();
}

}  // namespace game
