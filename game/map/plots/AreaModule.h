// The areas of the map, with their inhabitants.
#pragma once
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class AreaModule : public BaseModule {
 public:
  AreaModule() : BaseModule(ModuleType::Farm) {}

  Ref<Object> areaFriendParent;  // of the areas on an island that is visited

  Task<> LoadArea(std::stop_token stop) { return {}; }
  std::vector<int> ClosedAreas() const { return {}; }
  // Shows the player the closed area that brings such a building. False when their level opens none.
  bool JumpToAreaOf(int unitId) { return false; }
  // A tap on a building there counts for the area.
  void OnClockUnLockBuild(int areaId) {}
};

}  // namespace game
