/*
 * Makes the scene objects for buildings, plots and decorations. The public makers differ in where
 * unit and cell come from and in what they register, and all go through Create, which adds the
 * model, the collider and the components. Spawn builds from the registry's record and then sets
 * state and times; a building that the player has just placed joins the registry later, through
 * SetConstructionUid.
 */
#include "game/home/Construction.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "game/art/ModelView.h"
#include "game/home/BubbleModule.h"
#include "game/home/Buildable.h"
#include "game/home/Selectable.h"
#include "game/home/Soil.h"
#include "game/map/BuildDataManager.h"
#include "game/map/CellSet.h"
#include "game/map/GridUtil.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/player/BuildingInfo.h"
#include "game/player/ItemArt.h"
#include "game/player/ItemIds.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/island.pb.h"
#include "game/shell/GameManager.h"
#include "game/shell/InitGameModule.h"

namespace game {

Construction* Construction::Create(int unitId, IVec3 cell, int dir, Object* parent) {
  // Checked before anything is created, so a unit without a model leaves no empty object behind.
  const std::string model = ItemArt::GetPathByUnitId(unitId);
  if (model.empty()) {
    LogError("error on Instantiate unitID:{}", unitId);
    return nullptr;
  }
  Object* object = Object::Create(BuildingInfo::GetBuildNameById(unitId), parent);
  auto* construction = object->Add<Construction>();
  construction->unitId = unitId;
  Placement::UpdateObjectPosition(*object, unitId, GridUtil::GetCellPositionFromGridCellIndex(cell), dir);

  // The look is picked by a number made from the cell: x = 3 and z = 2 always give 3 * 31 + 2 * 17
  // = 127.
  auto* view = object->Add<ModelView>();
  // Trees and houses differ from their neighbours, and stay as they are from day to day.
  view->Show(model, cell.x * 31 + cell.z * 17);
  // Measured after Show, since the collider takes its size and centre from the model.
  const Bounds size = view->Size();
  object->Add<BoxCollider>(size.Size(), size.Center());
  object->Add<Selectable>();
  object->Add<Buildable>();
  if (unitId == kPlowland) object->Add<Soil>();
  return construction;
}

Construction* Construction::Spawn(Uid uid, Object* parent) {
  auto& map = Run::Get<BuildDataManager>();
  const BuiltConstructionData* record = map.GetBuiltConstructionData(uid);
  if (record && !CellSet::IsInMap(record->pos)) {
    LogError("{} {} stands outside the map, at {}", record->unitId, uid, GridUtil::GetPosStr(record->pos));
    return nullptr;
  }
  // An unknown id ends here with null and without a line in the log.
  Construction* construction = record ? Create(record->unitId, record->pos, record->dir, parent) : nullptr;
  if (!construction) return nullptr;
  GameManager::UserResourceManager().AddToConstructionAssets(record->pos, *construction->object,
                                                             record->unitId);
  // Has to come before InitComponents: the bubbles and the production push there carry only the
  // id, and their receivers look the object up in the registry.
  map.constructions[uid] = construction;
  construction->InitComponents(*record);
  return construction;
}

Construction* Construction::SpawnLockBuild(int unitId, IVec3 cell, int dir, Object* parent) {
  // Collections are not shown in closed areas.
  if (BuildDataManager::GetBuildTypeByUnitId(unitId) == BuildingType::Collection) return nullptr;
  Construction* construction = Create(unitId, cell, dir, parent);
  if (!construction) return nullptr;
  // The object is listed among the assets but not in the registry's constructions, as it has no id
  // yet.
  GameManager::UserResourceManager().AddToConstructionAssets(cell, *construction->object, unitId);
  construction->object->Get<Selectable>()->SetIsBuildingState(BuildState::BuildLock);
  return construction;
}

Construction* Construction::CreateBuildMode(int unitId, Vec3 position) {
  return Create(unitId, GridUtil::GetCellIndexFromWorldPosition(position), 0,
                GameManager::InitGameModule().spawnTransform);
}

Construction* Construction::SimpleSpawn(Object* parent, int unitId, std::string_view cell, int dir) {
  // `dir & 3` keeps the direction within 0 to 3, so 5 becomes 1. Unit 0 yields null without a log
  // line.
  return unitId == 0 ? nullptr : Create(unitId, GridUtil::GetPos(cell), dir & 3, parent);
}

void Construction::InitComponents(const BuiltConstructionData& record) {
  uid = record.uid;
  auto* buildable = object->Get<Buildable>();
  buildable->SetBuildFinishTime(record.finishTime, record.startTime);
  // The state must be set before the push below, because BubbleModule ignores production of a
  // building whose Selectable is not complete.
  object->Get<Selectable>()->SetIsBuildingState(record.buildState);
  if (record.buildState != BuildState::BuildComplete) return;
  GameManager::BubbleModule().SetBuildStateBubble(uid, record.buildState, record.tipState, false);
  Publish(PushProductionList{uid});
}

void Construction::SetConstructionUid(const ws::Unit& unit) {
  // The cell and direction are read from the object as it stands now, so it must be in its final
  // place before this call.
  uid = unit.id();
  Run::Get<BuildDataManager>().AddConstruction(Cell(), Dir(), unit);
}

}  // namespace game
