// A building, a decoration, a farmland plot or a tile of the ground, as an object of the scene. The registry
// in game/map holds the player's ones as records; here they are made from those.
#pragma once
#include <functional>
#include <string_view>

#include "game/protocol/GameFwd.h"
#include "game/scene/world/Craftable.h"

namespace game {

struct SoftGuideData;

class Construction : public Craftable {
 public:
  // --- Making them. Null, and a line in the log, when the unit has no model ---
  // The registry's one of that id.
  static Construction* Spawn(Uid uid, Object* parent);
  // The same for one that is taken out of the editor's stash: no cell knows of it yet.
  static Construction* SpawnTmpBuild(Uid uid, Object* parent);
  // What a closed area shows of its buildings.
  static Construction* SpawnLockBuild(int unitId, IVec3 cell, int dir, Object* parent);
  // One that the player is about to place.
  static Construction* CreateBuildMode(int unitId, Vec3 position);
  // On an island that is only looked at. Only what a visitor can use takes taps.
  static Construction* SimpleSpawn(Object* parent, int unitId, std::string_view cell, int dir);
  // Things that lie anywhere, on no cell: a friend's gift, and the marker of a hint. `onClick`: what
  // a tap on the words does.
  static Construction* InstantiateGiftBox(Vec3 position, const ws::SendGiftInfo& gift);
  static Construction* InstantiateAngle(Vec3 position, const SoftGuideData& hint,
                                        std::function<void()> onClick);

  // --- After the server has spoken ---
  // Its state and times, its bubbles, and what a tap does.
  void InitComponents(const BuiltConstructionData& record);
  // A new building has got its id: the registry takes it in.
  void SetConstructionUid(const ws::Unit& unit);

  // It is a small green preview of that unit from now on.
  void SwapRoadMode(int newUnitId, Quat rotation);

  // --- Its cells ---
  // Whether the building stands on its cells: not while it is held or in the stash.
  bool IsStanding() const;
  void TakeCells();
  void LeaveCells();

  // People go round its cells, not over them.
  bool IsObstacle() const;
  // Rests a little higher than the others.
  static bool IfHighBuilding(int unitId) { return unitId == 6905; }

 private:
  static Construction* Create(int unitId, IVec3 cell, int dir, Object* parent,
                              OnIsland island = OnIsland::Own);
  static Construction* Equip(Object& object, int unitId, std::string_view model, int variant,
                             OnIsland island);
  static Construction* CreateLoose(int unitId, std::string_view model, Vec3 position);
  static Construction* SpawnRecord(Uid uid, Object* parent, bool takesCell);
  void DealWithSpecialBuilding() const;
};

}  // namespace game
