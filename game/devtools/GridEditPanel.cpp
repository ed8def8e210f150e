/*
 * Connects toggles and buttons to a MapGridEditor that the panel adds to its own object. Awake
 * does the wiring once, and each control passes its state straight on. Update then refreshes the
 * visibility and both status texts in every frame, so nothing has to tell the panel about changes.
 */
#include "game/devtools/GridEditPanel.h"

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/edit/SceneAids.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/Selectable.h"
#include "game/scene/camera/TheCamera.h"
#include "game/shell/GameManager.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(GridEditPanel, View)

void GridEditPanel::Awake() {
  editor_ = object->Add<MapGridEditor>();
  object->Add<DrawMapBoundLine>();
  editing->onChanged.Add([this](bool on) { editor_->SetCanSetGridInfo(on); });
  removing->onChanged.Add([this](bool on) { editor_->adds = !on; });
  rectangles->onChanged.Add([this](bool on) { editor_->SetAutoGeneratorShape(on); });
  cameraStays->onChanged.Add([this](bool on) {
    // Ends the earlier hold in either case, so switching on never stacks a second one, and
    // switching off needs nothing more.
    cameraHold_.End();
    if (on) cameraHold_ += Run::Get<TheCamera>().SetCameraStatic();
  });
  // Both ways throw away the present marks and the steps to undo: on starts with the cells under
  // constructions, off with none.
  constructions->onChanged.Add([this](bool on) { on ? editor_->ShowMapPlane() : editor_->InitData(); });
  loadBtn->onClick.Add([this] { editor_->LoadDataByGame(); });
  unDoBtn->onClick.Add([this] { editor_->UnDo(); });
  saveBtn->onClick.Add([this] { Save(); });
  reloadBtn->onClick.Add([] { Run::Get<GameManager>().ReShowSplash(); });
  dayBtn->onClick.Add([this] { weather_.SwitchEnvironment(); });
  rainBtn->onClick.Add([this] { weather_.SwitchWeather(); });
}

void GridEditPanel::Update() {
  editParent->SetActive(GameManager::InitGameModule().isLoadCompleted);
  const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(Run::Get<PlayerControlsMouse>().GetFloorPos());
  gridPosText->Set(LanguageHelper::Format("grid_editor_status", cell.x, cell.z, editor_->Count()));
  const SelectableBase* touched = Run::Get<PlayerControlsMouse>().GetCurSelectObject();
  // Nothing touched, or something that is no Craftable, gives null here and an empty text below.
  const Craftable* unit = touched ? touched->object->Get<Craftable>() : nullptr;
  unitText->Set(unit ? LanguageHelper::Format("grid_editor_unit", unit->unitId, unit->areaId) : Phrase());
}

void GridEditPanel::Save() const {
  const std::string path = editor_->SaveToFile();
  // An empty path is the editor's sign that writing failed.
  EventTipMessage::ShowTipMessage(path.empty() ? LanguageHelper::Text("grid_editor_failed")
                                               : LanguageHelper::Format("grid_editor_saved", path));
}

}  // namespace game
