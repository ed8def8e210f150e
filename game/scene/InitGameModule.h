// Brings the home scene up, unit by unit, and keeps what the units made.
#pragma once
#include "engine/core/Math.h"
#include "engine/core/Run.h"
#include "engine/scene/Object.h"
#include "game/scene/GameInitUnit.h"
#include "game/shell/BaseModule.h"
#include "game/shell/Situation.h"

namespace game {

class InitGameModule : public BaseModule {
 public:
  static constexpr bool kRenewed = false;  // the ground of the scene stays

  // How many objects are made between two frames while the island fills.
  static constexpr int kPerFrameSpawnCount = 10;

  InitGameModule() : BaseModule(ModuleType::Common) {}
  // The island goes with the records that it shows.
  void Destroy() override;

  // Runs the units, one at a time, each after those it depends on. Ends with this sign-in.
  void Start(std::vector<GameInitUnit> units);
  // The order in which they run. One whose dependency is missing is left out; a circle is cut.
  static std::vector<GameInitUnit> TopoSort(std::vector<GameInitUnit> units);

  bool isLoadCompleted = false;  // every unit has run
  float built = 0;               // the part of the island that stands, up to 1

  // The parents of what stands on the map.
  Ref<Object> spawnTransform;  // constructions
  Ref<Object> npcParent, mapSence, areaSence;
  Ref<Object> giftObj;  // gift boxes, shown and hidden together
  Ref<Object> sceneBasePrefab;
  // Destroys all that stands on the ground, here and on an island that is visited.
  void ClearIsland();

  // The part of the map that the camera can show, in the world and in cells.
  void SetCameraArea(const Bounds& area);
  bool IfInCameraArea(IVec3 cell, int offset) const;
  bool IfUnlockMapOverCamera(int plotId, int offset) const;

  // The player is back from a mini-game, or sees the island for the first time.
  void BackToMainScene();

 private:
  Task<> InitGame(std::vector<GameInitUnit> units, std::stop_token stop);
  void LoadError(const GameInitUnit& unit, const std::string& error);

  IVec3 cameraMin_{0}, cameraMax_{0};
};

}  // namespace game
