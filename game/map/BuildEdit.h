// Open while the player changes their island: confirms, takes back, turns, sells and stores the building that
// is selected. BuildManager opens it and selects.
#pragma once
#include <array>

#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "game/map/BuildManager.h"
#include "game/ui/UIFrame.h"

namespace game {

// Published when the frame opens (true) and closes.
struct BuildStart {
  bool isOpen;
};

class BuildEdit : public UIFrame {
 public:
  // Null when it couldn't be opened.
  static BuildEdit* ShowBuildEdit(BuildUseType use);

  Ref<Selectable> selectObject;
  BuildUseType takeInType = BuildUseType::Normal;  // how the unit that is being placed was obtained

  // --- For BuildManager ---
  void SetSelect(Selectable* building);
  // What has been selected follows the finger from now on.
  void Move();
  // Puts it down where it is. `automatic`: one that doesn't fit goes back by itself.
  void Build(bool automatic);
  // Puts it back where it was; a new one is gone.
  void RestBuildEditData();
  // It stands or looks another way than before.
  bool IsBuildingChange() const;
  // Shows what belongs to the edit mode and the selection.
  void MultiModeShow();
  void ShowAni();
  void ShowCostItemInfo(bool on);

  Part<Button> rotateButton, cancelButton, confirmButton, cellButton, takeInButton, returnButton;
  Part<Object> buildEditSingle, costContent, decorScorePanel;
  std::array<Part<Image>, 2> costIcon;
  std::array<Part<Text>, 2> costNumber;
  Part<Text> editModeTag, decorScoreText;
  FIELDS(rotateButton, cancelButton, confirmButton, cellButton, takeInButton, returnButton, buildEditSingle,
         costContent, decorScorePanel, costIcon, costNumber, editModeTag, decorScoreText)

  void Awake() override;
  void Update() override;
  void ShowStart() override;
  void CloseStart() override;
  // As its button does.
  void Cancel();

 private:
  enum class Leaving { Sell, TakeIn };

  void Confirm();
  void Rotate();
  void Sell();
  void TakeIn();
  void ExitBuildEdit();
  void HandleFirstBuild();
  void HandleNormalBuild(bool automatic);
  // The next copy, where the player may want one. False when there is none.
  bool CheckBulkBuilding(int unitId, IVec3 cell);
  void SellOrTakeInOperation(Leaving way);
  void Hide(bool automatic);
  void BuildHide(bool close, bool animate);
  // What was held stands again: its cells are taken, and it can be found there.
  void PutDown();

  bool moveMode_ = false;
  Subscriptions subscriptions_;
};

}  // namespace game
