// The registry of what stands on the player's island: constructions and crops by the server's ids. It holds
// records; their objects are in UserResourceManager, by cell. Where something may stand is in Placement.h.
#pragma once
#include <functional>
#include <map>
#include <unordered_map>
#include <vector>

#include "engine/core/Run.h"
#include "engine/core/Signal.h"
#include "engine/core/StopScope.h"
#include "engine/core/Task.h"
#include "engine/scene/Object.h"
#include "game/config/records/ConfigEnums.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/BuildRecords.h"
#include "game/shell/PerSignIn.h"
#include "game/shell/Situation.h"

namespace game {

class Construction;

// An object was made by the time-sliced instantiator.
struct SpawnEvent {
  std::string name;
  Ref<Object> object;
};
// The build-edit frame may confirm again.
struct RefreshBuildEidtConfimBtn {
  int unitId = 0;
};

class BuildDataManager : public PerSignIn {
 public:
  BuildDataManager();
  // Starts the instantiator anew, with so many objects in a frame.
  void SetPeakLoad(int peakLoad);

  // --- The player's state ---
  // At the sign-in and whenever it was asked for. In a running game it is merged into the island that is
  // there. MessageGate.h tells how it gets here.
  void OnGetUserAssets(const ws::GetUserAssetResp& state);
  // Then every module takes its share of it.
  Signal<const ws::GetUserAssetResp&> onGetUserAssetsAction;

  // Ready for the player's state to be built anew.
  void InitBuildDataManager();

  // A newer version of the game is required: no state is applied any more.
  void SetUpdateVersion() { isUpdateVersion_ = true; }
  void HandleVersionUpdates(const ws::PushUpgradeCvc& message);

  // --- Constructions, in the order of their ids ---
  std::map<Uid, BuiltConstructionData> builtConstructions;
  // Null for one that isn't there.
  BuiltConstructionData* GetBuiltConstructionData(Uid uid);
  int UniqueIdToUnitId(Uid uid) const;  // -1 for such a one
  IVec3 GetBuildPos(Uid uid) const;     // the origin
  // Their components, once they were spawned.
  std::unordered_map<Uid, Ref<Construction>> constructions;
  Construction* GetConstruction(Uid uid) const;

  static BuiltConstructionData SetBuiltConstructionData(const ws::Unit& unit);
  // A new building has got its id.
  void AddConstruction(IVec3 cell, int dir, const ws::Unit& unit);
  void RemoveConstruction(Uid uid);
  // Of a construction or a crop that was moved.
  void UpdateMapInfo(Uid uid, IVec3 cell, int dir);

  std::vector<const BuiltConstructionData*> GetUnits(int unitId) const;
  std::vector<Uid> GetFactoriesUniqueID(int unitId) const;
  std::vector<Uid> GetAllFactoryUid() const;
  // Which of its kind it is, from 1; 0 when it isn't there.
  int GetCurrentBuildCount(int unitId, Uid uid) const;
  // The objects of all constructions of that kind.
  std::vector<Object*> GetBuildsByBuildingType(BuildingType type) const;
  // Both 0 when there is none. With the flag only houses, workshops and pens are drawn.
  Uid GetRandomUniqueId(bool removeGarnishAndPlant) const;
  Uid GetRandomUniqueIdByUnitId(int unitId) const;
  // The origin when there is none.
  IVec3 GetRandomBuildPos() const { return GetBuildPos(GetRandomUniqueId(true)); }

  // --- Crops, by the ids of their plots ---
  std::map<Uid, SowedPlantData> sowedPlants;
  SowedPlantData* GetSowedPlant(Uid uid);
  void AddPlant(const SowedPlantData& plant) { sowedPlants[plant.uid] = plant; }
  void RemovePlant(Uid uid) { sowedPlants.erase(uid); }

  // --- Kinds ---
  // Of a building or a crop. What isn't in the catalogue counts as Community.
  static BuildingType GetBuildTypeByUnitId(int unitId);
  // Lies flat on the ground and can't be picked up.
  static bool IsTypeIsRoad(BuildingType type, int unitId);
  static bool IsTypeIsRoad(int unitId) { return IsTypeIsRoad(GetBuildTypeByUnitId(unitId), unitId); }
  static bool IsTypeIsPlant(int itemId);
  static int GetPopulationTypeByUnitId(int unitId) { return unitId / 100 % 100; }
  static bool IsGarnishId(int unitId) { return GetBuildTypeByUnitId(unitId) == BuildingType::Garnish; }
  bool IsPlowland(Uid uid) const;

  // --- May the player build it? ---
  // Shows what is missing when not.
  static bool CheckByUnitId(int unitId);
  // Leads the player to a building of that kind that waits for them, or to the build store. False when there
  // is nothing more to build.
  static bool JumpBuild(BuildingType type);
  // Whether one of that kind waits for the player or can still be placed, whatever it costs.
  static bool GetBuildingTypeCanBuildNoLimit(BuildingType type);
  static bool JumpPopulationBuild() {
    return JumpBuild(BuildingType::Tenement) || JumpBuild(BuildingType::Community);
  }
  static std::vector<int> GetUnLockAllBuildEx(BuildingType type);

 private:
  void GenerateAssetsData(const ws::GetUserAssetResp& state);

  bool isUpdateVersion_ = false;
};

}  // namespace game
