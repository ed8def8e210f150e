// The frame in which the player changes their island, open as long as that lasts. All that is being edited is
// told by two values: what kind of editing it is, and the building in the hand. SwitchTo alone leads from one
// kind to another, with an empty hand. BuildManager tells what the fingers do.
#pragma once
#include <functional>
#include <optional>

#include "engine/ui/Button.h"
#include "engine/ui/Text.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/edit/BuildManager.h"
#include "game/map/edit/TmpBuildStashPanel.h"
#include "game/map/store/BuildCosts.h"
#include "game/ui/UIFrame.h"

namespace game {

class Construction;
class SelectableBase;

// Published when the frame opens (true) and closes.
struct BuildStart {
  bool isOpen;
};

enum class BuildEditType {
  Single,      // one building that stands; then the frame closes
  Multi,       // one after the other, until the player leaves
  TmpBuild,    // the whole island, with a stash. The server hears of it at the end: see BatchEdit.h
  FirstBuild,  // a new building, then perhaps another copy
};

class BuildEdit : public UIFrameWith<BuildEditType> {
 public:
  // The open frame, or null.
  static BuildEdit* Find();
  // The frame, open for that from now on. Null when it can't be opened.
  static BuildEdit* ShowBuildEdit(BuildEditType type);
  bool IsFirstBuild() const { return type_ == BuildEditType::FirstBuild; }

  // --- The building in the hand ---
  Ref<Selectable> selectObject;                    // null: the hand is empty
  BuildUseType takeInType = BuildUseType::Normal;  // whether it has come out of the player's store or stash
  // It follows the finger from now on. Its cells are free, and it isn't counted.
  void SetSelect(Selectable& building, BuildUseType use = BuildUseType::Normal);
  // As their buttons do. Either may close the frame, which is gone then.
  void Confirm();
  void Cancel();
  // Makes room for another one: it stays where it is held, or goes back when it doesn't fit there.
  void TmpConfirmBuildData();

  // --- The whole island ---
  // One of those out of the stash into the hand: under the finger, beside a cell, or to a good place.
  void CreateBuildId(int unitId, std::optional<IVec3> beside, bool isDragged);
  // Out of the hand into the stash.
  void TmpStorageBuild();
  // Something else needs the island as the server knows it: all goes back, and the player is told.
  void Interrupt();

  Part<Button> confirmButton;
  Part<Button> rotateButton, cancelButton, cellButton, takeInButton, returnButton, roadButton;
  Part<Button> ownButton, tmpBuildButton, tmpReturnButton, tmpConfirmButton;
  Part<TmpBuildStashPanel> stashPanel;
  Part<Object> buildEditSingle, tmpEnd, decorScore;
  Part<BuildCosts> costContent;
  Part<Object> savings;  // what the price puts off, if the player saves for something else
  Part<Image> savingsIcon;
  Part<Text> savingsText;
  Part<Text> editModeTag, decorScoreText, decorGoal, hint;
  FIELDS(rotateButton, cancelButton, confirmButton, cellButton, takeInButton, returnButton, roadButton,
         ownButton, tmpBuildButton, tmpReturnButton, tmpConfirmButton, stashPanel, buildEditSingle, tmpEnd,
         decorScore, costContent, savings, savingsIcon, savingsText, editModeTag, decorScoreText, decorGoal,
         hint)

  void Awake() override;
  void Update() override;
  void ShowStart() override;
  void Refresh() override;
  void CloseStart() override;
  // Puts back what is held, and leaves only when nothing is.
  void Dismiss() override;

 private:
  void SwitchTo(BuildEditType next);

  // --- The building in the hand ---
  // Where it came from. A new one is gone.
  void RestBuildEditData();
  // Its place is where it is held.
  void HandleNormalBuild();
  // It stands or looks another way than before.
  bool IsBuildingChange() const;
  // The hand is empty, and the building stands nowhere yet.
  Construction& LetGo();
  void Rotate();
  void Sell();
  void TakeIn();
  void SellOrTakeInOperation(UnitOperation way);
  void HandleFirstBuild();
  // The next copy, where the player may want one. False when there is none.
  bool CheckBulkBuilding(int unitId, IVec3 cell);
  void CloseAfterOne();
  void ShowRoadEdit(int unitId);

  // --- The whole island ---
  void OpenTmpBuild();
  // The answer counts only while this goes on.
  void Ask(Phrase question, std::string_view title, std::function<void()> yes,
           std::function<void()> no = nullptr);
  // All of the kind that the panel shows.
  void TmpStorageBuildByType();
  // `isSure`: about all that stays in the stash.
  void TmpConfirm(bool isSure);
  void TmpReturn();
  void OfferRestore();
  bool IsTmpBuild() const { return type_ == BuildEditType::TmpBuild; }

  // --- What it shows ---
  // The home screen's buttons make room, and those of the frame slide in.
  void ShowAni();
  // The buttons that belong to the kind of editing and the hand.
  void MultiModeShow();
  void ShowCostItemInfo(bool on);
  void ShowSavings(int unitId, int price);
  // Moves the view when the building has been picked up or put where something lies over it.
  void KeepHeldInSight();
  // After a tap on something while the hand is empty.
  void SayWhetherItStays(const SelectableBase* tapped) const;

  BuildEditType type_ = BuildEditType::Single;
  bool isNext_ = false;                       // in the hand is the next copy of what was just placed
  std::pair<std::string_view, int> hintFor_;  // its text, and the unit
  std::optional<IVec3> heldInSightAt_;        // the cell at which the building was last seen to be in sight
};

}  // namespace game
