// Lets an object of the home map be placed: it follows the finger from cell to cell, turns, shows whether it
// fits, and goes back when the player changes their mind. Also knows when it will be finished.
#pragma once
#include "engine/scene/Object.h"
#include "game/scene/world/Craftable.h"

namespace game {

class BuildPerformance;
struct ItemConf;

class Buildable : public Component {
 public:
  // --- Placing ---
  // Lifts it up and lets it follow the finger, until FinishBuild puts it down.
  void StartBuild();
  void FinishBuild();
  bool IsPlacing() const { return placing_; }
  // The next quarter turn.
  void RotateManually();
  // Onto the cells under that place, as it is turned now. Shows the cells, and whether it fits there.
  void FindAutoPosition(Vec3 position) { Stand(position, Craft().Dir()); }
  // The same, but only while it is being placed.
  void SetBuildPositionTemporary(Vec3 position);
  bool CheckIfCanBuild() const;
  // The place to go back to.
  void SetRestorePositionAndRotate();
  void RestorePositionAndRotate();
  // While it is dragged, the camera stays.
  void SetOnDragMode(bool drag);

  // --- Time, in Unix seconds ---
  int64_t finishTime = 0, startTime = 0;  // of its construction
  // Here, in its record and on its bubble. A start of 0 leaves the one it has.
  void SetBuildFinishTime(int64_t finish, int64_t start);

  // --- Construction ---
  // Its Selectable has another state: shows it, and tells the record and the hints.
  void IsChangeBuildState();
  // Its construction has begun.
  void OnBuilding();
  // The time is over. BuildTimeManager sees to that, whether or not a bubble counts down.
  void SetBuildingComplete();
  // The player has finished it.
  void HandleFirshBuildAction();
  // It stands there for the first time: as much as its price in the store is worth.
  void Celebrate(Phrase text) const;

  // A workshop or a pen shows anew what it is making.
  void RefreshFactoryBuildState() const;
  void OnEnable() override { RefreshFactoryBuildState(); }

  BuildPerformance& Performance() const;

 private:
  Craftable& Craft() const { return *object->Get<Craftable>(); }
  void Stand(Vec3 position, int dir);
  void MarkInTheWay(const std::vector<Object*>& things);
  // Null for one that the registry doesn't know.
  BuiltConstructionData* Record() const;

  bool placing_ = false;
  std::vector<Ref<Object>> inTheWay_;  // of where it is held
  Vec3 restorePosition_{0};            // the origin: none
  int restoreDir_ = 0;
};

}  // namespace game
