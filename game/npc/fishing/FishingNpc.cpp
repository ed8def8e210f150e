/*
 * Drives the angler's animations and place, and changes the tool in their hand along with the
 * moves.
 */
#include "game/npc/fishing/FishingNpc.h"

#include "game/npc/fsm/NpcMoveUtil.h"

namespace game {

// An empty id changes nothing; any trigger other than the three with the rod puts the tool away.
void FishingNpc::SetAnimTrigger(std::string_view id) const {
  if (id.empty()) return;
  Moves().SetTrigger(id);
  const bool holdsRod = id == "FishingBegin" || id == "FishingFighting" || id == "FishingEnd";
  npcController->OnChangeTool(holdsRod ? NpcController::kFishToolId : NpcController::kNoTool);
}

void FishingNpc::PlayFishingBeginAnim(std::string_view stateName) const {
  Moves().Play(stateName);
  npcController->OnChangeTool(NpcController::kFishToolId);
}

void FishingNpc::MoveNpcToPos(Vec3 position, const Object* lookAt) const {
  Object& angler = *npcController->object;
  // The turn towards lookAt is worked out from the angler, who must first stand at the new place,
  // unrotated.
  angler.SetRotation(Quat(1, 0, 0, 0));
  angler.SetPosition(position);
  angler.SetRotation(NpcMoveUtil::GetAdjustPositionToDestination(lookAt, angler));
}

}  // namespace game
