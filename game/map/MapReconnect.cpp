/*
 * Compares the player's state from the server with the local records and changes only what
 * differs. Merge first settles an edit in progress, then the buildings, then the products and at
 * last the crops, which take their places from the building records. A building at the wrong place
 * is removed and comes back as a new one. The cells in buildCells are freed and taken along with
 * each of these steps.
 */
#include "game/map/MapReconnect.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/edit/BuildEdit.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/Selectable.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"

namespace game {
namespace {

// Frees or takes all cells of the footprint, which follows from kind, place and direction. It must
// get the same three values for freeing as for taking, or cells stay blocked.
void SetFree(const BuiltConstructionData& unit, bool free) {
  GameManager::MapLockModule().buildCells.Set(Placement::GetCells(unit.unitId, unit.pos, unit.dir), free);
}

// The server's units by id. Of two with the same id the first one stays. A unit left out here
// counts as unknown to the server, so a local building with its id is taken away.
std::map<Uid, BuiltConstructionData> ReadUnits(const ws::GetUserAssetResp& state) {
  std::map<Uid, BuiltConstructionData> units;
  for (const ws::Unit& unit : state.unitlist()) {
    if (unit.unitid() == 0)
      LogError("unit.UnitId == 0");
    else if (!units.try_emplace(unit.id(), BuildDataManager::SetBuiltConstructionData(unit)).second)
      LogError("Duplicate Id: {}", unit.id());
  }
  return units;
}

void Add(const BuiltConstructionData& unit) {
  LogInfo("{} new build", unit.uid);
  // The record comes before Spawn, which is given nothing but the id to find the rest by.
  Run::Get<BuildDataManager>().builtConstructions[unit.uid] = unit;
  Construction::Spawn(unit.uid, GameManager::InitGameModule().spawnTransform);
  SetFree(unit, false);
}

// Goes on with the construction of a building that stands here already.
void GoOn(BuiltConstructionData& known, const BuiltConstructionData& unit) {
  const auto building = [](const BuiltConstructionData& of) {
    return std::tie(of.buildState, of.tipState, of.finishTime, of.buffTime);
  };
  // Nothing is touched when all four values agree, so a construction that runs as it should isn't
  // set up again.
  if (building(known) == building(unit)) return;
  LogInfo("{} status update", unit.uid);
  known.buildState = unit.buildState;
  known.tipState = unit.tipState;
  known.buffTime = unit.buffTime;
  if (const Construction* construction = Run::Get<BuildDataManager>().GetConstruction(unit.uid)) {
    construction->object->Get<Buildable>()->SetBuildFinishTime(unit.finishTime, 0);
    construction->object->Get<Selectable>()->SetIsBuildingState(unit.buildState);
  }
}

}  // namespace

void MapReconnect::Reconnect(const ws::GetUserAssetResp& state) {
  // A failure in the middle is logged and ends the merge there; the steps that were done by then
  // remain.
  Guard([&] { Merge(state); },
        [](const Failure& failure) { LogError("the island couldn't be brought up to date: {}", failure); });
}

void MapReconnect::Merge(const ws::GetUserAssetResp& state) {
  LogInfo("Reconnect process at {}", Run::Get<Clock>().RealTime());
  BuildEdit* frame = BuildEdit::Find();
  // The edit is interrupted before anything is compared, since buildings may vanish in the steps
  // below.
  if (frame) frame->Interrupt();
  // A building that was picked up has to stand again to be compared. A new one may stay in the hand.
  if (frame && frame->selectObject && !frame->IsFirstBuild()) frame->Cancel();

  UpdateConstructions(state);
  GameManager::BuildTimeManager().UpdateCompleteProductInfo(state, false);
  PlantUpdate(state.productlist());
}

// --- Constructions ---

void MapReconnect::UpdateConstructions(const ws::GetUserAssetResp& state) {
  const std::map<Uid, BuiltConstructionData> units = ReadUnits(state);
  // Removal comes before adding: a moved building loses its record here, is then not found in the
  // loop below, and so goes through Add at its new place.
  RemoveLocalConstructions(units);
  // Now, since an area may take the cells of what has gone, or make room for what comes.
  GameManager::AreaModule().SetLockedAreaId(state);
  for (const auto& [uid, unit] : units) {
    if (BuiltConstructionData* known = Run::Get<BuildDataManager>().GetBuiltConstructionData(uid))
      GoOn(*known, unit);
    else
      Add(unit);
  }
  GameManager::UserResourceManager().ReconnectInitBuildLimitDic(state);
}

// Takes away what the server doesn't know, and what the server has somewhere else. The latter is made anew at
// its place.
void MapReconnect::RemoveLocalConstructions(const std::map<Uid, BuiltConstructionData>& units) {
  auto& map = Run::Get<BuildDataManager>();
  UserResourceManager& objects = GameManager::UserResourceManager();
  // Right means the same id, kind, cell and direction. A building at (3, 0, 4) that the server has
  // turned by one is wrong as a whole, though its cell agrees.
  const auto isRight = [&](const BuiltConstructionData& unit) {
    const auto there = units.find(unit.uid);
    return there != units.end() && there->second.unitId == unit.unitId && there->second.pos == unit.pos &&
           there->second.dir == unit.dir;
  };
  std::erase_if(map.builtConstructions, [&](const auto& entry) {
    const BuiltConstructionData& unit = entry.second;
    if (isRight(unit)) return false;
    // While the record still exists, since the cells are worked out from it.
    SetFree(unit, true);
    const auto shown = map.constructions.extract(unit.uid);
    if (Construction* construction = shown ? shown.mapped().Get() : nullptr) {
      // Another object may be registered at that cell by now; its entry has to stay.
      if (objects.GetConstructionAsset(unit.pos) == construction->object)
        objects.RemoveConstructionAsset(unit.pos);
      construction->object->Destroy();
    }
    return true;
  });
  // Buildings that were placed here and never got an id.
  for (Construction* construction : objects.Unconfirmed()) {
    const IVec3 cell = construction->Cell();
    SetFree({.unitId = construction->unitId, .pos = cell, .dir = construction->Dir()}, true);
    objects.RemoveConstructionAsset(cell);
    construction->object->Destroy();
  }
  // Some of the cells may have been another's as well.
  for (const auto& [uid, unit] : map.builtConstructions) {
    if (objects.GetConstructionAsset(unit.pos)) SetFree(unit, false);
  }
}

// --- Crops ---

void MapReconnect::PlantUpdate(const Repeated<ws::UserProductInfo>& productList) {
  auto& map = Run::Get<BuildDataManager>();
  std::map<Uid, SowedPlantData> plants;
  for (const ws::UserProductInfo& product : productList) {
    // Only the first product of a plowland counts as its crop. Products of other buildings and
    // empty plots are passed over.
    if (!map.IsPlowland(product.uniqueunitid()) || product.productinfo_size() == 0) continue;
    const ws::ProductInfo& slot = product.productinfo(0);
    if (slot.itemid() == 0) continue;
    plants[product.uniqueunitid()] = {.uid = product.uniqueunitid(),
                                      .unitId = slot.itemid(),
                                      .pos = map.GetBuiltConstructionData(product.uniqueunitid())->pos};
  }

  for (auto it = map.sowedPlants.begin(); it != map.sowedPlants.end();) {
    // Copied, and the iterator moved on, before RemovePlant can take the entry out of the map that
    // is being walked.
    const SowedPlantData local = (it++)->second;
    const auto there = plants.find(local.uid);
    // The same crop on the same plot stays untouched. A plot that now bears another crop loses the
    // old plant here and gets the new one below.
    if (there != plants.end() && there->second.unitId == local.unitId) continue;
    map.RemovePlant(local.uid);
    if (Plant* plant = Plant::On(local.uid)) plant->HarvestServer();
  }
  for (const auto& [uid, plant] : plants) {
    map.AddPlant(plant);
    // Asked anew after the removals, so only plots without a plant in the scene get one.
    if (!Plant::On(uid)) Plant::Spawn(uid);
  }
}

}  // namespace game
