// The edit mode behind the pencil, open while the player changes their island: confirms, takes back, turns,
// sells and stores the building that is selected, and says why it doesn't fit where it is held. BuildManager
// opens it and selects.
#pragma once
#include <optional>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/edit/TmpBuildStashPanel.h"
#include "game/map/store/BuildCosts.h"
#include "game/ui/UIFrame.h"

namespace game {

class SelectableBase;

// Published when the frame opens (true) and closes.
struct BuildStart {
  bool isOpen;
};

class BuildEdit : public UIFrame {
 public:
  // The open frame, or null.
  static BuildEdit* Find();
  // The open frame, or a new one. Null when it can't be opened.
  static BuildEdit* ShowBuildEdit();
  // Opens it for one building after the other, until the player leaves.
  static void ShowEditMode();

  Ref<Selectable> selectObject;
  BuildUseType takeInType = BuildUseType::Normal;  // how the unit that is being placed was obtained

  // As their buttons do. Either may close the frame, which is gone then.
  void Confirm();
  void Cancel();

  // --- For BuildManager ---
  // The building follows the finger from now on. Its cells are free, and it isn't counted.
  void SetSelect(Selectable& building);
  // Puts the selected building down where it is, and may close the frame. `automatic`: one that doesn't fit
  // goes back by itself.
  void Build(bool automatic);
  // Puts the selected building back where it was. A new one is gone.
  void RestBuildEditData();
  // Whether the selected building stands or looks another way than before.
  bool IsBuildingChange() const;
  // The frame's parts slide in, once.
  void ShowAni();

  // --- The stash mode, in which nothing is sent until the end: see BatchEdit.h ---
  static bool IsTmpBuild();
  // Takes one of those out of the stash: under the finger that drags it, beside a cell, or to a good place.
  void CreateBuildId(int buildId, std::optional<IVec3> beside, bool isDragMode);
  // The selection goes into the stash.
  void TmpStorageBuild();
  // The selection is put down, or goes back where it came from when it doesn't fit.
  void TmpConfirmBuildData();
  // Ends the mode without a question, with everything as it was before.
  void TmpReturnClear();
  // The same when something else ends the mode: the player is told.
  void TmpInterrupt();

  Part<Button> confirmButton;
  Part<Button> rotateButton, cancelButton, cellButton, takeInButton, returnButton, roadButton;
  Part<Button> tmpBuildButton, tmpReturnButton, tmpConfirmButton;
  Part<TmpBuildStashPanel> stashPanel;
  Part<Object> buildEditSingle, tmpEnd, decorScore;
  Part<BuildCosts> costContent;
  Part<Text> editModeTag, decorScoreText, hint;
  FIELDS(rotateButton, cancelButton, confirmButton, cellButton, takeInButton, returnButton, roadButton,
         tmpBuildButton, tmpReturnButton, tmpConfirmButton, stashPanel, buildEditSingle, tmpEnd, decorScore,
         costContent, editModeTag, decorScoreText, hint)

  void Awake() override;
  void Update() override;
  void ShowStart() override;
  void Refresh() override;
  void CloseStart() override;
  // Puts back what is held, and leaves only when nothing is.
  void Dismiss() override;

 private:
  // Shows what belongs to the edit mode and the selection.
  void MultiModeShow();
  void ShowCostItemInfo(bool on);
  // Moves the view when the building has been picked up or put where something lies over it.
  void KeepHeldInSight();
  // After a tap on something while nothing is held.
  void SayWhetherItStays(const SelectableBase* tapped) const;
  void Rotate();
  void Sell();
  void TakeIn();
  void ExitBuildEdit();
  void ShowRoadEdit(int unitId);
  void HandleFirstBuild();
  void HandleNormalBuild();
  // The next copy, where the player may want one. False when there is none.
  bool CheckBulkBuilding(int unitId, IVec3 cell);
  void SellOrTakeInOperation(UnitOperation way);
  // The player is done with a building: the frame closes, unless it is open for several.
  void Hide();
  // Both end the selection: it stands again, takes its cells and can be found there; or it is gone.
  void PutDown();
  void Discard();

  void OpenTmpBuild();
  void TmpStorageBuildByType();
  void TmpCancelBuild();
  // Puts the selection down, and takes the next of its kind out of the stash.
  void TmpConfirmBuild();
  // `isSure`: about all that stays in the stash.
  void TmpConfirm(bool isSure);
  void TmpReturn();
  void OfferRestore();
  void LeaveTmpBuild();

  bool isTakeTmp_ = false;                    // the selection has just come out of the stash
  std::pair<std::string_view, int> hintFor_;  // its text, and the unit
  bool hasEntered_ = false;
  std::optional<IVec3> heldInSightAt_;  // the cell at which the selection was last seen to be in sight
};

}  // namespace game
