// The editor of a map's areas, for developers: draws them on the ground of the island that is shown, moves
// them with the pointer, lists the buildings inside, and writes all of it to files. See IsLandArea.h.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Text.h"
#include "engine/ui/View.h"
#include "engine/ui/state/StateRoot.h"
#include "game/minigames/hub/island/editor/IsLandArea.h"

namespace game {

// On each area's mark on the ground.
class SelectArea : public Component {
 public:
  void OnSelectClick() const;
};

class AreaUi : public View {
 public:
  // Shows it, or puts it away with the areas that it knows and what was changed last.
  static void OpenAreaUI();

  Part<StateRoot> look;  // List, Create, Edit
  Part<Text> tipText, buildingText;
  // Of a new area: how long and wide it is. Then for both panels: version, conditions and costs.
  Part<InputField> longField, wideField, newVersion, newConditions, newCosts;
  Part<InputField> idField, sizeField, posField, versionField, conditionsField, costsField;
  Part<Button> newButton, createButton, cancelButton;
  Part<Button> moveButton, saveButton, resizeButton, deleteButton, discardButton;
  Part<Button> importButton, exportButton, clearButton;
  FIELDS(look, tipText, buildingText, longField, wideField, newVersion, newConditions, newCosts, idField,
         sizeField, posField, versionField, conditionsField, costsField, newButton, createButton,
         cancelButton, moveButton, saveButton, resizeButton, deleteButton, discardButton, importButton,
         exportButton, clearButton)

  AreaSeveData data;

  void Awake() override;
  void Update() override;

 private:
  void OnPress(Vec3 ground);
  void OpenCreateAreaUi();
  void CreateArea();
  void Select(IsLandArea& area);
  void SetAreaInfo(IsLandArea& area);
  void MoveArea(Vec3 ground);
  void UpdateSize();
  void SevaData();
  void DeletArea();
  void Discard();
  void CloseEdit();
  void DeleteBuildings() const;
  void InitCreateArea();
  // Of the id field; null, and a tip, when there is none.
  IsLandArea* Edited();
  void Tip(std::string_view text) { tipText->Set(std::string(text)); }

  Ref<Object> areaParent_;  // the marks on the ground
  IsLandArea selected_;     // as it was when it was chosen
  bool isMoving_ = false;
};

}  // namespace game
