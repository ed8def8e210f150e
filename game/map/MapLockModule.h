// The plots of the map: locked, being unlocked, and the player's own.
#pragma once
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "game/map/MapConstruction.h"
#include "game/protocol/GameFwd.h"
#include "game/shell/BaseModule.h"

namespace game {

struct UnlockedPlotData {
  int id;
  IVec3 pos;
};

// Pending
class MapLockModule : public BaseModule {
 public:
  MapLockModule() : BaseModule(ModuleType::Farm) {}

  std::vector<int> mapInfos;  // the plots that the player has begun to unlock

  void RefreshUnlockMap(const ws::UnlockMapResp& message) {}
  void InitData() {}
  // The footprint of that construction can not be built on.
  void RemBuildCells(const std::string& uid) {}

  // The plots around the player's first ones, and what the server says of one; null when it says nothing.
  std::vector<UnlockedPlotData> GetUnlockedPlotData() const { return {}; }
  const ws::UnlockMapInfo* GetMapInfo(int plotId) const { return nullptr; }
  IVec3 GetUnlockedPos(int plotId) const { return IVec3(0); }
  // Put the plot there as the server has it, or as a locked one.
  void CreateUnlockedMap(const ws::UnlockMapInfo& info, bool isFriend) {}
  // Null when there is no model for that state.
  MapConstruction* CreateMapPrefab(int plotId, int state, int finishTime) { return nullptr; }
  void CreatelockedMap(const UnlockedPlotData& plot, bool isFriend) {}
};

}  // namespace game
