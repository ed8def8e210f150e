/*
 * Keeps a player's island and answers the requests that build, move, sell, store and finish things
 * on it. A batch of operations first changes the buildings one by one; only then is the room
 * checked for everything that was placed, against the land worked out from plots, closed areas and
 * the other buildings. Constructions and plots are begun by one request and ended by another,
 * which is refused until the time is over. All of this works on the player's Island record, and a
 * request that breaks a rule ends by throwing a Refusal. The snapshot functions turn the same
 * record into messages.
 */
#include "server/features/Island.h"

#include <set>
#include <unordered_map>

#include <glm/gtx/hash.hpp>

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/BuildRules.h"
#include "game/rules/CellSet.h"
#include "game/rules/IslandPlaces.h"
#include "game/rules/ItemIds.h"
#include "game/rules/NetWorkErrorCode.h"
#include "game/rules/Tile.h"
#include "server/content/Content.h"
#include "server/content/Settings.h"
#include "server/features/Decorations.h"
#include "server/features/Defences.h"
#include "server/features/Features.h"
#include "server/features/Items.h"
#include "server/features/Pace.h"
#include "server/features/Production.h"
#include "server/features/Rewards.h"
#include "server/features/Unlocks.h"
#include "server/features/Workers.h"

namespace server {
namespace {

using engine::IVec3;
using game::BuildState;
using game::CellRect;
using game::GridUtil;
using game::NetWorkErrorCode;

// These numbers are the optype that a request carries, so they can't be reordered.
enum Operation { kBuild = 1, kMove, kSell, kStore, kMount };

// The result belongs to the content data and not to the island, so it outlives the building that
// it was looked up for.
const game::BuildingConfData& KnownBuilding(int unit) {
  const game::BuildingConfData* kind = Data().buildings.GetOrDefault(unit);
  if (!kind) throw Refusal{NetWorkErrorCode::ParamError, fmt::format("there is no building {}", unit)};
  return *kind;
}

// --- Checks ---

// Refuses when the placed buildings lie on each other or on anything else. What lies there to be picked up is
// buried.
void MakeRoomFor(Island& island, const std::set<int64_t>& placed) {
  // Finds are the buildings of type Collection. They don't block a placement, so they are gathered
  // first and left out of the land.
  std::set<int64_t> finds;
  for (const auto& [id, building] : island.buildings) {
    if (KnownBuilding(building.unit).buildingType == game::BuildingType::Collection) finds.insert(id);
  }
  // The placed buildings stand on the island already. If they weren't left out here, each would
  // collide with itself.
  std::set<int64_t> loose = placed;
  loose.insert(finds.begin(), finds.end());
  game::CellSet land = Land(island, loose);
  for (const int64_t id : placed) {
    const Building& building = island.buildings.at(id);
    const CellRect cells = Cells(building);
    // A cell without a terrain tile counts as type 0.
    bool fits = game::BuildRules::TerrainAdmits(
        cells, building.unit, [&](IVec3 cell) { return TileAt(island.terrain, cell).value_or(0); });
    for (const IVec3 cell : cells) fits &= land.IsFree(cell) && game::places::IsFirmGround(cell);
    if (!fits)
      throw Refusal{NetWorkErrorCode::StateError, "no room at " + GridUtil::GetPosStr(building.cell)};
    // The cells are taken as soon as a building fits, so that the next one in the same batch can't
    // be put on them.
    land.Set(cells, false);
  }
  // A find is gone when its own cell is no longer free. The others stay where they are.
  for (const int64_t id : finds) {
    if (!land.IsFree(island.buildings.at(id).cell)) island.buildings.erase(id);
  }
}

// A condition of type 1 asks for a count of an item. Any other is read as a number of hired
// workers of one type, each of at least some level: for two of level 3, workers of levels 2, 3 and
// 5 are enough.
bool IsMet(Player& player, const game::UnlockCondition& condition) {
  if (condition.condType == 1) return CountItem(player, condition.id) >= condition.num;
  const game::NpcBuildingCondition needed(condition);
  return std::ranges::count_if(player.Get<Workers>().hired, [&](const auto& worker) {
           return int(RulesOfWorkers().GetNpcType(worker.first)) == needed.npcType &&
                  worker.second.level >= needed.npcLevel;
         }) >= needed.npcNum;
}

// One more of that kind, as the store, the player's level, their people and their workers allow.
void CheckConditions(Player& player, const game::BuildingConfData& kind, int number) {
  // A season needs both its ends. If either is zero, the building is sold all year, and the two
  // end moments themselves still belong to the season.
  const bool isOffSeason = kind.startTime && kind.endTime && (Now() < kind.startTime || Now() > kind.endTime);
  if (kind.isShow == game::BuildOpenType::Close || isOffSeason ||
      game::BuildRules::IsFlat(kind.buildingType, kind.id))
    throw Refusal{NetWorkErrorCode::StateError, kind.name + " isn't sold"};
  // The number is that of the copy about to be built. With a count of 2, the third is refused, but
  // decorations have no such limit.
  if (kind.buildingType != game::BuildingType::Garnish && number > kind.count)
    throw Refusal{NetWorkErrorCode::StateError, fmt::format("no more than {} of {}", kind.count, kind.name)};
  const game::BuildConfig* copy = kind.Copy(number);
  // A kind may have no data for this copy. Then there are no further conditions, and the loop runs
  // over an empty list.
  for (const game::UnlockCondition& condition :
       copy ? copy->unlockCondition : std::vector<game::UnlockCondition>()) {
    if (!IsMet(player, condition))
      throw Refusal{NetWorkErrorCode::ErrUnlock, fmt::format("{} of {} first", condition.num, condition.id)};
  }
}

// --- Operations ---

void SetPlace(Building& building, const ws::OperateUnitList& request) {
  building.cell = GridUtil::GetPos(request.gridpos());
  building.dir = request.dir();
  // A place is a cell on the map at height 0, with one of four turns, 0 to 3. The building has
  // been written to by now, and the refusal is what stops the request.
  if (!game::CellSet::IsInMap(building.cell) || building.cell.y != 0 || building.dir < 0 || building.dir > 3)
    throw Refusal{NetWorkErrorCode::ParamError, "there is no such place"};
}

// Takes the building's price. A building that takes time is begun, any other stands at once.
void PayForBuilding(Player& player, Building& building, const game::BuildingConfData& kind, int number) {
  // The conditions come first, so that nothing is paid for a building that isn't allowed.
  CheckConditions(player, kind, number);
  const game::BuildConfig* copy = kind.Copy(number);
  // Each copy has its own price. Without data for it, the building is free and stands at once.
  if (copy) PayItems(player, Sum(copy->costBeforeList));
  const bool takesTime = copy && copy->buildTime > 0;
  if (takesTime) {
    building.state = BuildState::InBuilding;
    building.start = Now();
    // This is the end as it looks at the start. FinishOf works it out anew later, since workers
    // can shorten it.
    building.finish = Now() + PaceOf(player).ConstructionTime(kind.id, copy->buildTime);
  }
  // Rewards are for a building that stands. One that takes time gets them in CollectUnits, so
  // giving them here too would pay twice.
  if (takesTime) return;
  if (copy) GiveRewards(player, copy->rewardList);
  Did(player, {Verb::Built, kind.id});
}

// Puts up a building from the store if there is one, and sells a new one otherwise. One from the
// store costs nothing, passes no conditions, and is complete at once by the defaults of Building.
int64_t Build(Player& player, const ws::OperateUnitList& request) {
  Island& island = player.Edit<Island>();
  const game::BuildingConfData& kind = KnownBuilding(request.unitid());
  Building building{.unit = kind.id};
  SetPlace(building, request);

  // This makes an entry of zero for a kind that was never stored. AddIsland leaves such entries
  // out.
  int& stored = island.store[building.unit];
  if (stored > 0)
    --stored;
  else
    PayForBuilding(player, building, kind, CountUnits(island, building.unit) + 1);
  // Ids only grow here. OperateUnits tells new buildings from moved ones by that.
  const int64_t id = ++island.lastId;
  island.buildings[id] = building;
  Did(player, {Verb::Placed, kind.id});
  return id;
}

// GetBuilding refuses an unknown id before the building is looked up by brackets, which would
// otherwise make an empty one.
int64_t Move(Player& player, const ws::OperateUnitList& request) {
  const int64_t id = int64_t(request.id());
  const game::BuildingConfData& kind = KnownBuilding(GetBuilding(player, id).unit);
  if (game::BuildRules::IsFixed(kind.id) || kind.buildingType == game::BuildingType::Collection)
    throw Refusal{NetWorkErrorCode::StateError, "this stays where it is"};
  SetPlace(player.Edit<Island>().buildings[id], request);
  return id;
}

// How many coins one piece of the currency is worth, or 0 if the settings have no rate for it.
int CoinsFor(int currency) {
  if (currency == game::kCoinKey) return 1;
  for (const ws::ItemToGold& price : GameSettings().itemtogoldlist()) {
    if (price.itemid() == currency) return price.rate();
  }
  return 0;
}

// What a decoration brings, as the game tells the player: a part of what the first one costs.
int SellPrice(const game::BuildingConfData& kind) {
  // Whole numbers round down before the rate is applied. For a cost of 25 at 30 percent, 750 / 100
  // gives 7, and at 10 coins each the price is 70 and not 75. A kind without a first copy brings
  // 0.
  int price = 0;
  if (const game::BuildConfig* copy = kind.Copy(1)) {
    for (const ItemConf& cost : copy->costBeforeList) {
      if (cost.id == game::kCoinKey || cost.id == game::kDiamondKey || cost.id == game::kCrystalKey)
        price = cost.num * GameSettings().decorationdiscount() / 100 * CoinsFor(cost.id);
    }
  }
  return price;
}

// Sells or stores a decoration; OperateUnits sends both here. The only difference is where its
// worth goes: into the store as one more of its kind, or into coins.
int64_t Leave(Player& player, const ws::OperateUnitList& request) {
  const int64_t id = int64_t(request.id());
  const game::BuildingConfData& kind = KnownBuilding(GetBuilding(player, id).unit);
  if (kind.buildingType != game::BuildingType::Garnish)
    throw Refusal{NetWorkErrorCode::StateError, "only decorations leave the island"};
  Island& island = player.Edit<Island>();
  island.buildings.erase(id);
  Did(player, {Verb::Removed, kind.id});
  if (request.optype() == kStore)
    ++island.store[kind.id];
  else
    GiveItems(player, {{game::kCoinKey, SellPrice(kind)}});
  return id;
}

// Carries out the operations in the order they came in, so a later one may use what an earlier one
// did, such as building again what was just stored.
void OperateUnits(Player& player, const ws::MultiOperateUnitReq& request, ws::MultiOperateUnitResp& reply) {
  // Remembered before anything is built, so that ids above it are those of this request.
  const int64_t lastId = player.Get<Island>().lastId;
  // A set, because one building may be moved twice in a request. One that leaves is taken out
  // again, or MakeRoomFor would look for a building that is gone.
  std::set<int64_t> placed;
  for (const ws::OperateUnitList& operation : request.operatelist()) {
    if (operation.optype() == kBuild)
      placed.insert(Build(player, operation));
    else if (operation.optype() == kMove)
      placed.insert(Move(player, operation));
    else if (operation.optype() == kSell || operation.optype() == kStore)
      placed.erase(Leave(player, operation));
    else if (operation.optype() == kMount)
      MountProp(player, int64_t(operation.id()), operation.mountid(), *reply.mutable_unitmountlist());
    else
      throw Refusal{NetWorkErrorCode::ParamError, fmt::format("no operation {}", operation.optype())};
  }
  // Only now, since buildings may have changed places. The reply names none until all of them fit.
  MakeRoomFor(player.Edit<Island>(), placed);
  // Moved buildings are reported as well as new ones, but only new ones begin production. To begin
  // it again after a move would be wrong.
  for (const int64_t id : placed) {
    ToMessage(player, id, GetBuilding(player, id), *reply.add_unitlist());
    if (id > lastId) BeginProduction(player, id);
  }
}

// The player finishes constructions: pays what is left to pay, and gets the rewards.
void CollectUnits(Player& player, const ws::CollectUnitReq& request, ws::CollectUnitResp& reply) {
  for (const int64_t id : request.idlist()) {
    // A copy, since the island is changed below while the unit is still needed.
    const Building building = GetBuilding(player, id);
    // The state is checked too, so that a building collected once, or named twice in the list,
    // doesn't give its rewards again.
    if (building.state == BuildState::BuildComplete || !IsOver(FinishOf(player, building)))
      throw Refusal{NetWorkErrorCode::StateError, fmt::format("building {} isn't finished", id)};
    player.Edit<Island>().buildings[id].state = BuildState::BuildComplete;
    // The building was marked complete just before, so it counts itself. If two of its kind were
    // complete, the number is 3, and the rewards are those of the third copy. Copies are numbered
    // by the order they are collected in, not begun in.
    int number = 0;
    for (const auto& [other, built] : player.Get<Island>().buildings)
      number += built.unit == building.unit && built.state == BuildState::BuildComplete;
    const game::BuildingConfData& kind = KnownBuilding(building.unit);
    // Every copy takes the materials of the first, as the game shows it.
    if (const game::BuildConfig* first = kind.Copy(1)) PayItems(player, Sum(first->costAfterList));
    if (const game::BuildConfig* copy = kind.Copy(number)) GiveRewards(player, copy->rewardList);
    Did(player, {Verb::Built, kind.id});
    *reply.add_collectionresultlist() = ws::CollectionResult({.id = id});
  }
}

// A building won as a reward goes into the store, to be placed later for free. An unknown kind is
// refused before it gets an entry there.
std::vector<ItemConf> StoreBuildings(Player& player, ItemConf reward) {
  int& stored = player.Edit<Island>().store[KnownBuilding(reward.id).id];
  ws::PushForUserUnitStoreChange change;
  (*change.mutable_unitstore())[reward.id] = stored += reward.num;
  // The message carries the new total and not the gain: with 2 in store and 3 won, it says 5.
  player.Push("game.unit.store.change", change);
  TellPrize(player, reward.id);
  UpdateHandbook(player);
  return {};
}

// --- Plots ---

bool IsOpen(const Island& island, int area) {
  // An area that was begun but not finished is still closed, just like one that was never begun.
  return island.areas.contains(area) && island.areas.at(area).isLand;
}

const game::UnlockedPlotData& PlotOf(int id) {
  const auto* plot =
      game::FindRow(Data().layout.mapConfig.unlockedPlotDatas, &game::UnlockedPlotData::id, id);
  if (!plot) throw Refusal{NetWorkErrorCode::ParamError, fmt::format("there is no plot {}", id)};
  return *plot;
}

// The price depends on how many plots were begun before, not on which plot it is. Past the last
// row there is none, and the result is null.
const game::UnlockedPlotCostData* PlotPrice(size_t n) {
  return game::FindRow(Data().layout.mapConfig.unlockConfigs, &game::UnlockedPlotCostData::index, int(n));
}

// Begins to unlock a plot. It becomes land only when the player asks for it in FinishPlot after
// the time is over.
void UnlockPlot(Player& player, const ws::UnlockMapReq& request, ws::UnlockMapResp& reply) {
  Island& island = player.Edit<Island>();
  const CellRect cells = GridUtil::GetCells(GridUtil::GetPos(PlotOf(request.mapid()).pos), kPlotSize);
  // Plots still under way count as well. After two begun plots, the third price applies.
  const game::UnlockedPlotCostData* price = PlotPrice(island.plots.size() + 1);
  // The plot has to lie against the player's land. A neighbour that is still being unlocked isn't
  // land yet and doesn't help.
  if (!price || island.plots.contains(request.mapid()) || !Land(island).Touches(cells))
    throw Refusal{NetWorkErrorCode::StateError, "this plot can't be unlocked"};
  // People are needed but not spent; only the cost list is paid.
  if (CountItem(player, game::kPopulationKey) < price->peopleCost)
    throw Refusal{NetWorkErrorCode::ErrUnlock, fmt::format("{} people first", price->peopleCost)};
  PayItems(player, Sum(price->costList));
  island.plots[request.mapid()].finish = Now() + price->unlockTime;
  reply.mutable_mapinfo()->set_mapid(request.mapid());
  reply.mutable_mapinfo()->set_finishtime(Now() + price->unlockTime);
  reply.mutable_mapinfo()->set_mapstatus(1);
}

// Time alone opens nothing: this request turns the plot into land. Afterwards isLand refuses a
// second one, so the rewards come once.
void FinishPlot(Player& player, const ws::FinishUnlockMapReq& request) {
  Island& island = player.Edit<Island>();
  const auto plot = island.plots.find(request.mapid());
  if (plot == island.plots.end() || plot->second.isLand || !IsOver(plot->second.finish))
    throw Refusal{NetWorkErrorCode::StateError, "this plot isn't ready"};
  plot->second.isLand = true;
  if (const game::UnlockedPlotCostData* price = PlotPrice(island.plots.size() + 1))
    GiveRewards(player, price->rewardList);
  Did(player, {Verb::Expanded, request.mapid()});
}

}  // namespace

// The id is raised before it is used, so the first building gets the one after the owner's first
// id.
Island::Island(Owner owner) : lastId(owner.FirstId()) {
  for (const StartUnit& unit : Data().startUnits)
    buildings[++lastId] = {.unit = unit.unit, .cell = GridUtil::GetPos(unit.cell), .dir = unit.dir};

  // Gathered before any tile is chosen, because the shape of a road depends on its neighbours.
  // Where two roads cross, the cell keeps the later one.
  std::unordered_map<IVec3, int> roads;
  for (const StartRoad& road : Data().startRoads) {
    for (const IVec3 cell : CellRect{GridUtil::GetPos(road.from), GridUtil::GetPos(road.to)})
      roads[cell] = road.road;
  }
  for (const auto& [cell, family] : roads) {
    // One bit for each side where the road goes on, the fountain included. Neighbours on sides 0
    // and 2 give 1 + 4 = 5.
    int sides = 0;
    for (int side = 0; side < 4; ++side) {
      const IVec3 next = cell + game::Tile::Side(side);
      sides |= int(roads.contains(next) || game::places::kFountain.Contains(next)) << side;
    }
    const game::Tile tile = game::Tile::Joining(family, sides);
    // The key holds the turn along with the cell, which is why TileAt has to try four keys.
    floors[game::Tile::Id(cell, tile.dir)] = tile.type;
  }
}

// Many functions here call KnownBuilding for every building on the island. One of a kind that is
// no longer known would make them refuse whatever the player asks.
void Island::Loaded() {
  const auto isKnown = [](int unit) { return Data().buildings.GetOrDefault(unit) != nullptr; };
  std::erase_if(buildings, [&](const auto& entry) { return !isKnown(entry.second.unit); });
  std::erase_if(store, [&](const auto& entry) { return !isKnown(entry.first); });
}

// The bounds are turned before they are laid out from the cell, so a turn may change the ground
// that is covered even if the cell stays the same.
CellRect Cells(const Building& building) {
  return GridUtil::GetCells(building.cell,
                            GridUtil::Turned(IVec3(KnownBuilding(building.unit).bounds), building.dir));
}

std::vector<CellRect> ClosedAreas(const Island& island) {
  std::vector<CellRect> closed;
  for (const auto& area : Data().layout.lockRegionConfig.detailList) {
    if (!IsOpen(island, area.regionId)) closed.push_back(GridUtil::GetCells(area.Pos(), area.Size()));
  }
  return closed;
}

// The order matters: land is opened first, then closed areas and buildings are cut out of it.
// Closed areas lie within the land, so opening it after them would lose them.
game::CellSet Land(const Island& island, const std::set<int64_t>& without) {
  game::CellSet land;
  land.Set(game::places::kFirstLand, true);
  for (const game::UnlockedPlotData& plot : Data().layout.mapConfig.unlockedPlotDatas) {
    // A plot that is still being unlocked adds nothing.
    const auto own = island.plots.find(plot.id);
    if (own != island.plots.end() && own->second.isLand)
      land.Set(GridUtil::GetCells(GridUtil::GetPos(plot.pos), kPlotSize), true);
  }
  for (const CellRect& area : ClosedAreas(island)) land.Set(area, false);
  for (const auto& [id, building] : island.buildings) {
    if (without.contains(id)) continue;
    // A building may reach beyond the land: cells there were never open.
    for (const IVec3 cell : Cells(building)) {
      if (land.Has(cell)) land.Set(cell, false);
    }
  }
  return land;
}

// Counts those under construction too, but not those in store.
int CountUnits(const Island& island, int unit) {
  return static_cast<int>(
      std::ranges::count_if(island.buildings, [&](const auto& entry) { return entry.second.unit == unit; }));
}

// A building whose time is over but which wasn't collected doesn't count, as its state changes
// only in CollectUnits.
bool HasFinished(const Island& island, int unit) {
  return std::ranges::any_of(island.buildings, [&](const auto& entry) {
    return entry.second.unit == unit && entry.second.state == BuildState::BuildComplete;
  });
}

// Tries the four turns that a tile may have, and gives nothing for a cell without a tile.
std::optional<int> TileAt(const std::map<int, int>& tiles, IVec3 cell) {
  for (int dir = 0; dir < 4; ++dir) {
    if (const auto* tile = engine::FindValue(tiles, game::Tile::Id(cell, dir))) return *tile;
  }
  return {};
}

// The result refers to the building within the island, so it must not be used after that building
// is erased.
const Building& GetBuilding(Player& player, int64_t id) {
  const Island& island = player.Get<Island>();
  const auto found = island.buildings.find(id);
  if (found == island.buildings.end())
    throw Refusal{NetWorkErrorCode::ParamError, fmt::format("there is no unit {}", id)};
  return found->second;
}

int64_t FinishOf(Player& player, const Building& building) {
  const game::Pace pace = PaceOf(player);
  // The game takes the time of the next copy for the time of this one.
  const game::BuildingConfData& kind = KnownBuilding(building.unit);
  // With 2 standing of at most 5, this is the third copy. With all 5 standing, it stays at the
  // fifth, since there is no sixth to ask for.
  const game::BuildConfig* next =
      kind.Copy(std::min(CountUnits(player.Get<Island>(), kind.id) + 1, kind.count));
  const int takes = next ? pace.ConstructionTime(kind.id, next->buildTime) : 0;
  return pace.Finish({kind.id, takes, building.finish, building.buffTime});
}

void ToMessage(Player& player, int64_t id, const Building& building, ws::Unit& message) {
  message.set_id(id);
  message.set_unitid(building.unit);
  message.set_gridpos(GridUtil::GetPosStr(building.cell));
  message.set_dir(building.dir);
  message.set_buildstarttime(building.start);
  message.set_buildfinishtime(building.finish);
  message.set_bufftime(building.buffTime);
  // BuildFinish is only worked out for the message. The island keeps InBuilding until the player
  // collects the building. The finish sent above is the one without help, so the state may say
  // finished before that moment.
  const bool isOver = building.state == BuildState::InBuilding && FinishOf(player, building) <= Now();
  message.set_state(int(isOver ? BuildState::BuildFinish : building.state));
}

void AddIsland(Player& player, ws::GetUserAssetResp& state) {
  const Island& island = player.Get<Island>();
  for (const auto& [id, building] : island.buildings) ToMessage(player, id, building, *state.add_unitlist());
  for (const auto& [unit, count] : island.store) {
    if (count > 0) (*state.mutable_unitstore())[unit] = count;
  }
  state.mutable_terrainunits()->insert(island.terrain.begin(), island.terrain.end());
  state.mutable_groundunits()->insert(island.floors.begin(), island.floors.end());
  for (const auto& area : Data().layout.lockRegionConfig.detailList) {
    // The game is told of closed areas only; one that is missing from the list is open.
    if (IsOpen(island, area.regionId)) continue;
    ws::LockRegion& region = *state.add_lockregion();
    region.set_regionid(area.regionId);
    // The state is 1 for an area that was begun and 0 for one that wasn't. Only the former has an
    // entry to take a finish time from.
    region.set_state(island.areas.contains(area.regionId));
    if (region.state() != 0) region.set_finishtime(island.areas.at(area.regionId).finish);
  }
  // A plot is 1 while its time runs, 2 when it waits for FinishPlot, and 3 once it is land.
  for (const auto& [id, plot] : island.plots) {
    *state.add_maplist() = ws::UnlockMapInfo({.mapid = id,
                                              .finishtime = plot.finish,
                                              .mapstatus = plot.isLand            ? 3
                                                           : plot.finish <= Now() ? 2
                                                                                  : 1});
  }
}

FEATURE(Island) {
  on.PartOfState([](Player& player) {
    ws::PushForUserUnitStoreChange all;
    // Unlike the snapshot, this names kinds with a count of zero too.
    for (const auto& [unit, count] : player.Get<Island>().store) (*all.mutable_unitstore())[unit] = count;
    player.Push("game.unit.store.change", all);
  });
  game.Answer("resource.unit.multi.operate", OperateUnits);
  game.Answer("resource.unit.collect", CollectUnits);
  game.Answer("building.map.unlock", UnlockPlot);
  game.Answer("building.map.unlock.finish", FinishPlot);
  on.Snapshot(AddIsland);
  on.Reward(game::ItemType::Build, StoreBuildings);
}

}  // namespace server
