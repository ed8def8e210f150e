// Places and turns for all who walk or fly over the island.
#pragma once
#include "engine/navigation/NavAgent.h"
#include "game/scene/world/Construction.h"

namespace game {

struct NpcMoveUtil {
  // The middle of each side, from the door round the building.
  static std::vector<Vec3> GetBuildPosition(const Construction& building);
  // The middle of the nearest free cell within two of it; its own place when there is none.
  static Vec3 GetNearestFreePosition(const Object& building);
  // Too far to work from.
  static bool CheckDistance(Vec3 a, Vec3 b) { return glm::distance(a, b) > 3; }
  static bool IsAgentMoving(const NavAgent& agent) { return !agent.ActiveAndEnabled() || agent.IsMoving(); }

  // Upright, looking towards the target; as it is without one.
  static Quat GetAdjustPositionToDestination(const Object* target, const Object& agent);
  static Task<> RotateToQuaternionAsync(Quat rotation, Ref<Object> object, std::stop_token stop);
  static Task<> Face(const Component* target, Object& agent, std::stop_token stop) {
    return RotateToQuaternionAsync(GetAdjustPositionToDestination(target ? target->object : nullptr, agent),
                                   &agent, stop);
  }
};

}  // namespace game
