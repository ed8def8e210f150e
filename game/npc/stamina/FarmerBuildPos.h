// Where the animals of a pen are fed from. All places are the middles of cells.
#pragma once
#include "game/scene/world/Construction.h"

namespace game {

class FarmerBuildPos : public Component {
 public:
  // Null for a building without animals.
  static FarmerBuildPos* Of(Construction* building);

  // A herder's way along the fence.
  std::vector<Vec3> GetAllActionPos() const;
  // The next animal, for a herder and for a robot: each goes round by itself.
  Vec3 GetActionPos() { return NextSlot(curIndex_); }
  Vec3 GetSlotPos() { return NextSlot(slotIndex_); }
  // A heart over the animal that a robot has last been sent to.
  void PlayLoveEffect() const;

 private:
  Vec3 NextSlot(size_t& counter) const;

  std::vector<Vec3> slots_;  // in the building's own space; never empty
  size_t curIndex_ = 0, slotIndex_ = 0;
};

}  // namespace game
