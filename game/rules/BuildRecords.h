// What the player's island holds, as the registry keeps it: constructions and crops by the server's ids.
#pragma once
#include <cstdint>

#include "engine/core/Math.h"
#include "game/rules/Moment.h"

namespace game {

// The server's id of a unit. 0: it has none yet. Below 0: the unit is in store and only exists while the
// player rearranges the island.
using Uid = int64_t;

enum class BuildState {
  Default,
  InBuilding,
  BuildFinish,  // waits for the player's tap
  BuildComplete,
  BuildLock,  // stands in a closed area
};

struct BuiltConstructionData {
  Uid uid = 0;
  int unitId = 0;  // what it is
  IVec3 pos{0};    // the cell that it stands on; see GridUtil::GetCells
  int dir = 0;     // quarter turns, 0 to 3
  BuildState buildState = BuildState::Default;
  Moment startTime = 0, finishTime = 0;  // of its construction
  int tipState = 0;
  int buffTime = 0;  // seconds that workers have saved
};

// When it is ripe stands in the plot's production slot.
struct SowedPlantData {
  Uid uid = 0;     // of the plot
  int unitId = 0;  // the crop's item
  IVec3 pos{0};
};

}  // namespace game
