/*
 * Lets a developer create, choose, move, change and delete areas, with a panel that is in one of
 * three states: List, Create or Edit. The list in data is what counts; the marks on the ground are
 * rebuilt from it after changes, and the fields hold the text of the area being edited. A press on
 * the ground chooses an area or drops the one being moved, and SevaData carries the fields back
 * into the list. Files are touched only by the import and export buttons.
 */
#include "game/minigames/hub/island/editor/AreaUi.h"

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "engine/scene/World.h"
#include "engine/stage/Accent.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/UserResourceManager.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/world/Craftable.h"
#include "game/shell/GameManager.h"
#include "game/ui/UILayerConst.h"

namespace game {

VIEW(AreaUi, View)

namespace {

constexpr std::string_view kNoArea = "未找到区域id对应的数据", kBadSize = "范围坐标格式异常";

// Takes digits only, so a sign, a space or an empty field gives nothing. At most 8 digits pass,
// and 99999999 still fits an int, so stoi can't overflow.
std::optional<int> NumberOf(const InputField& field) {
  const std::string& text = field.text;
  const bool isNumber = !text.empty() && text.size() < 9 &&
                        std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
  return isNumber ? std::optional(std::stoi(text)) : std::nullopt;
}

Vec3 PointedAt() { return Run::Get<PlayerControlsMouse>().GetFloorPos(); }

}  // namespace

void SelectArea::OnSelectClick() const { LogInfo("选择{}", object->name); }

void AreaUi::OpenAreaUI() {
  // The search includes hidden panels, since a second call must find the one put away. Hiding the
  // canvas instead of destroying it keeps the list and the marks.
  if (AreaUi* made = Run::Get<World>().FindByType<AreaUi>(true)) {
    Object* canvas = made->object->Parent();
    const bool isOpen = canvas->ActiveSelf();
    // An open edit is stored on the way out, as far as its fields can be read.
    if (isOpen && made->look->CurrentStateName() == "Edit") made->UpdateSize();
    return canvas->SetActive(!isOpen);
  }
  Canvas* canvas = Canvas::Create("AreaUi", UILayerConst::HighLayer);
  Run::Get<Views>().Open<AreaUi>(canvas->object);
}

void AreaUi::Awake() {
  // Marks that go with the panel.
  areaParent_ = Object::Create("AreaParent", object);
  // Still heard while the panel is hidden, which is why OnPress asks first whether it is active.
  subscriptions_ +=
      Run::Get<PlayerControlsMouse>().onClickFloor.Subscribe([this](Vec3 ground) { OnPress(ground); });
  newButton->onClick.Add([this] { OpenCreateAreaUi(); });
  createButton->onClick.Add([this] { CreateArea(); });
  cancelButton->onClick.Add([this] { CloseEdit(); });
  discardButton->onClick.Add([this] { Discard(); });
  moveButton->onClick.Add([this] { isMoving_ = true; });
  saveButton->onClick.Add([this] { SevaData(); });
  resizeButton->onClick.Add([this] { UpdateSize(); });
  deleteButton->onClick.Add([this] { DeletArea(); });
  clearButton->onClick.Add([this] { DeleteBuildings(); });
  importButton->onClick.Add([this] {
    // A failed import leaves the list as it was, so the marks need no redrawing.
    if (data.ImportJsonData(Files::DataFolder())) InitCreateArea();
  });
  exportButton->onClick.Add([this] {
    const bool isStored = data.ExportToJson(Files::DataFolder());
    tipText->Set(isStored ? LanguageHelper::Format("grid_editor_saved", AreaSeveData::FilePath)
                          : LanguageHelper::Text("grid_editor_failed"));
  });
}

void AreaUi::Update() {
  if (isMoving_) MoveArea(PointedAt());
}

// --- Choosing and moving ---

void AreaUi::OnPress(Vec3 ground) {
  if (!object->Active()) return;
  // The press that drops an area only ends the move; it doesn't choose another one as well.
  // MoveArea goes before SevaData, which reads the position back from the field that MoveArea
  // fills.
  if (std::exchange(isMoving_, false)) {
    MoveArea(ground);  // a finger was nowhere before it came down here
    return SevaData();
  }
  const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(ground);
  // Where areas overlap, the first in the list is chosen.
  const auto found = std::ranges::find_if(
      data.isLandAreas, [cell](const IsLandArea& area) { return area.Cells().Contains(cell); });
  if (found == data.isLandAreas.end()) return;
  if (look->CurrentStateName() == "Create") return Tip("请先创建好当前区域再选择新的区域");
  if (look->CurrentStateName() == "Edit") return Tip("请先保存或丢弃修改再选择新的区域");
  Select(*found);
}

void AreaUi::Select(IsLandArea& area) {
  look->SetCurrentState("Edit");
  Tip("");
  idField->Set(std::to_string(area.regionId));
  sizeField->Set(area.size);
  posField->Set(area.pos);
  versionField->Set(std::to_string(area.cvc));
  conditionsField->Set(GetStringByItems(area.conditions));
  costsField->Set(GetStringByItems(area.costs));
  SetAreaInfo(area);
  // Copied after SetAreaInfo, so that Discard brings back the fresh list of buildings too.
  selected_ = area;
}

// Rebuilds the area's unit list from what stands there now. The rectangle is cut to the grid
// first, as an area may reach over its edge: cells from -2 to 3 are read from 0 to 3. Cells
// without a Craftable are skipped.
void AreaUi::SetAreaInfo(IsLandArea& area) {
  area.detail.unitList.clear();
  Phrase names = std::string();
  CellRect cells = area.Cells();
  cells.min = glm::max(cells.min, IVec3(0));
  cells.max = glm::min(cells.max, IVec3(GridUtil::kCells - 1));
  for (const IVec3 cell : cells) {
    const Object* building = GameManager::UserResourceManager().GetConstructionAsset(cell);
    const Craftable* unit = building ? building->Get<Craftable>() : nullptr;
    if (!unit) continue;
    area.detail.unitList.push_back({unit->unitId, GridUtil::GetPosStr(cell)});
    names = names + fmt::format("\n{} ", unit->unitId) +
            LanguageHelper::Text(BuildingInfo::GetBuildNameById(unit->unitId));
  }
  buildingText->Set(std::to_string(area.detail.unitList.size()) + names);
}

void AreaUi::MoveArea(Vec3 ground) {
  if (look->CurrentStateName() != "Edit") return Tip("请先打开编辑UI");
  IsLandArea* area = Edited();
  if (!area) return Tip("数据错误，未选择到区域，请重新选择");
  area->pos = GridUtil::GetPosStr(GridUtil::GetCellIndexFromWorldPosition(ground));
  // Update comes here every frame during a move; the marks are redrawn only when the pointer
  // enters another cell.
  if (posField->text == area->pos) return;
  posField->Set(area->pos);
  InitCreateArea();
}

// --- Making and changing ---

void AreaUi::OpenCreateAreaUi() {
  if (look->CurrentStateName() == "Edit") return Tip("请先保存编辑数据");
  look->SetCurrentState("Create");
}

void AreaUi::CreateArea() {
  const std::optional<int> length = NumberOf(*longField), width = NumberOf(*wideField),
                           version = NumberOf(*newVersion);
  // Starts from the count of areas and goes up to the first free number. If 0 and 2 are left after
  // a deletion, the count 2 is taken and the new area gets 3. Nothing joins the list until all the
  // checks below have passed.
  IsLandArea area{.regionId = int(data.isLandAreas.size()),
                  .conditions = GetItemsByString(newConditions->text),
                  .costs = GetItemsByString(newCosts->text)};
  if (!length || !width) return Tip(kBadSize);
  if (!version) return Tip("版本格式异常");
  if (area.conditions.empty()) return Tip("解锁条件异常");
  if (area.costs.empty()) return Tip("消耗条件异常");
  // The number is free again once the last area has gone.
  while (data.Find(area.regionId)) ++area.regionId;
  area.cvc = *version;
  area.size = GridUtil::GetPosStr({*length, 0, *width});
  area.pos = GridUtil::GetPosStr(GridUtil::GetCellIndexFromWorldPosition(PointedAt()));
  data.isLandAreas.push_back(std::move(area));
  for (const Part<InputField>* field : {&longField, &wideField, &newVersion, &newConditions, &newCosts})
    (*field)->Set("");
  InitCreateArea();
  // Select needs the area in its place in the list, since it writes the buildings into it.
  Select(data.isLandAreas.back());
  // From here the new area follows the pointer until the next press drops and saves it.
  isMoving_ = true;
}

// Looks the area up by its id each time. A pointer into the list must not be kept, because adding,
// deleting or importing areas can move or replace them.
IsLandArea* AreaUi::Edited() {
  const std::optional<int> id = NumberOf(*idField);
  IsLandArea* area = id ? data.Find(*id) : nullptr;
  if (!area) Tip(kNoArea);
  return area;
}

void AreaUi::UpdateSize() {
  IsLandArea* area = Edited();
  if (!area) return;
  // Two commas make three numbers, as in "4,0,6".
  if (std::ranges::count(sizeField->text, ',') != 2) return Tip(kBadSize);
  area->size = sizeField->text;
  InitCreateArea();
  SevaData();
}

// Stores the fields in the list, not in a file. The version is checked before anything is written,
// so a bad one leaves the area untouched and the panel open. The buildings are listed after size
// and position are set, as they follow from both, and CloseEdit comes last because it empties the
// fields read here.
void AreaUi::SevaData() {
  IsLandArea* area = Edited();
  if (!area) return;
  const std::optional<int> version = NumberOf(*versionField);
  if (!version) return Tip("版本格式异常");
  area->size = sizeField->text;
  area->pos = GridUtil::GetPosStr(GridUtil::GetPos(posField->text));
  area->cvc = *version;
  area->conditions = GetItemsByString(conditionsField->text);
  area->costs = GetItemsByString(costsField->text);
  SetAreaInfo(*area);
  InitCreateArea();
  CloseEdit();
}

void AreaUi::DeletArea() {
  const IsLandArea* area = Edited();
  if (!area) return;
  // The id is copied into the lambda: area points into the list, whose elements shift while it is
  // being erased from.
  std::erase_if(data.isLandAreas,
                [id = area->regionId](const IsLandArea& other) { return other.regionId == id; });
  InitCreateArea();
  CloseEdit();
}

void AreaUi::Discard() {
  if (IsLandArea* area = data.Find(selected_.regionId)) *area = selected_;  // it may have been moved
  InitCreateArea();
  CloseEdit();
}

void AreaUi::CloseEdit() {
  for (const Part<InputField>* field :
       {&idField, &sizeField, &posField, &versionField, &conditionsField, &costsField})
    (*field)->Set("");
  // Otherwise Update would go on calling MoveArea, which would put up its tip every frame.
  isMoving_ = false;
  buildingText->Set("");
  look->SetCurrentState("List");
}

// Goes by the stored unit lists, which are as old as the last SetAreaInfo or import, and destroys
// what is found at those cells now.
void AreaUi::DeleteBuildings() const {
  for (const IsLandArea& area : data.isLandAreas) {
    for (const UnitPosAndId& unit : area.detail.unitList)
      if (Object* building =
              GameManager::UserResourceManager().GetConstructionAsset(GridUtil::GetPos(unit.pos)))
        building->Destroy();
  }
}

// --- On the ground ---

void AreaUi::InitCreateArea() {
  // Draws everything anew, so callers needn't tell which area has changed.
  for (Object* mark : areaParent_->Children()) mark->Destroy();
  for (const IsLandArea& area : data.isLandAreas) {
    const CellRect cells = area.Cells();
    // Pushed out by 1 on each side, so that even an area of a single cell gets a loop 2 units
    // wide.
    const Vec3 low = GridUtil::GetCellPositionFromGridCellIndex(cells.min) - 1.f,
               high = GridUtil::GetCellPositionFromGridCellIndex(cells.max) + 1.f;
    Object* mark = Object::Create(fmt::format("Area{}", area.regionId), areaParent_);
    mark->Add<SelectArea>();
    auto* line = mark->Add<Ribbon>();
    constexpr float kHeight = 0.1f;
    line->line = {.points = {{low.x, kHeight, low.z},
                             {high.x, kHeight, low.z},
                             {high.x, kHeight, high.z},
                             {low.x, kHeight, high.z}},
                  .width = 0.3f,
                  .color = palette::Chosen,
                  .closed = true};
  }
}

}  // namespace game
