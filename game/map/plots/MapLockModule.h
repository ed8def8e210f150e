// Plots of land: which cells of the map are the player's, and which of those are free. The island begins with
// some land; around it the player buys plots of 3 by 3 cells, one by one.
#pragma once
#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Lookup.h"
#include "game/config/records/LayoutConfigConfig.h"
#include "game/map/MapConstruction.h"
#include "game/protocol/GameFwd.h"
#include "game/rules/CellSet.h"
#include "game/rules/IslandPlaces.h"
#include "game/shell/BaseModule.h"

namespace game {

enum class MapUnLockState {
  Lock,
  UnLocking,      // until its finish time
  ToBeConfirmed,  // waits for the player's tap
  UnLocked,
};

// What the server says of a plot that was ever begun.
struct PlotInfo {
  MapUnLockState state = MapUnLockState::Lock;
  int finishTime = 0;  // of the unlocking, in Unix seconds
};
using PlotInfos = std::map<int, PlotInfo>;  // by the plots' ids

class MapLockModule : public BaseModule {
 public:
  MapLockModule() : BaseModule(ModuleType::Farm) {}
  void Init() override;
  void ModuleUpdate() override;

  // --- Land ---
  // Free for units, floor tiles and terrain tiles; a cell that is in none of them isn't the player's.
  CellSet buildCells, floorCells, terrainCells;
  // All the player's land, whatever stands on it.
  CellSet unlockMapCells;
  // What every island begins with.
  static constexpr CellRect kStart = places::kFirstLand;
  void InitData();

  // Whether the unit may cover that cell: free land that suits it, or, for what defends a crop, a farmland
  // plot.
  bool CheckGridCanBuildByPos(IVec3 cell, int unitId) const {
    return CheckGridCanBuildByCells({cell, cell}, unitId);
  }
  bool CheckGridCanBuildByCells(const CellRect& cells, int unitId) const;
  // A farmland plot without a prop.
  bool CheckGridCanPropItemByPos(IVec3 cell) const;
  bool CheckUnlockMapCell(IVec3 cell) const { return unlockMapCells.Has(cell); }

  // --- Plots ---
  static constexpr IVec3 kPlotSize{3, 0, 3};
  // All plots that can be bought, and those that were: the ones outside the land that an island begins with.
  std::vector<UnlockedPlotData> GetUnlockedPlotData() const;
  const UnlockedPlotData* GetUnlockedPlotDataByPos(IVec3 cell) const;
  // The middle of the plot; the origin, and an error in the log, when there is no such plot.
  static IVec3 GetUnlockedPos(int plotId);
  static CellRect PlotCells(int plotId) { return GridUtil::GetCells(GetUnlockedPos(plotId), kPlotSize); }
  // Whether the plot touches the player's land along an edge.
  bool CheckMapIsCanUnLock(IVec3 center) const;

  // What the player pays and gains for their n-th plot, and how many people they need for it.
  static const std::vector<ItemConf>& GetCostList(int n);
  static const std::vector<ItemConf>& GetRewardList(int n);
  static int GetPeopleCost(int n);
  static int GetUnlockTime(int n);  // in seconds
  int NextPlot() const { return static_cast<int>(mapInfos.size()) + 1; }

  // --- The player's plots ---
  PlotInfos mapInfos;
  // Null for one that was never begun.
  const PlotInfo* GetMapInfo(int plotId) const { return FindValue(mapInfos, plotId); }
  bool IsMapFinished() const;  // one is being unlocked
  void UnlockMap(int plotId);
  void RefreshUnlockMap(const ws::UnlockMapResp& message);
  // The plot's time is over: it waits for the player.
  void EndUnlocking(int plotId);
  // The player has taken the plot over.
  void FinishUnlockMap(int plotId);
  // The plot's cells become land. Cells that are land already stay as they are, free or taken.
  void AddPlotCells(int plotId);

  // --- Their signs in the scene ---
  // Of every plot that isn't unlocked, and of those among them that can be.
  std::map<int, Ref<MapConstruction>> unlockPrefabs, canUnlockPrefabs;
  // A new one stands there: it shows its border when the plot can be unlocked.
  void AddLine(MapConstruction& site);
  // A few chosen plots get a light above their trees.
  static void CheckMapLockLightShow(const UnlockedPlotData& plot);
  // Sets them all up anew: the player's own after a visit, or those of a visited island, which take no taps.
  void InitUnlockedPlotData();
  void InitUnlockedPlotData(const Repeated<ws::UnlockMapInfo>& friendsPlots);

 private:
  std::array<CellSet*, 4> AllCells() { return {&buildCells, &floorCells, &terrainCells, &unlockMapCells}; }
  void InitServerData(const ws::GetUserAssetResp& state);
  void RemovePlotCells(int plotId);
  void CreateSites(const PlotInfos& infos, bool isFriend);
  void ShowMapInfo(int plotId);
  void UpdateMapLine(int plotId);
};

}  // namespace game
