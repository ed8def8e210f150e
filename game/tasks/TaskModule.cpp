#include "game/tasks/TaskModule.h"

#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/UserResourceManager.h"
#include "game/map/store/BuildStoreDialog.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/warehouse/StashDialog.h"
#include "game/protocol/game/tasks.pb.h"
#include "game/rules/ItemIds.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/shell/GameManager.h"
#include "game/ui/UIModule.h"

namespace game {

bool TaskModule::BuildIsMixCount(int unitId) const {
  const UserResourceManager& units = GameManager::UserResourceManager();
  const NewPlayerData& player = GameManager::PlayerData();
  const int built = units.GetBuildNum(unitId) - units.GetUnlockAreaBuildNum(unitId);
  return built < BuildingInfo::GetBuildNumberForLevel(unitId) &&
         player.CheckItemsIsEnough(BuildingInfo::GetBuildCostById(unitId, built + 1)) &&
         player.Population() >= BuildingInfo::GetBuildConditionPopulationById(unitId, built + 1);
}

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

void TaskModule::JumpToBuildUI(BuildingType type) {
  // It may be open on another kind.
  GameManager::UIModule().CloseDialog("BuildStoreDialog");
  BuildStoreDialog::ShowDialog(type);
}

void TaskModule::JumpStash(StashType type) {
  const int unitId = type == StashType::Crop      ? kCropStash
                     : type == StashType::Product ? kProductStash
                                                  : kTemporaryStash;
  JumpToUnit(unitId, false, [type] { StashDialog::ShowDialog(type); });
}

}  // namespace game
