/*
 * Keeps the list of closed areas and a scene object for each, and takes an area from Default
 * through InBuilding to BuildFinish and then off the list. listArea_ leads; Show and Release bring
 * the objects and the blocked cells into line with it. A step is taken here first and then sent to
 * the server, whose answers replace the entries later. Until LoadArea has begun, a state from the
 * server changes only the list. Areas of a visited island have their own list and parent and touch
 * none of this.
 */
#include "game/map/plots/AreaModule.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Lookup.h"
#include "engine/core/Run.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/BuffModule.h"
#include "game/items/MaterialDialog.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/NewPlayerData.h"
#include "game/player/ResourcesAddEvent.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/player/catalogue/ItemInfo.h"
#include "game/protocol/game/island.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/rules/BuildRules.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/StateBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/tasks/PushUpdateTask.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/general/Celebration.h"

namespace game {
namespace {

MapArea ToArea(const ws::LockRegion& region) {
  return {region.regionid(), MapArea::GetStateByTime(region.state(), region.finishtime()),
          Low32(region.finishtime())};
}

// Without those that this version's map lacks.
std::vector<MapArea> ToAreas(const Repeated<ws::LockRegion>& regions) {
  std::vector<MapArea> areas;
  for (const ws::LockRegion& region : regions) {
    if (MapArea::Layout(region.regionid())) areas.push_back(ToArea(region));
  }
  return areas;
}

void SetFree(const MapArea& area, bool free) {
  MapLockModule& land = GameManager::MapLockModule();
  // All three sets change together, so that an area is closed or free for buildings, floors and
  // terrain alike.
  for (CellSet* cells : {&land.buildCells, &land.floorCells, &land.terrainCells})
    cells->Set(area.Cells(), free);
}

void Send(std::string_view event, int areaId) {
  ws::UnlockRegionReq request;
  request.add_regionidlist(areaId);
  WebsocketClient::SendEvent(event, request);
}

// Holds looks the building up among the closed areas, so this and EndComGuide must run while the
// area is still in the list.
void EndUnlocGuide(const AreaSelectable& area) {
  if (area.Holds(kBakery)) GameManager::NewGuideModule().EndGuide(GuideTypeAreaUnlockBread);
  if (area.Holds(kFarmhouse)) GameManager::NewGuideModule().EndGuide(GuideTypeAreaTenement);
}

// What comes next begins once both are over.
void EndComGuide(const AreaSelectable& area) {
  NewGuideModule& guides = GameManager::NewGuideModule();
  if (area.Holds(kBakery)) {
    guides.EndGuide(GuideTypeAreaUnlockAcBread, false);
    guides.EndGuide(GuideTypeAreaUnlockComBread);
  }
  if (area.Holds(kFarmhouse)) {
    guides.EndGuide(GuideTypeAreaAcTenement, false);
    guides.EndGuide(GuideTypeAreaComTenement);
  }
}

}  // namespace

void AreaModule::Init() {
  subscriptions_ += Run::Get<BuildDataManager>().onGetUserAssetsAction.Subscribe(
      [this](const ws::GetUserAssetResp& state) { SetLockedAreaId(state); });
}

// Whether or not a bubble counts down.
void AreaModule::ModuleUpdate() {
  if (!isLoaded_) return;
  for (const MapArea& area : listArea_) {
    // This changes the entry in place and neither adds nor removes any, which the loop depends on.
    // Whoever listens to the PushUpdateTask it publishes mustn't change the list either. With the
    // new state the area no longer passes the test, so it finishes once.
    if (area.state == BuildState::InBuilding && area.finishTime <= DateUtil::NewDate())
      SetAreaState(area.regionId, BuildState::BuildFinish);
  }
}

// --- The player's areas ---

MapArea* AreaModule::Find(int areaId) {
  // The pointer leads into the vector, and holds only until an entry is removed or the list is
  // replaced.
  const auto found = std::ranges::find(listArea_, areaId, &MapArea::regionId);
  return found == listArea_.end() ? nullptr : &*found;
}

std::vector<int> AreaModule::ClosedAreas() const {
  std::vector<int> ids;
  for (const MapArea& area : listArea_) ids.push_back(area.regionId);
  return ids;
}

AreaSelectable* AreaModule::GetArea(int areaId) const { return ValueOr(areaSelectables_, areaId); }

AreaSelectable* AreaModule::GetAreaBuVantorId(int unitId) const {
  const MapArea* first = nullptr;
  for (const MapArea& area : listArea_) {
    // Among equal levels the later one in the list wins: levels 5, 3, 3 give the third area.
    if (area.Has(unitId) && (!first || area.Level() <= first->Level())) first = &area;
  }
  return first ? GetArea(first->regionId) : nullptr;
}

void AreaModule::SetLockedAreaId(const ws::GetUserAssetResp& state) {
  // The new list is in place before the loop starts. Find therefore searches the new one while
  // `before` walks through the old, and an area that is missing from the new list has been opened.
  for (const MapArea& before : std::exchange(listArea_, ToAreas(state.lockregion()))) {
    AreaSelectable* opened = Find(before.regionId) ? nullptr : GetArea(before.regionId);
    if (!opened) continue;
    // The state brings its buildings anew, with their ids.
    for (Construction* building : opened->Buildings()) {
      // The asset is looked up by the building's cell, so it goes before the building does.
      GameManager::UserResourceManager().RemoveConstructionAsset(building->Cell());
      building->object->Destroy();
    }
    Release(*opened);
  }
  // Too early for objects; LoadArea will show the list as it is by then.
  if (!isLoaded_) return;
  for (const MapArea& area : listArea_) Show(area);
}

Task<> AreaModule::LoadArea(std::stop_token stop) {
  isLoaded_ = true;
  // All cells are blocked before the first wait, so nothing can be built on an area whose object
  // is still to come.
  for (const MapArea& area : listArea_) SetFree(area, false);
  // The loop runs over a copy of the ids, because the list may change during a wait. Each id is
  // looked up again, and one that has been opened meanwhile is passed over.
  for (const int areaId : ClosedAreas()) {
    if (const MapArea* area = Find(areaId)) Show(*area);
    co_await NextFrame(stop);
  }
}

void AreaModule::Show(const MapArea& area) {
  Object* parent = GameManager::InitGameModule().areaSence;
  if (!parent) return;
  // The object is created on the first call and updated on later ones. A new entry starts empty,
  // and the reference lets the line below fill it in the map itself.
  Ref<AreaSelectable>& shown = areaSelectables_[area.regionId];
  if (!shown) shown = AreaSelectable::Create(area, *parent);
  SetFree(area, false);
  shown->SetMapArea(area);
}

void AreaModule::Release(AreaSelectable& area) {
  // Cells and id are both read from the area, so DestroyObj has to come last.
  SetFree(area.mapArea, true);
  areaSelectables_.erase(area.mapArea.regionId);
  area.DestroyObj();
}

// --- Opening one ---

void AreaModule::UnLockArea(int areaId) {
  const MapArea* area = Find(areaId);
  if (!area) return;
  const Phrase title = LanguageHelper::Format("AreaUnlockTitle", ItemInfo::GetNameByUnitId(area->BuildId()));
  MaterialDialog::ShowDialog(
      {.unitId = area->BuildId(),
       .costs = area->Materials(),
       .onSure = [this, areaId] { StartUnlock(areaId); },
       .title = title,
       .seconds = TimeToOpen(*area),
       .note = LanguageHelper::Format("AreaUnlockNote", ItemInfo::PurposeOf(area->BuildId()))});
}

int AreaModule::TimeToOpen(const MapArea& area) {
  return BuildRules::AreaTime(area.DetailList().costTime, GameManager::BuffModule().GetCommonBuff(0));
}

void AreaModule::StartUnlock(int areaId) {
  MapArea* area = Find(areaId);
  // SubItems takes the payment, so it stands last: nothing is paid for an area that is unknown,
  // already begun or not in the scene yet.
  if (!area || area->state != BuildState::Default || !GetArea(areaId) ||
      !GameManager::PlayerData().SubItems(area->DetailList().costs))
    return;
  area->state = BuildState::InBuilding;
  // A time reckoned here, so that the countdown starts without waiting for the server. At second
  // 1000 with 600 seconds to go it is 1600, until GetUnlockRegionResp puts the server's time in
  // its place.
  area->finishTime = DateUtil::NewDate() + TimeToOpen(*area);
  Show(*area);
  // Its owner watches it being repaired.
  if (const Object* prize = GetArea(areaId)->Prize()) Run::Get<CameraPerspective>().KeepInSight(*prize);
  Run::Get<ResourceAnimController>().ShowPayment(area->DetailList().costs, *GetArea(areaId)->object);
  Send("building.start.unlock.region", areaId);
  Publish(PushUpdateTask{{TaskType::AreaUnlock, TaskType::NewBuild}});
  EndUnlocGuide(*GetArea(areaId));
}

void AreaModule::GetUnlockRegionResp(const ws::UnlockRegionResp& message) {
  for (const ws::LockRegion& region : message.regionlist()) {
    // The player may have bought the rest of the time since they asked.
    MapArea* area = Find(region.regionid());
    // A finished area is left alone, as a late answer would set it back to waiting. Otherwise the
    // entry is overwritten first and then shown.
    if (area && area->state != BuildState::BuildFinish) Show(*area = ToArea(region));
  }
}

void AreaModule::SetAreaState(int areaId, BuildState state) {
  MapArea* area = Find(areaId);
  if (!area) return LogWarning("未找到区域：{}", areaId);
  area->state = state;
  Show(*area);
  Publish(PushUpdateTask{{TaskType::AreaUnlock, TaskType::NewBuild}});
}

void AreaModule::DestroyArea(int areaId) {
  if (AreaSelectable* area = GetArea(areaId)) {
    // Must come before the area leaves the list, or Holds would no longer find it.
    EndComGuide(*area);
    // Buildings, unit and prize are taken out now, because Release below ends the area's object.
    const std::vector<Construction*> buildings = area->Buildings();
    const int repaired = area->mapArea.BuildId();
    Object* prize = area->Prize();
    // Off the list before Release, so that from here on nothing looks it up as closed.
    std::erase_if(listArea_, [areaId](const MapArea& closed) { return closed.regionId == areaId; });
    Release(*area);
    // The buildings get their ids with the server's answer.
    for (Construction* building : buildings) {
      building->areaId = 0;
      // The buildings hang beside the site and not under it, so they outlive it. Here they move to
      // where the player's other buildings are.
      building->object->SetParent(GameManager::InitGameModule().spawnTransform);
      building->object->Get<Selectable>()->SetIsBuildingState(BuildState::BuildComplete);
      // Release has just freed the whole rectangle; now the cells under the buildings are taken
      // again. In the other order Release would free them too.
      GameManager::MapLockModule().buildCells.Set(
          Placement::GetCells(building->unitId, building->Cell(), building->Dir()), false);
    }
    Send("building.confirm.unlock.region", areaId);
    // During a lesson, or when the area has no prize in the scene, the reward, the camera move and
    // the announcement are all left out.
    if (prize && !GameManager::GuideModule().IsInGuide()) {
      // Counted after the loop above has set the buildings to BuildComplete, and the number then
      // picks the reward.
      const int number =
          GameManager::UserResourceManager().GetBuildCompleteBuildNum(repaired, BuildState::BuildComplete);
      GameManager::PlayerData().AddPlayerResources(
          {.itemList = BuildingInfo::GetBuildRewardById(repaired, number),
           .addData = AddData::Later,
           .startObject = prize});
      Run::Get<CameraPerspective>().KeepInSight(*prize);
      prize->Get<Buildable>()->HandleFirshBuildAction();
      Celebration::Announce(
          {.text = LanguageHelper::Format("area_opened", ItemInfo::GetNameByUnitId(repaired)),
           .picture = ItemArt::GetItemSprite(repaired),
           .size = Celebration::SizeOf(Celebration::Deed::Repair),
           .thing = prize});
    }
  } else {
    LogWarning("未找到解锁区域： {}", areaId);
  }
  Publish(PushUpdateTask{{TaskType::AreaUnlock, TaskType::NewBuild}});
}

AreaSelectable* AreaModule::OpenableAreaOf(int unitId) const {
  // Decorations are turned away even if a closed area holds one. For other buildings, an area that
  // is already being opened counts whatever the player's level.
  AreaSelectable* area = BuildDataManager::IsGarnishId(unitId) ? nullptr : GetAreaBuVantorId(unitId);
  return area && area->IsCanUnlock() ? area : nullptr;
}

bool AreaModule::JumpToAreaOf(int unitId) {
  const AreaSelectable* area = OpenableAreaOf(unitId);
  if (area) PointAt(*area);
  return area;
}

void AreaModule::PointAt(const AreaSelectable& area) {
  Run::Get<CameraPerspective>().FocusCameraOnGameObject(*area.object);
  Object* prize = area.Prize();
  GameManager::BubbleModule().CreateGuideBubble(prize ? *prize : *area.object);
}

void AreaModule::OnClockUnLockBuild(int areaId) {
  if (AreaSelectable* area = GetArea(areaId)) area->OnShortClick();
}

void AreaModule::UpdateAreaNpc() {
  for (const auto& [areaId, area] : areaSelectables_) {
    // An entry can be there without an object, so each is tested.
    if (area) area->UpdateNpc();
  }
}

// --- A visit ---

void AreaModule::SetFriendAreaList(const Repeated<ws::LockRegion>& regions) {
  listFriendArea_ = ToAreas(regions);
}

void AreaModule::VisitFriend() {
  // Clears the last visit first, so that going straight from one island to the next leaves no
  // areas behind.
  BackHome();
  if (Object* own = GameManager::InitGameModule().areaSence) own->SetActive(false);
  areaFriendParent = Object::Create("AreaFriendParent");
  // These aren't kept in areaSelectables_. They belong to the parent alone, and go when BackHome
  // destroys it. SetFriendAreaList has to fill the list beforehand.
  for (const MapArea& area : listFriendArea_) AreaSelectable::CreateForFriend(area, *areaFriendParent);
}

void AreaModule::BackHome() {
  if (areaFriendParent) areaFriendParent->DestroyNow();
  if (Object* own = GameManager::InitGameModule().areaSence) own->SetActive(true);
}

}  // namespace game
