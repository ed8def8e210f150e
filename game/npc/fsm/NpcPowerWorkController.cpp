/*
 * Turns a worker's stamina and list of buildings into the next StateData. UpdatePowerWorkData
 * hands in the list; CheckNpcActionData then drops the buildings that are gone, takes the next one
 * in turn and chooses between working, resting and idling. With no building left, that of their
 * skill gives the place, and without one the answer is empty.
 */
#include "game/npc/fsm/NpcPowerWorkController.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/npc/NpcDevelopmentModule.h"
#include "game/npc/NpcStaminaModule.h"
#include "game/npc/fsm/NpcMoveUtil.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

Construction* Standing(Uid uid) { return ValueOr(Run::Get<BuildDataManager>().constructions, uid); }

}  // namespace

void NpcPowerWorkController::UpdatePowerWorkData(const std::vector<Uid>& uids) {
  buildings_ = uids;
  if (uids.empty()) visited_.clear();
}

// Work takes both strength and a building, Idle is neither, and one without the other gives
// Recovery. Missing stamina data counts as no strength.
NpcPowerWorkState NpcPowerWorkController::GetNpcPowerWorkState() const {
  const NpcStaminaData* stamina = GameManager::NpcStaminaModule().GetNpcStaminaData(npcId_);
  const bool isWork = stamina && stamina->IsWork();
  if (isWork == buildings_.empty()) return NpcPowerWorkState::Recovery;
  return isWork ? NpcPowerWorkState::Work : NpcPowerWorkState::Idle;
}

Construction* NpcPowerWorkController::GetPowerTargetData() {
  std::erase_if(buildings_, [](Uid uid) { return !Standing(uid); });
  // With buildings A and B, successive calls give A, B and A again, as a full round empties
  // visited_. An empty list empties it too, and then the result is null.
  if (std::ranges::all_of(buildings_, [this](Uid uid) { return visited_.contains(uid); })) visited_.clear();
  for (const Uid uid : buildings_)
    if (visited_.insert(uid).second) return Standing(uid);
  return nullptr;
}

std::optional<Vec3> NpcPowerWorkController::GetSkillBuildPos() const {
  const int unitId = GameManager::NpcDevelopmentModule().GetNpcSkillBuildId(npcId_);
  const Construction* building =
      unitId == 0 ? nullptr : Standing(Run::Get<BuildDataManager>().GetRandomUniqueIdByUnitId(unitId));
  return building ? std::optional(NpcMoveUtil::GetNearestFreePosition(*building->object)) : std::nullopt;
}

std::optional<StateData> NpcPowerWorkController::CheckNpcActionData() {
  // Comes before the phase is read, because it removes vanished buildings: Work then means that
  // the list isn't empty, and so that target isn't null.
  Construction* target = GetPowerTargetData();
  const NpcPowerWorkState phase = GetNpcPowerWorkState();
  if (phase == NpcPowerWorkState::Work) {
    const NpcInfoAllData* npc = GameManager::NpcDevelopmentModule().GetNpcInfoData(npcId_);
    return StateData{npcId_, NpcActionStateType::Productive, NpcMoveData{target->object->Position()}, target,
                     npc ? npc->targetId : 0};
  }
  // A sleeper stays by the first of their buildings, instead of getting up for each in turn.
  const std::optional<Vec3> spot =
      target ? NpcMoveUtil::GetNearestFreePosition(*Standing(buildings_.front())->object)
             : GetSkillBuildPos();
  if (!spot) return {};
  const bool rests = phase == NpcPowerWorkState::Recovery;
  return StateData{npcId_, rests ? NpcActionStateType::Recovery : NpcActionStateType::Idle,
                   NpcMoveData{*spot}};
}

}  // namespace game
