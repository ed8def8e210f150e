/*
 * Builds the island of a host that the player visits, spread over many frames, and keeps it in
 * step with later messages from the host. Fields and crops come first, then the other buildings,
 * then the clouds part. A component on the island's root remembers which object stands for which
 * unit and which message it was built from, and later messages are compared with that. The root
 * may go during a wait, so it is looked at again before it is used.
 */
#include "game/scene/world/VisitedIsland.h"

#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/art/CellVariant.h"
#include "game/art/FrameShare.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/roads/RoadManager.h"
#include "game/npc/NpcModule.h"
#include "game/npc/stamina/NpcSkillBuildBase.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/game/friends.pb.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/social/CropStealingModule.h"
#include "game/social/PropItemModule.h"
#include "game/social/VisitHomeModule.h"

namespace game {
namespace {

using Island = std::shared_ptr<const ws::GetFriendAssetResp>;

constexpr int kMarket = int(SpecialBuildingUnitId::GlobalTradingPost);

// On the island's root: what Follow compares with.
struct StandingUnits : Component {
  Island island;  // as its buildings stand; null while some of them are being built
  Island latest;  // as the host has it: what the fields look like. Null until they are there
  PlotsByUid units;
};

bool IsInBuilding(const ws::Unit& unit) { return unit.state() == int(BuildState::InBuilding); }

// The root needs its StandingUnits already. The building is entered there under the host's id, by
// which IdOf, FollowFields and TakeDownChanged find it; a unit that can't be spawned gets no
// entry.
Construction* Place(const ws::Unit& unit, Object* root) {
  Construction* building = Construction::SimpleSpawn(root, unit.unitid(), unit.gridpos(), unit.dir());
  if (!building) return nullptr;
  if (IsInBuilding(unit)) building->object->GetOrAdd<BuildPerformance>()->CreateTempObjectForBuilding();
  NpcSkillBuildBase::Equip(*building);
  root->Get<StandingUnits>()->units[unit.id()] = building->object;
  return building;
}

using Units = std::vector<ws::Unit>;

// The units are taken by value, since the list has to live on through the waits while the caller's
// may be a temporary.
Task<> PlaceBuildings(Units units, Ref<Object> root, std::stop_token stop) {
  FrameShare share(InitGameModule::kPerFrameSpawnCount);
  for (const ws::Unit& unit : units) {
    if (!root) break;
    Place(unit, root);
    if (share.IsUsedUp()) co_await NextFrame(stop);
  }
}

// What grows on the plots. Workshops are among them, too.
std::map<int64_t, ws::ProductInfo> CropsOf(const ws::GetFriendAssetResp& island) {
  std::map<int64_t, ws::ProductInfo> crops;
  // The first product of a unit counts, and item 0 means that there is none. Workshops do no harm
  // here, as the callers match the ids with plots.
  for (const ws::UserProductInfo& product : island.productlist())
    if (!product.productinfo().empty() && product.productinfo(0).itemid() != 0)
      crops.try_emplace(product.uniqueunitid(), product.productinfo(0));
  return crops;
}

// Returns the plots, with or without a crop.
Task<PlotsByUid> PlaceFields(Island island, Ref<Object> root, std::stop_token stop) {
  FrameShare share(50);
  PlotsByUid plots;
  for (const ws::Unit& unit : island->unitlist()) {
    Construction* plot = root && unit.unitid() == kPlowland ? Place(unit, root) : nullptr;
    if (!plot) continue;
    plots[unit.id()] = plot->object;
    if (share.IsUsedUp()) co_await NextFrame(stop);
  }
  // Crops wait until the plots are all there, because each is spawned into the Soil of its plot.
  // An id without a plot, such as a workshop's, is passed over.
  for (const auto& [id, crop] : CropsOf(*island)) {
    const auto plot = plots.find(id);
    if (plot == plots.end() || !plot->second) continue;
    Plant::SimpleSpawn(crop.itemid(), id, crop.finishtime(), *plot->second->Get<Soil>());
    if (share.IsUsedUp()) co_await NextFrame(stop);
  }
  co_return plots;
}

// Takes down what has gone or stands otherwise now, and returns what is to be built.
Units TakeDownChanged(const ws::GetFriendAssetResp& before, const ws::GetFriendAssetResp& now,
                      PlotsByUid& standing) {
  // Of the state it matters just whether the unit is being built, so a finished building is put up
  // anew in place of its building site, while other changes of state leave it standing.
  const auto looks = [](const ws::Unit& unit) {
    return std::tuple(unit.unitid(), unit.gridpos(), unit.dir(), IsInBuilding(unit));
  };
  std::map<int64_t, const ws::Unit*> old;
  for (const ws::Unit& unit : before.unitlist()) old[unit.id()] = &unit;
  Units changed;
  for (const ws::Unit& unit : now.unitlist()) {
    const auto known = old.find(unit.id());
    if (known != old.end() && looks(*known->second) == looks(unit))
      old.erase(known);
    else
      changed.push_back(unit);
  }
  // What is still in `old` has gone or looks different. If units 1, 2 and 3 stood, and now there
  // are 1, 2 turned round and 4, then 2 and 3 are taken down here, and 2 and 4 are returned.
  for (const auto& [id, unit] : old)
    if (const auto gone = standing.extract(id); gone && gone.mapped()) gone.mapped()->Destroy();
  return changed;
}

// The plots that the host has, and their fenced-off areas.
std::string LandOf(const ws::GetFriendAssetResp& island) {
  // Just these two parts are copied, so that a change in buildings or crops doesn't count as a
  // change of the land.
  ws::GetFriendAssetResp land;
  *land.mutable_maplist() = island.maplist();
  *land.mutable_lockregion() = island.lockregion();
  return land.SerializeAsString();
}

void FollowFields(const StandingUnits& standing) {
  const std::map<int64_t, ws::ProductInfo> crops = CropsOf(*standing.latest);
  for (const auto& [id, unit] : standing.units) {
    Soil* soil = unit ? unit->Get<Soil>() : nullptr;
    if (!soil) continue;
    const ws::ProductInfo* crop = FindValue(crops, id);
    // A crop of another kind is removed first, and the next test relies on the plot being empty
    // after that to sow the new one. If the kind is the same and the time differs, the plant stays
    // and takes the new time.
    if (soil->plant && (!crop || soil->plant->unitId != crop->itemid())) soil->plant->HarvestServer();
    if (crop && !soil->plant)
      Plant::SimpleSpawn(crop->itemid(), id, crop->finishtime(), *soil);
    else if (crop && soil->plant->FinishTime() != crop->finishtime())
      soil->plant->RefreshFinishTimeAndState(crop->finishtime(), false, true);
  }
  GameManager::CropStealingModule().FollowVisitedFields(*standing.latest, standing.units);
}

// The tutorial about visits waits for this: the guest has had a look, and there is a stall to speak of.
Task<> EndArrival(Island island, std::stop_token stop) {
  co_await Delay(0.5, stop);
  GameManager::VisitHomeModule().isLoadComplete =
      std::ranges::count(island->unitlist(), kMarket, &ws::Unit::unitid) > 0;
}

}  // namespace

int64_t VisitedIsland::IdOf(const Object& building) {
  if (const auto* standing = building.GetInParent<StandingUnits>())
    for (const auto& [id, unit] : standing->units)
      if (unit == &building) return id;
  // No unit has been entered for this object, or it isn't on a visited island.
  return 0;
}

void VisitedIsland::BuildAhead(const ws::GetFriendAssetResp& island, Vec3 middle) {
  std::vector<std::pair<float, ModelLibrary::Wanted>> models;
  for (const ws::Unit& unit : island.unitlist()) {
    const IVec3 cell = GridUtil::GetPos(unit.gridpos());
    models.push_back({glm::distance(GridUtil::GetCellPositionFromGridCellIndex(cell), middle),
                      {ItemArt::GetPathByUnitId(unit.unitid()), VariantAt(cell)}});
  }
  // Sorted by distance alone, so that the models nearest to `middle` are asked for first. The
  // variant depends on the cell, so one kind of unit may need several models.
  std::ranges::sort(models, {}, &std::pair<float, ModelLibrary::Wanted>::first);
  std::vector<ModelLibrary::Wanted> inOrder;
  for (auto& [away, model] : models) inOrder.push_back(std::move(model));
  Run::Get<ModelLibrary>().BuildAhead(inOrder);
}

Task<> VisitedIsland::StartInitFriendAssetOnScene(Island island, Ref<Object> root, std::stop_token stop) {
  root->Add<StandingUnits>();
  GameManager::NPCModule().DestroyNpcOnScene();
  co_await NextFrame(stop);  // its roads are laid in this one
  const PlotsByUid plots = co_await PlaceFields(island, root, stop);
  co_await GameManager::PropItemModule().LoadCropStealProp(*island, plots, stop);
  GameManager::CropStealingModule().InitVisitSceneCropStealingNpc(*island, plots);
  if (!root) co_return;
  // From here on Follow may work on the fields; before this it returns at once. With `island`
  // still null it leaves the buildings alone while they are being placed below.
  root->Get<StandingUnits>()->latest = island;
  co_await NextFrame(stop);

  Units buildings;
  for (const ws::Unit& unit : island->unitlist())
    if (unit.unitid() != kPlowland) buildings.push_back(unit);
  co_await PlaceBuildings(std::move(buildings), root, stop);
  if (!root) co_return;
  // This is the message that the buildings were made from, even if Follow has put a newer one into
  // `latest` meanwhile. The next comparison has to start from what really stands.
  root->Get<StandingUnits>()->island = island;
  co_await NextFrame(stop);
  GameManager::VisitHomeModule().FriendScenesLoadFinishEvent();
  Run::Get<TheUI>().GetCloudUI().CloudOut();
  co_await Run::Get<TheUI>().GetCloudUI().Settled(stop);
  Forget(EndArrival(island, stop));
}

Task<> VisitedIsland::Follow(Island island, Ref<Object> root, std::stop_token stop) {
  auto* standing = root ? root->Get<StandingUnits>() : nullptr;
  if (!standing || !standing->latest) co_return;
  standing->latest = island;
  // Null marks the buildings as under way. A message that comes during the waits below finds it
  // so, brings the fields up to date and leaves the buildings to a later one.
  const Island before = std::exchange(standing->island, nullptr);
  co_await NextFrame(stop);  // reading the message of a large island was enough for one
  if (!root) co_return;
  FollowFields(*standing);
  if (!before) co_return;
  GameManager::RoadManager().FollowFriend(*island);
  if (LandOf(*before) != LandOf(*island)) {
    GameManager::MapLockModule().InitUnlockedPlotData(island->maplist());
    GameManager::AreaModule().SetFriendAreaList(island->lockregion());
    GameManager::AreaModule().VisitFriend();
  }
  // The argument is worked out first, so the old objects are gone before the first new one is
  // placed, and their ids are free for it.
  co_await PlaceBuildings(TakeDownChanged(*before, *island, standing->units), root, stop);
  if (!root) co_return;
  // PlaceBuildings puts up plots without crops; this sows them from `latest`, which may be newer
  // than `island` by now.
  FollowFields(*standing);  // some may be new
  standing->island = island;
}

}  // namespace game
