#include "game/tasks/TaskModule.h"

#include "engine/core/Run.h"
#include "game/home/CameraPerspective.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/player/ItemIds.h"
#include "game/player/StashDialog.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/shell/GameManager.h"

namespace game {

void TaskModule::PerformTask(const ws::TaskConditionInfo& condition) { JumpToUnit(condition.unitid(), true); }

void TaskModule::JumpToBuilding(IVec3 cell, bool guide, std::function<void()> arrived) {
  if (Object* building = GameManager::UserResourceManager().GetConstructionAsset(cell))
    Run::Get<CameraPerspective>().FocusCameraOnGameObject(*building, {.onComplete = std::move(arrived)});
}

bool TaskModule::JumpToUnit(int unitId, bool guide, std::function<void()> arrived) {
  const auto units = Run::Get<BuildDataManager>().GetUnits(unitId);
  if (!units.empty()) JumpToBuilding(units[0]->pos, guide, std::move(arrived));
  return !units.empty();
}

void TaskModule::JumpToBuildUnit(int unitId) {
  if (!JumpToUnit(unitId, true)) JumpToBuildUI(BuildDataManager::GetBuildTypeByUnitId(unitId));
}

void TaskModule::JumpStash(StashType type) {
  const int unitId = type == StashType::Crop      ? kCropStash
                     : type == StashType::Product ? kProductStash
                                                  : kTemporaryStash;
  JumpToUnit(unitId, false, [type] { StashDialog::ShowDialog(type); });
}

}  // namespace game
