// Where things are that stand or lie on the player's island without cells of their own: presents and the
// fairy. The player may build where they are.
#pragma once
#include <vector>

#include "engine/scene/Object.h"
#include "game/rules/GridUtil.h"

namespace game {

struct LooseThings {
  // On the player's land, by whatever it is. Closed areas are so as a whole.
  static bool IsBuiltOver(IVec3 cell);
  // To free land nearby, where no tree or roof hides it. It stays when there is none. `crowding`: so
  // many units further away are better than one more taken cell around it.
  static void PutInSight(Object& thing, float crowding, const std::vector<IVec3>& others = {});
};

// Leaves for free land as soon as a building stands where it is. Fields are no hindrance.
class StepsAside : public Component {
 public:
  void Awake() override { Update(); }
  void Update() override;
};

}  // namespace game
