/*
 * Takes plots from Lock through UnLocking and ToBeConfirmed to UnLocked. UnlockMap pays and starts
 * the clock, ModuleUpdate notices when it runs out, and FinishUnlockMap turns the plot into land.
 * mapInfos holds the states, four cell sets hold the land and unlockPrefabs holds the signs, so a
 * change of state has to be carried over to the other two. Steps of the player are applied here
 * first and then sent to the server; InitServerData later brings everything in line with the
 * server's list.
 */
#include "game/map/plots/MapLockModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Known.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/config/ConfigModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockLightGroup.h"
#include "game/map/plots/MapLockedCloudGroup.h"
#include "game/map/roads/RoadManager.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"

namespace game {
namespace {

const MapConfig& Plots() { return GameManager::ConfigModule().newConfigTable.layoutConfigConfig->mapConfig; }

const UnlockedPlotCostData* CostRow(int n) {
  return FindRow(Plots().unlockConfigs, &UnlockedPlotCostData::index, n);
}

PlotInfo ToInfo(const ws::UnlockMapInfo& info) {
  return {Known(info.mapstatus(), MapUnLockState::Lock), Low32(info.finishtime())};
}

PlotInfos ToInfos(const Repeated<ws::UnlockMapInfo>& list) {
  PlotInfos infos;
  // If an id comes twice, the later entry wins.
  for (const ws::UnlockMapInfo& info : list) infos[info.mapid()] = ToInfo(info);
  return infos;
}

PlotInfo InfoOf(const PlotInfos& infos, int plotId) { return ValueOr(infos, plotId); }

// The camera never shows those far out at sea.
bool IsNearEnough(int plotId) { return GameManager::InitGameModule().IfUnlockMapOverCamera(plotId, 20); }

}  // namespace

void MapLockModule::Init() {
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { InitServerData(state); });
}

// Whether or not a bubble counts down.
void MapLockModule::ModuleUpdate() {
  // EndUnlocking writes to mapInfos during this loop, but to a key that exists, so nothing is
  // inserted. The new state also keeps the plot from being ended again at the next update.
  for (const auto& [plotId, info] : mapInfos) {
    if (info.state == MapUnLockState::UnLocking && info.finishTime <= DateUtil::NewDate())
      EndUnlocking(plotId);
  }
}

// --- Land ---

void MapLockModule::InitData() {
  for (CellSet* cells : AllCells()) cells->Set(kStart, true);
}

bool MapLockModule::CheckGridCanBuildByCells(const CellRect& cells, int unitId) const {
  // A prop goes onto farmland that is already occupied, so the tests for free land and terrain
  // don't apply to it.
  const bool isProp = TypeOfItem(unitId) == ItemType::BpBuffType;
  const auto& placement = Run::Get<Placement>();
  for (const IVec3 cell : cells) {
    const bool fits = isProp ? CheckGridCanPropItemByPos(cell)
                             : placement.CheckGridCanBuildByPos(cell) && buildCells.IsFree(cell);
    if (!fits) return false;
  }
  return isProp || GameManager::RoadManager().BuildIsCanBuildInTerrain(cells, unitId);
}

bool MapLockModule::CheckGridCanPropItemByPos(IVec3 cell) const {
  const Object* object = GameManager::UserResourceManager().GetConstructionAsset(cell);
  const Soil* soil = object ? object->Get<Soil>() : nullptr;
  return soil && !soil->propItem;
}

// --- Plots ---

std::vector<UnlockedPlotData> MapLockModule::GetUnlockedPlotData() const {
  std::vector<UnlockedPlotData> plots;
  for (const UnlockedPlotData& plot : Plots().unlockedPlotDatas) {
    const IVec3 center = GridUtil::GetPos(plot.pos);
    // On the edge of the first land there may be one; within it none.
    const CellRect inner{kStart.min + IVec3(1, 0, 1), kStart.max - IVec3(1, 0, 1)};
    // If the first land ran from 0 to 9, inner would run from 1 to 8: a plot centred on 0 is kept,
    // one centred on 1 is left out.
    if (!inner.Contains(center)) plots.push_back(plot);
  }
  return plots;
}

const UnlockedPlotData* MapLockModule::GetUnlockedPlotDataByPos(IVec3 cell) const {
  // Positions are compared as text, so GetPosStr has to spell them just as the configuration does.
  const std::string pos = GridUtil::GetPosStr(cell);
  for (const UnlockedPlotData& plot : Plots().unlockedPlotDatas) {
    if (plot.pos == pos) return &plot;
  }
  return nullptr;
}

IVec3 MapLockModule::GetUnlockedPos(int plotId) {
  if (const UnlockedPlotData* plot = FindRow(Plots().unlockedPlotDatas, &UnlockedPlotData::id, plotId))
    return GridUtil::GetPos(plot->pos);
  LogError("解锁地块配置错误，id={}", plotId);
  return IVec3(0);
}

bool MapLockModule::CheckMapIsCanUnLock(IVec3 center) const {
  return buildCells.Touches(GridUtil::GetCells(center, kPlotSize));
}

const std::vector<ItemConf>& MapLockModule::GetCostList(int n) {
  static const std::vector<ItemConf> kNone;
  const UnlockedPlotCostData* row = CostRow(n);
  return row ? row->costList : kNone;
}

const std::vector<ItemConf>& MapLockModule::GetRewardList(int n) {
  static const std::vector<ItemConf> kNone;
  const UnlockedPlotCostData* row = CostRow(n);
  return row ? row->rewardList : kNone;
}

int MapLockModule::GetPeopleCost(int n) {
  // Without a row for n the cost list is empty and the time is 0, so this number is what shows
  // that the plot is out of reach.
  constexpr int kNever = 999999;
  const UnlockedPlotCostData* row = CostRow(n);
  return row ? row->peopleCost : kNever;
}

int MapLockModule::GetUnlockTime(int n) {
  const UnlockedPlotCostData* row = CostRow(n);
  return row ? row->unlockTime : 0;
}

// --- The player's plots ---

// In a running game the island follows: a plot that was taken over here and that the server still keeps waits
// for the player again, and one that was taken over elsewhere becomes land.
void MapLockModule::InitServerData(const ws::GetUserAssetResp& state) {
  // Old and new states are both needed below, to tell which plots were gained and which were lost.
  const PlotInfos before = std::exchange(mapInfos, ToInfos(state.maplist()));
  // Until the scene is there, just the states are replaced; InitUnlockedPlotData reads them when
  // it sets up the signs.
  if (!Run::Get<Situation>().isMainSceneLoaded) return;
  const bool isHome = !IsVisiting();
  for (const UnlockedPlotData& plot : GetUnlockedPlotData()) {
    if (!before.contains(plot.id) && !mapInfos.contains(plot.id)) continue;
    const PlotInfo info = InfoOf(mapInfos, plot.id);
    if (info.state == MapUnLockState::UnLocked) {
      AddPlotCells(plot.id);
      // Comes before the erase, because ShowMapInfo finds the sign through unlockPrefabs.
      ShowMapInfo(plot.id);
      unlockPrefabs.erase(plot.id);
      continue;
    }
    if (InfoOf(before, plot.id).state == MapUnLockState::UnLocked) RemovePlotCells(plot.id);
    if (isHome) MapConstruction::CreateUnlockedMap(plot.id, info, false);
  }
  // AddLine adds entries but doesn't remove any, so a plot that has lost its neighbouring land
  // would stay here without this.
  canUnlockPrefabs.clear();
  for (const auto& [plotId, site] : unlockPrefabs) {
    if (site) AddLine(*site);
  }
}

bool MapLockModule::IsMapFinished() const {
  // A plot that waits for the player's tap no longer counts.
  return std::any_of(mapInfos.begin(), mapInfos.end(),
                     [](const auto& entry) { return entry.second.state == MapUnLockState::UnLocking; });
}

void MapLockModule::UnlockMap(int plotId) {
  // Read before the new entry goes in, since NextPlot counts mapInfos: with 4 plots begun n is 5,
  // and after the insertion it would be 6, with another price and time.
  const int n = NextPlot();
  // SubItems takes the payment, so the test for a plot already begun has to come first, or a
  // second tap would pay again.
  if (mapInfos.contains(plotId) || !GameManager::PlayerData().SubItems(GetCostList(n))) return;
  // A local finish time, so that the countdown starts at once; RefreshUnlockMap replaces it with
  // the server's.
  mapInfos[plotId] = {MapUnLockState::UnLocking, DateUtil::NewDate() + GetUnlockTime(n)};
  ShowMapInfo(plotId);
  if (const Ref<MapConstruction> site = ValueOr(unlockPrefabs, plotId))
    Run::Get<ResourceAnimController>().ShowPayment(GetCostList(n), *site->object);
  WebsocketClient::SendEvent("building.map.unlock", ws::UnlockMapReq({.mapid = plotId}));
}

void MapLockModule::RefreshUnlockMap(const ws::UnlockMapResp& message) {
  // The player may have bought the rest of the time since they asked.
  PlotInfo* plot = FindValue(mapInfos, message.mapinfo().mapid());
  if (!plot || plot->state != MapUnLockState::UnLocking) return;
  *plot = ToInfo(message.mapinfo());
  ShowMapInfo(message.mapinfo().mapid());
}

void MapLockModule::EndUnlocking(int plotId) {
  // The plot has to be in mapInfos already: for another id this would add an entry and so raise
  // the price of the next plot.
  mapInfos[plotId].state = MapUnLockState::ToBeConfirmed;
  if (unlockPrefabs.contains(plotId)) ShowMapInfo(plotId);  // a visited island has none
  Publish(PushUpdateTask{{TaskType::AreaUnlock}});
}

void MapLockModule::ShowMapInfo(int plotId) {
  const auto site = unlockPrefabs.find(plotId);
  const PlotInfo info = InfoOf(mapInfos, plotId);
  // The clouds go as soon as a plot is being cleared, so that the player sees the work go on.
  if (info.state != MapUnLockState::Lock) MapLockedCloudGroup::SendOperatorCloudEvent(std::to_string(plotId));
  if (site != unlockPrefabs.end() && site->second)
    site->second->UpdateMapData(int(info.state), info.finishTime);
}

void MapLockModule::AddPlotCells(int plotId) {
  for (const IVec3 cell : PlotCells(plotId)) {
    for (CellSet* cells : AllCells()) {
      // Each set is asked separately, because setting a cell that is there already would mark it
      // as free even under a building.
      if (!cells->Has(cell)) cells->Set(cell, true);
    }
  }
}

void MapLockModule::RemovePlotCells(int plotId) {
  for (const IVec3 cell : PlotCells(plotId)) {
    // A plot on the edge can overlap the first land, and those cells stay the player's whatever
    // happens to the plot.
    if (kStart.Contains(cell)) continue;
    for (CellSet* cells : AllCells()) cells->Remove(cell);
  }
}

// The order matters: the sign is updated while it is still listed, and the cells become land
// before UpdateMapLine tests the neighbours against them.
void MapLockModule::FinishUnlockMap(int plotId) {
  if (auto* info = FindValue(mapInfos, plotId)) {
    info->state = MapUnLockState::UnLocked;
    ShowMapInfo(plotId);
  }
  AddPlotCells(plotId);
  UpdateMapLine(plotId);
  unlockPrefabs.erase(plotId);
  Publish(PushUpdateTask{{TaskType::AreaUnlock}});

  WebsocketClient::SendEvent("building.map.unlock.finish", ws::FinishUnlockMapReq({.mapid = plotId}));
}

// --- Signs ---

void MapLockModule::InitUnlockedPlotData() { CreateSites(mapInfos, false); }

void MapLockModule::InitUnlockedPlotData(const Repeated<ws::UnlockMapInfo>& friendsPlots) {
  // The friend's states are passed on without being stored, so mapInfos, its countdowns and
  // NextPlot remain the player's own during a visit.
  CreateSites(ToInfos(friendsPlots), true);
}

void MapLockModule::CreateSites(const PlotInfos& infos, bool isFriend) {
  unlockPrefabs.clear();
  canUnlockPrefabs.clear();
  MapLockLightGroup::SendClearMapLight(0);
  MapLockedCloudGroup::OperatorAllCloud(true);
  for (const UnlockedPlotData& plot : GetUnlockedPlotData()) {
    // Plots too far out get no sign, so a locked plot may be missing from unlockPrefabs, and
    // lookups there have to allow for it.
    if (IsNearEnough(plot.id)) MapConstruction::CreateUnlockedMap(plot.id, InfoOf(infos, plot.id), isFriend);
  }
}

void MapLockModule::CheckMapLockLightShow(const UnlockedPlotData& plot) {
  constexpr int kLightIdList[] = {1340, 1300, 1272, 1294, 98, 350, 158, 602};
  // Calling this again for a plot is harmless, as the light group keeps one light for each id.
  if (std::ranges::count(kLightIdList, plot.id))
    MapLockLightGroup::SendCreateLight(GridUtil::GetCellPositionFromGridCellIndex(GridUtil::GetPos(plot.pos)),
                                       plot.id);
}

void MapLockModule::AddLine(MapConstruction& site) {
  const bool canUnlock = CheckMapIsCanUnLock(GetUnlockedPos(site.mapId));
  if (canUnlock) canUnlockPrefabs[site.mapId] = &site;
  site.SetLineState(canUnlock);
}

// The plots around one that has become land may be within reach now.
void MapLockModule::UpdateMapLine(int plotId) {
  const IVec3 center = GetUnlockedPos(plotId);
  for (int i = -2; i <= 2; ++i) {
    // These are the 20 centres whose plots share an edge with this one: 3 cells away along one
    // axis and at most 2 along the other. From (10, 0, 10), covering 9 to 11 both ways, the step
    // (2, 0, 3) leads to a plot with x 11 to 13 and z 12 to 14, which meets it along x 11. With 3
    // in both directions they would touch at a corner.
    for (const IVec3 step : {IVec3(i, 0, 3), IVec3(i, 0, -3), IVec3(3, 0, i), IVec3(-3, 0, i)}) {
      const UnlockedPlotData* plot = GetUnlockedPlotDataByPos(IVec3(center.x, 0, center.z) + step);
      const auto site = plot ? unlockPrefabs.find(plot->id) : unlockPrefabs.end();
      if (site != unlockPrefabs.end() && site->second) AddLine(*site->second);
    }
  }
  // The loop skips the plot itself, which is land now and can't be bought any more.
  canUnlockPrefabs.erase(plotId);
}

}  // namespace game
