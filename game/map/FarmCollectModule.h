// Things to pick up on the farm.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

class Selectable;

// Pending
class FarmCollectModule : public BaseModule {
 public:
  FarmCollectModule() : BaseModule(ModuleType::Farm) {}
  // Picks something up that lies on the island.
  void Collect(Selectable& found) {}

  // Leads the player to where the item can be picked up.
  void JumpToCollect(int itemId) {}
  Vec2 animStartPosition{0};  // on the screen, where something was collected last
};

}  // namespace game
