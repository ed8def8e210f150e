// The plots of the map: locked, being unlocked, and the player's own.
#pragma once
#include <string>

#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

// Pending
class MapLockModule : public BaseModule {
 public:
  MapLockModule() : BaseModule(ModuleType::Farm) {}

  void RefreshUnlockMap(const ws::UnlockMapResp& message) {}
  void InitData() {}
  // The footprint of that construction can not be built on.
  void RemBuildCells(const std::string& uid) {}
};

}  // namespace game
