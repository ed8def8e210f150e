/*
 * Runs an editing session over the whole island, in which buildings can be moved, put into a stash
 * and taken out before the server hears of it. Opening it records where everything stands and
 * fills the stash with the units of the player's store. Those get negative uids, while buildings
 * from the map keep their positive ones, and this sign decides later whether a unit is built,
 * moved or stored. Confirm sends the differences and ResetConstructionData undoes them; both end
 * in ClearTmpBuilt. The list of stored decorations outlives the session, so that Restore can put
 * them back in a later one.
 */
#include "game/map/edit/BatchEdit.h"

#include "engine/animation/Tween.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/FarmCollectModule.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildDataModule.h"
#include "game/map/edit/BuildManager.h"
#include "game/player/NewPlayerData.h"
#include "game/protocol/game/island.pb.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

constexpr float kShrinkSeconds = 0.2f;
constexpr size_t kStoreFrames = 30;

BuildDataManager& Map() { return Run::Get<BuildDataManager>(); }

// Null for one of the store that was never taken out.
Construction* ObjectOf(Uid uid) { return ValueOr(Map().constructions, uid); }

void Reveal(Construction& building) {
  // PutAway may still be shrinking the object, and the end of that tween would hide it again.
  // Scale and visibility are both reset, as the tween changes both.
  Tween::KillAll(building.object);
  building.object->SetLocalScale(1);
  building.object->SetActive(true);
}

// The record goes even if the unit never had an object.
void Drop(Uid uid) {
  if (Construction* building = ObjectOf(uid)) building->object->Destroy();
  Map().RemoveConstruction(uid);
}

ws::OperateUnitList Operation(const BuiltConstructionData& unit, UnitOperation way) {
  ws::OperateUnitList operation;
  // The field is unsigned, so the negative uid of a unit from the store is sent as 0 instead of
  // wrapping round to a huge number.
  operation.set_id(uint64_t(std::max<Uid>(unit.uid, 0)));
  operation.set_unitid(unit.unitId);
  operation.set_optype(int(way));
  // A stored unit stands nowhere, so its operation has neither cell nor direction.
  if (way == UnitOperation::Store) return operation;
  operation.set_gridpos(GridUtil::GetPosStr(unit.pos));
  operation.set_dir(unit.dir);
  return operation;
}

void Send(const std::vector<ws::OperateUnitList>& operations) {
  if (!operations.empty()) GameManager::BuildDataModule().SendMultiOperateUnitResp(operations);
}

}  // namespace

void BatchEdit::SyncBuiltConstructionDic() {
  // A second call during a session must not replace the recorded places with edited ones.
  if (IsOpen()) return;
  GameManager::FarmCollectModule().HideAll();
  for (const auto& [uid, unit] : Map().builtConstructions) snapshot_[uid] = {unit.pos, unit.dir};
  Uid last = 0;
  for (const auto& [unitId, count] : GameManager::PlayerData().TakeInBuildData()) {
    for (int i = 0; i < count; ++i) {
      // Each single unit gets its own uid, counting down from -1: two of one kind and one of
      // another become -1, -2 and -3. They can't clash with the positive uids of the map.
      stash_[BuildDataManager::GetBuildTypeByUnitId(unitId)].push_back({--last, unitId});
      stashed_.insert(last);
    }
  }
  onStashChange.Raise();
}

// --- The stash ---

const std::vector<TmpBuildPanelData>& BatchEdit::Stash(BuildingType type) const {
  // The result is a reference, so a type without a stash needs an empty list that outlives the
  // call.
  static const std::vector<TmpBuildPanelData> kNone;
  const auto found = stash_.find(type);
  return found == stash_.end() ? kNone : found->second;
}

// This neither frees the building's cells nor raises onStashChange. StoreEach frees the cells
// itself and raises the event once per batch, not once per building.
void BatchEdit::PutAway(Construction& building) {
  stashed_.insert(building.uid);
  stash_[BuildDataManager::GetBuildTypeByUnitId(building.unitId)].push_back({building.uid, building.unitId});
  Object* object = building.object;
  Tween::KillAll(object);
  Tween::Scale(object, 0.01f, kShrinkSeconds, {.onComplete = [object] { object->SetActive(false); }});
}

void BatchEdit::AddTmpBuild(Construction& building) {
  PutAway(building);
  onStashChange.Raise();
}

void BatchEdit::StoreAll(BuildingType type) {
  // The buildings are collected up front because storing them takes several frames, during which
  // the records may change.
  std::vector<Ref<Construction>> buildings;
  for (const auto& [uid, unit] : Map().builtConstructions) {
    if (BuildDataManager::GetBuildTypeByUnitId(unit.unitId) == type &&
        !BuildManager::CheckIsNotMoveBuild(unit.unitId))
      buildings.emplace_back(ObjectOf(uid));
  }
  Forget(StoreEach(std::move(buildings), storing_.Token()));
}

Task<> BatchEdit::StoreEach(std::vector<Ref<Construction>> buildings, std::stop_token stop) {
  // Spreads the work over at most about 30 frames: 95 buildings make 95 / 30 + 1 = 4 per frame and
  // take 24. The 1 also keeps the remainder below from dividing by zero when there are few.
  const size_t perFrame = buildings.size() / kStoreFrames + 1;
  for (size_t i = 0; i < buildings.size(); ++i) {
    if (i % perFrame == 0) {
      onStashChange.Raise();  // on a slow machine it takes a while
      co_await NextFrame(stop);
    }
    // What doesn't stand is in the stash already, or in the player's hand.
    if (!buildings[i] || !buildings[i]->IsStanding()) continue;
    buildings[i]->LeaveCells();
    PutAway(*buildings[i]);
  }
  onStashChange.Raise();
}

Construction* BatchEdit::Take(int unitId) {
  std::vector<TmpBuildPanelData>& list = stash_[BuildDataManager::GetBuildTypeByUnitId(unitId)];
  // Any unit of the kind will do, so the first in the list is taken. The caller still has to place
  // it; until then it takes no cells.
  const auto entry = std::ranges::find(list, unitId, &TmpBuildPanelData::buildId);
  if (entry == list.end()) return nullptr;
  const Uid uid = entry->uid;
  Construction* building = ObjectOf(uid);
  if (!building) {
    // A unit from the store has no record or object until it is first taken out. The record goes
    // in first, since SpawnTmpBuild is given only the uid.
    Map().builtConstructions.try_emplace(
        uid, BuiltConstructionData{.uid = uid, .unitId = unitId, .buildState = BuildState::BuildComplete});
    building = Construction::SpawnTmpBuild(uid, GameManager::InitGameModule().spawnTransform);
    if (!building) return nullptr;
  }
  // The stash is changed only once there is an object, so a unit that couldn't be made stays in
  // it.
  list.erase(entry);
  stashed_.erase(uid);
  Reveal(*building);
  onStashChange.Raise();
  return building;
}

// --- The end ---

std::vector<BuiltConstructionData*> BatchEdit::GetBatchChangeData() const {
  std::vector<BuiltConstructionData*> changed;
  for (auto& [uid, unit] : Map().builtConstructions) {
    const auto before = snapshot_.find(uid);
    const bool hasMoved = before != snapshot_.end() && before->second != Place{unit.pos, unit.dir};
    // Counts units taken out of the store, and recorded ones whose cell or direction differs from
    // the start. One that was moved and put back is no change, and one in the stash is left to
    // SendDecorateTmpBuild.
    if ((uid < 0 || hasMoved) && !stashed_.contains(uid)) changed.push_back(&unit);
  }
  return changed;
}

bool BatchEdit::HasChanges() const {
  // The set is sorted, so everything past 0 came from the map. Units that merely stayed in the
  // store have negative uids and are no change.
  return stashed_.upper_bound(0) != stashed_.end() || !GetBatchChangeData().empty();
}

bool BatchEdit::ConfirmTmpBuildStashPanelDic() const {
  // True when only decorations would leave the map, and also when nothing would.
  return std::all_of(stashed_.upper_bound(0), stashed_.end(),
                     [](Uid uid) { return BuildDataManager::IsGarnishId(Map().UniqueIdToUnitId(uid)); });
}

int BatchEdit::CountLeaving() const { return int(std::distance(stashed_.upper_bound(0), stashed_.end())); }

void BatchEdit::SendDecorateTmpBuild() {
  std::vector<ws::OperateUnitList> stored;
  // The list for Restore is replaced only when something leaves the map this time; otherwise the
  // one from an earlier session stays.
  if (CountLeaving() > 0) stored_.clear();
  for (const TmpBuildPanelData& entry : Stash(BuildingType::Garnish)) {
    const BuiltConstructionData* unit = Map().GetBuiltConstructionData(entry.uid);
    // A negative uid was in the store before the session and needs no message.
    if (entry.uid < 0 || !unit) continue;
    stored.push_back(Operation(*unit, UnitOperation::Store));
    // Remembers the place from the start of the session, not one the decoration was moved to
    // before it was stored. Both this and the operation have to be made before Drop removes the
    // record.
    stored_.emplace_back(entry.buildId, snapshot_[entry.uid]);
    GameManager::PlayerData().AddBuildTakeInNum(entry.buildId, 1);
    Drop(entry.uid);
  }
  Send(stored);
}

// In this order, since each batch may need the room that the one before has made.
void BatchEdit::Confirm() {
  if (!IsOpen()) return;
  SendDecorateTmpBuild();
  std::vector<ws::OperateUnitList> moved, added;
  for (const BuiltConstructionData* unit : GetBatchChangeData()) {
    if (unit->uid > 0) {
      moved.push_back(Operation(*unit, UnitOperation::Move));
      continue;
    }
    added.push_back(Operation(*unit, UnitOperation::Build));
    GameManager::PlayerData().RemoveBuildTakeInNum(unit->unitId);
    // The building waits for its id from the server, as any new one does.
    ObjectOf(unit->uid)->uid = 0;
    // Only the temporary record goes. The object stays on the map with a uid of 0, where
    // UserResourceManager::Unconfirmed finds it, and ClearTmpBuilt, which drops records with
    // negative uids, no longer reaches it.
    Map().RemoveConstruction(unit->uid);
  }
  Send(moved);
  Send(added);
  ClearTmpBuilt();
}

void BatchEdit::ResetConstructionData() {
  if (!IsOpen()) return;
  // All leave before any returns, since one may stand where another belongs.
  std::vector<Uid> returning(stashed_.upper_bound(0), stashed_.end());
  for (const BuiltConstructionData* unit : GetBatchChangeData()) {
    // Units from the store leave their cells too but aren't listed for return; ClearTmpBuilt
    // destroys them.
    if (Construction* building = ObjectOf(unit->uid)) building->LeaveCells();
    if (unit->uid > 0) returning.push_back(unit->uid);
  }
  for (const Uid uid : returning) {
    Construction* building = ObjectOf(uid);
    const auto before = snapshot_.find(uid);
    if (!building || before == snapshot_.end()) continue;
    Stand(*building, before->second);
  }
  ClearTmpBuilt();
}

void BatchEdit::Stand(Construction& building, Place place) {
  Map().UpdateMapInfo(building.uid, place.pos, place.dir);
  Placement::UpdateObjectPosition(*building.object, building.unitId,
                                  GridUtil::GetCellPositionFromGridCellIndex(place.pos), place.dir);
  Reveal(building);
  // The cells are taken last, when record and object are both at the new place.
  building.TakeCells();
}

int BatchEdit::CountRestorable() const {
  // A copy that is used up while counting: with three stored decorations of a kind and two left in
  // the store, the third finds 0 and isn't counted.
  std::map<int, int> inStore = GameManager::PlayerData().TakeInBuildData();
  return int(std::ranges::count_if(stored_, [&](const auto& unit) { return inStore[unit.first]-- > 0; }));
}

void BatchEdit::Restore() {
  for (const auto& [unitId, place] : stored_) {
    // A place that is blocked by now is passed over, and its decoration stays in the stash. Any
    // unit of the same kind can fill a free one, since the old uid went with its record.
    if (Run::Get<Placement>().FindObstacle(unitId, place.pos, place.dir) != Obstacle::None) continue;
    if (Construction* building = Take(unitId)) Stand(*building, place);
  }
}

void BatchEdit::ClearTmpBuilt() {
  // Relies on the records being sorted by uid: the temporary ones come first, and the loop ends at
  // the first that isn't negative.
  auto& records = Map().builtConstructions;
  while (!records.empty() && records.begin()->first < 0) Drop(records.begin()->first);
  // A StoreAll that is still spread over frames must not go on filling the stash after the session
  // has ended.
  storing_.Stop();
  snapshot_.clear();
  stash_.clear();
  stashed_.clear();
  GameManager::FarmCollectModule().ShowAll();
}

}  // namespace game
