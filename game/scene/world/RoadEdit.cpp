/*
 * Lets the player choose a surface, draw or remove it, and then accept or reject the result. A
 * slot's click or StartDrawing leads to SerRoadSelectInfo, which sets RoadEditor going and swaps
 * the choice for the drawing panel. The yes and no buttons all end in Finish, which settles the
 * matter with RoadEditor and comes back to the choice. Of the three panels one is active at a
 * time, and Dismiss relies on that to tell leaving from cancelling.
 */
#include "game/scene/world/RoadEdit.h"

#include <algorithm>

#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/MapManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/edit/MapGridEditCtrl.h"
#include "game/map/roads/RoadEditor.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/ui/UIModule.h"

namespace game {

WIDGET(SlotRoadClick)
VIEW(RoadEdit, UIFrame)

void SlotRoadClick::Awake() {
  // The type is read when the click comes, so it is the one that ShowStart put into the slot last.
  button->onClick.Add([this] { object->GetInParent<RoadEdit>()->SerRoadSelectInfo(type); });
}

RoadEdit* RoadEdit::ShowFrame(int unitId) {
  UIModule& ui = GameManager::UIModule();
  return !ui.HasFrameOpen() || ui.HasShowMainUiFrameOpen() ? UI::Show<RoadEdit>({unitId}) : nullptr;
}

void RoadEdit::StartDrawing(int unitId) {
  RoadEdit* frame = ShowFrame(unitId);
  if (!frame) return;
  frame->isReturnEdit_ = false;
  // In a guide the player stays at the choice that ShowStart opened. Otherwise the first kind is
  // taken at once, such as 0 for floors or 201 for terrain, so no list in Kinds may be empty.
  if (!GameManager::GuideModule().IsInGuide()) frame->SerRoadSelectInfo(Kinds(unitId).front());
}

std::vector<int> RoadEdit::Kinds(int unitId) {
  if (unitId == kTerrain) return {201, 1, 2, 13};
  if (unitId == kFloor) return {0, 3, 4, 10};
  return {11, 6, 7, 8, 9, 12, 101, 106, 111, 116, 121};
}

void RoadEdit::Awake() {
  buildYes->onClick.Add([this] { Finish(true); });
  buildNo->onClick.Add([this] { Finish(false); });
  destroyYes->onClick.Add([this] { Finish(true); });
  destroyNo->onClick.Add([this] { Finish(false); });
  destroyButton->onClick.Add([this] {
    Run::Get<RoadEditor>().EnableDestroyRoad(Kind());
    ShowPanel(DestoryUI);
  });
}

void RoadEdit::ShowStart() {
  const int unitId = dialogContext.unitId;
  GameManager::BubbleModule().DisableAllBuildingBubbleObject();
  subscriptions_ += Run::Get<TheUI>().EditModeShow();
  subscriptions_ += Run::Get<ResourceAnimController>().ShieldForEditMode();
  if (unitId == kRoad && GameManager::GuideModule().IsGuideUnDo(GuideTypeForRoad))
    GameManager::GuideModule().PlayGuide(GuideTypeForRoad, true);

  const char* kind = unitId == kTerrain ? "terrain" : unitId == kFloor ? "floor" : "road";
  // The texts' keys are swapped for roads: their `edit_describe` is shown while drawing, that of floors and
  // terrain while picking.
  const bool isRoad = unitId == kRoad;
  // For a floor this takes `building_floor_edit_describe`, and the drawing panel
  // `building_floor_subtitle`; for a road it is the other way round.
  editTitleText->Set(
      LanguageHelper::Text(fmt::format("building_{}_{}", kind, isRoad ? "subtitle" : "edit_describe")));
  buildTitleText->Set(
      LanguageHelper::Text(fmt::format("building_{}_{}", kind, isRoad ? "edit_describe" : "subtitle")));
  destroyText->Set(LanguageHelper::Format("building_road_demolish_describe",
                                          LanguageHelper::Text(BuildingInfo::GetBuildNameById(unitId))));
  slots.Show(Kinds(unitId), [](SlotRoadClick& slot, int type) {
    slot.type = type;
    slot.icon->sprite = Tile::Model(type);
    slot.label->Set(LanguageHelper::Text(fmt::format("paving_{}", type)));
  });
  ShowPanel(RoadUI);
}

void RoadEdit::CloseStart() {
  // What is still unconfirmed as the frame closes is cancelled, and the grid lines go with it.
  // After a Finish this calls Cancel once more.
  Finish(false);
  GameManager::BubbleModule().RecoverAllBuildingBubbleObject();
}

void RoadEdit::Leave() {
  Close();
  // The flag is read after Close, so the frame has to outlive that call. It is still true unless
  // StartDrawing opened the frame.
  if (isReturnEdit_) BuildEdit::ShowBuildEdit(BuildEditType::Multi);
}

void RoadEdit::SerRoadSelectInfo(int type) {
  Run::Get<RoadEditor>().EnablePlaceRoad(Kind(), type);
  // The lines stay until Finish hides them, whichever way the drawing ends.
  GameManager::MapManager().Grid().SetMapLineShowOfClose(true);
  buildIcon->sprite = Tile::Model(type);
  ShowPanel(BuildUI);
}

void RoadEdit::ShowPanel(const Object* panel) {
  for (Object* one : {RoadUI.Get(), BuildUI.Get(), DestoryUI.Get()}) one->SetActive(one == panel);
}

void RoadEdit::Finish(bool confirm) {
  if (confirm)
    Run::Get<RoadEditor>().Confirm();
  else
    Run::Get<RoadEditor>().Cancel();
  GameManager::MapManager().Grid().SetMapLineShowOfClose(false);
  ShowPanel(RoadUI);
}

}  // namespace game
