// Tells the player what is still missing for a building.
#pragma once
#include "game/config/BuildingConfig.h"

namespace game {

// Pending
struct BuildConditionDialog {
  static void ShowNpcCondition(const NpcBuildingCondition& condition) {}
};

}  // namespace game
