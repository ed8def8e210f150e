// A building, a decoration, a farmland plot or a tile of the ground, as an object of the scene. The registry
// in game/map holds the player's ones as records; here they are made from those.
#pragma once
#include <string_view>

#include "game/home/Craftable.h"
#include "game/protocol/GameFwd.h"

namespace game {

class Construction : public Craftable {
 public:
  // --- Making them. Null, and a line in the log, when the unit has no model ---
  // The registry's one of that id.
  static Construction* Spawn(Uid uid, Object* parent);
  // What a closed area shows of its buildings.
  static Construction* SpawnLockBuild(int unitId, IVec3 cell, int dir, Object* parent);
  // One that the player is about to place.
  static Construction* CreateBuildMode(int unitId, Vec3 position);
  // On an island that is only looked at.
  static Construction* SimpleSpawn(Object* parent, int unitId, std::string_view cell, int dir);

  // --- After the server has spoken ---
  // Its state and times, its bubbles, and what a tap does.
  void InitComponents(const BuiltConstructionData& record);
  // A new building has got its id: the registry takes it in.
  void SetConstructionUid(const ws::Unit& unit);

  // Rests a little higher than the others.
  static bool IfHighBuilding(int unitId) { return unitId == 6905; }

 private:
  static Construction* Create(int unitId, IVec3 cell, int dir, Object* parent);
};

}  // namespace game
