/*
 * Keeps a set of marked cells that taps, holds and the loading methods change. Edits by finger go
 * through Change, which records what it did so that UnDo can reverse it; loading starts afresh and
 * records nothing. SaveToFile writes the set out, and Show draws it together with the waiting
 * corner of a rectangle.
 */
#include "game/devtools/MapGridEditor.h"

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Run.h"
#include "engine/render/Palette.h"
#include "game/map/BuildDataManager.h"
#include "game/map/MapManager.h"
#include "game/map/Placement.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/rules/CantClickGridInfo.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

bool IsAtHome() { return Run::Get<GameManager>().IsInGameScene(); }

}  // namespace

// --- What a finger does ---

void MapGridEditor::Awake() {
  auto& pointer = Run::Get<PlayerControlsMouse>();
  subscriptions_ += pointer.onHold.Subscribe([this](Vec3 ground) {
    // A hold that stays on one cell changes it once: later calls find nothing to change and add no
    // step.
    const IVec3 cell = GridUtil::GetCellIndexFromWorldPosition(ground);
    if (isOn_) Change({cell, cell});
  });
  subscriptions_ += pointer.onClickNotDrag.Subscribe(
      [this](Vec3 ground) { OnTap(GridUtil::GetCellIndexFromWorldPosition(ground)); });
}

void MapGridEditor::SetCanSetGridInfo(bool on) {
  isOn_ = on;
  GameManager::MapManager().Grid().SetMapLineShowOfClose(on);
}

void MapGridEditor::SetAutoGeneratorShape(bool on) {
  spansRectangles_ = on;
  // A corner from before the switch must not pair with a later tap.
  corner_.reset();
}

void MapGridEditor::OnTap(IVec3 cell) {
  // A second tap on the waiting corner is ignored, so the corner goes on waiting. Without a corner
  // the comparison is false.
  if (!isOn_ || cell == corner_ || !CellSet::IsInMap(cell)) return;
  if (!spansRectangles_) return Change({cell, cell});
  const std::optional<IVec3> first = std::exchange(corner_, std::nullopt);
  if (first)
    Change({glm::min(*first, cell), glm::max(*first, cell)});
  else
    corner_ = cell;
}

// --- The marked cells ---

void MapGridEditor::Change(const CellRect& cells) {
  Step step{.added = adds};
  for (const IVec3 cell : cells) {
    // Only cells that really changed are recorded. If one of four was marked already, the step
    // holds three, and undoing it leaves that one marked.
    if (CellSet::IsInMap(cell) && Set({cell.x, cell.z}, adds)) step.changed.emplace_back(cell.x, cell.z);
  }
  if (!step.changed.empty()) steps_.push_back(std::move(step));
}

void MapGridEditor::UnDo() {
  if (steps_.empty()) return;
  for (const Cell& cell : steps_.back().changed) Set(cell, !steps_.back().added);
  steps_.pop_back();
}

void MapGridEditor::InitData() {
  cells_.clear();
  steps_.clear();
  corner_.reset();
}

void MapGridEditor::LoadDataByGame() {
  InitData();
  // Away from home the cells come from the island's own list; at home each cell of the map is
  // asked whether it can be built on. SaveToFile picks the file name by the same test.
  if (!IsAtHome()) {
    for (const IVec3 cell : GameManager::IslandModule().islandVModel.unplacedMapOrigin)
      cells_.emplace(cell.x, cell.z);
    return;
  }
  for (const IVec3 cell : CellRect{IVec3(0), IVec3(CellSet::kSide - 1)}) {
    if (!Run::Get<Placement>().CheckGridCanBuildByPos(cell)) cells_.emplace(cell.x, cell.z);
  }
}

void MapGridEditor::ShowMapPlane() {
  InitData();
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    // One construction can cover several cells, depending on its kind and direction; the set drops
    // those named twice.
    for (const IVec3 cell : Placement::GetCells(unit.unitId, unit.pos, unit.dir))
      cells_.emplace(cell.x, cell.z);
  }
}

std::string MapGridEditor::SaveToFile() const {
  CantClickGridInfo file;
  for (const auto& [x, z] : cells_) file.list.push_back({x, z});
  const std::string path = fmt::format(
      "{}/{}", Files::DataFolder(), IsAtHome() ? CantClickGridInfo::kOfHome : CantClickGridInfo::kOfIsland);
  return Files::Write(path, ToJson(file)) ? path : "";
}

void MapGridEditor::Show(RenderWorld& world) const {
  for (const auto& [x, z] : cells_) world.marks.push_back(MapGridEditCtrl::TileOn({x, 0, z}, palette::Alert));
  if (corner_) world.marks.push_back(MapGridEditCtrl::TileOn(*corner_, palette::Chosen));
}

}  // namespace game
