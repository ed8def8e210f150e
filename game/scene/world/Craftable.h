// Anything that stands on the home map: what it is, and the server's id for it.
#pragma once
#include "engine/scene/Object.h"
#include "game/map/edit/BuildInfo.h"
#include "game/rules/BuildRecords.h"

namespace game {

// Each island counts its ids for itself, and the registry knows those of the player's own only.
enum class OnIsland { Own, Visited };

class Craftable : public Component {
 public:
  int unitId = 0;  // of a crop: its item
  Uid uid = 0;     // of a crop: its plot's
  OnIsland island = OnIsland::Own;
  int areaId = 0;  // the closed area that it stands in

  IVec3 Cell() const { return object->Get<BuildInfo>()->cellIndex; }
  int Dir() const { return object->Get<BuildInfo>()->dir; }
};

}  // namespace game
