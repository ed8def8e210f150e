// The player's resources as the map's views show them.
#pragma once
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class UserResourceManager : public BaseModule {
 public:
  UserResourceManager() : BaseModule(ModuleType::Farm) {}

  // The number of the next copy, or of the last when there can't be another one.
  int GetNextBuildNumOrMax(int unitId) const { return 1; }
  // Whether there are the workers that the next copy asks for. With `showDialog` the player learns who is
  // missing.
  bool BuildNpcRestrict(int unitId, bool showDialog) const { return true; }
};

}  // namespace game
