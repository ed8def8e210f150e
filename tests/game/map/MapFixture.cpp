// Buildings, roads and land.
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/player/NewPlayerData.h"
#include "game/rules/GridUtil.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "server/content/Content.h"
#include "server/features/Island.h"
#include "tests/FeatureFixture.h"

namespace game {
namespace {

// Client and server both write their buildings through this one format, so two texts differ just
// where a uid, unit, cell, turn or state differs.
void AddBuilding(Facts& facts, Uid uid, int unitId, IVec3 cell, int dir, BuildState state) {
  facts.Add("{}: {} at {} turned {} state {}", uid, unitId, GridUtil::GetPosStr(cell), dir, int(state));
}

template <class Counts>
void AddStore(Facts& facts, const Counts& store) {
  for (const auto& [unitId, count] : store) {
    // A count of 0 is passed over, so that an emptied entry on one side equals a missing one on
    // the other.
    if (count != 0) facts.Add("in store {}: {}", unitId, count);
  }
}

// What the scene shows is to be what the records say.
void AddWhatIsWrongInTheScene(Facts& facts) {
  const UserResourceManager& objects = GameManager::UserResourceManager();
  // Gathers the cells that the records cover: those of the buildings here, those of the closed
  // areas below.
  CellSet taken;
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions) {
    // Looked up by cell and then compared by uid, so a building whose cell is held by another one
    // is reported too.
    const Object* object = objects.GetConstructionAsset(unit.pos);
    if (!object || object->Get<Craftable>()->uid != uid) facts.Add("{} isn't shown", uid);
    taken.Set(Placement::GetCells(unit.unitId, unit.pos, unit.dir), false);
  }
  for (const Construction* unit : objects.Unconfirmed())
    facts.Add("unconfirmed at {}", GridUtil::GetPosStr(unit->Cell()));
  for (const MapArea& area : GameManager::AreaModule().ListArea()) taken.Set(area.Cells(), false);
  const CellSet& cells = GameManager::MapLockModule().buildCells;
  for (const IVec3 cell : MapLockModule::kStart) {
    // Free and covered exclude each other, so equal answers are a contradiction. If the records
    // cover a cell that buildCells calls free, the line says "free".
    if (cells.IsFree(cell) == taken.Has(cell))
      facts.Add("{} is {}", GridUtil::GetPosStr(cell), taken.Has(cell) ? "free" : "taken");
  }
}

void MapOfClient(Facts& facts) {
  for (const auto& [uid, unit] : Run::Get<BuildDataManager>().builtConstructions)
    AddBuilding(facts, uid, unit.unitId, unit.pos, unit.dir, unit.buildState);
  AddStore(facts, GameManager::PlayerData().TakeInBuildData());
  const RoadManager& roads = GameManager::RoadManager();
  for (const auto& [cell, tile] : roads.floors.Tiles())
    facts.Add("floor {}: {}", Tile::Id(cell, tile.dir), tile.type);
  for (const auto& [cell, tile] : roads.terrain.Tiles())
    facts.Add("terrain {}: {}", Tile::Id(cell, tile.dir), tile.type);
  for (const auto& [id, plot] : GameManager::MapLockModule().mapInfos)
    facts.Add("plot {} is land: {}", id, plot.state == MapUnLockState::UnLocked);
  for (const MapArea& area : GameManager::AreaModule().ListArea())
    facts.Add("area {} is closed, begun: {}", area.regionId, area.state != BuildState::Default);
  // Writes nothing while all is well. The server's text has no such lines, so each of them shows
  // up as a difference.
  AddWhatIsWrongInTheScene(facts);
}

void MapOfServer(server::Player& player, Facts& facts) {
  const server::Island& island = player.Get<server::Island>();
  for (const auto& [uid, unit] : island.buildings) {
    // The stored state may still be InBuilding when the time is up. With a finish of 100 and a
    // clock of 100 the building is over, and BuildFinish is written instead.
    const bool isOver =
        unit.state == BuildState::InBuilding && server::FinishOf(player, unit) <= server::Now();
    AddBuilding(facts, uid, unit.unit, unit.cell, unit.dir, isOver ? BuildState::BuildFinish : unit.state);
  }
  AddStore(facts, island.store);
  for (const auto& [id, type] : island.floors) facts.Add("floor {}: {}", id, type);
  for (const auto& [id, type] : island.terrain) facts.Add("terrain {}: {}", id, type);
  for (const auto& [id, plot] : island.plots) facts.Add("plot {} is land: {}", id, plot.isLand);
  // Goes through the configured regions and not through island.areas, as a region without an entry
  // there is closed too. Without an entry it is written as not begun, with an entry that isn't
  // land as begun.
  for (const auto& area : Run::Get<server::Content>().layout.lockRegionConfig.detailList) {
    const auto begun = island.areas.find(area.regionId);
    if (begun == island.areas.end() || !begun->second.isLand)
      facts.Add("area {} is closed, begun: {}", area.regionId, begun != island.areas.end());
  }
}

// The areas that the tutorial leads through are bare land.
void OpenTutorialAreas(server::Player& player) {
  // The index operator makes the entry if it is missing, and isLand keeps MapOfServer from listing
  // the area as closed.
  for (const int area : {places::kBakeryArea, places::kFarmhouseArea})
    player.Edit<server::Island>().areas[area].isLand = true;
}

const FeatureFixture kMap({.settle = OpenTutorialAreas, .ofClient = MapOfClient, .ofServer = MapOfServer});

}  // namespace
}  // namespace game
