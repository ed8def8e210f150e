/*
 * Builds and runs the scene object of one closed area: a fenced site with ruined buildings, a
 * bubble, a worker and now and then a tip. AreaModule makes it with Create, passes each change to
 * SetMapArea and ends it with DestroyObj; taps go back to AreaModule, which decides what follows.
 * Only the look is shared with a visited island, where CreateForFriend builds a site without this
 * component, and so without taps, bubbles or worker. The buildings stand beside the site in the
 * scene, since they remain when it goes.
 */
#include "game/map/plots/AreaSelectable.h"

#include "engine/animation/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "engine/physics/Physics.h"
#include "engine/render/Palette.h"
#include "game/art/ModelView.h"
#include "game/config/language/LanguageHelper.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/plots/AreaModule.h"
#include "game/npc/NpcModule.h"
#include "game/npc/fsm/NpcActionController.h"
#include "game/player/NewPlayerData.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/CountdownBubbles.h"
#include "game/scene/bubbles/ShortcutBubbles.h"
#include "game/scene/world/BuildPerformance.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Effects.h"
#include "game/shell/GameManager.h"
#include "game/shell/Situation.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

constexpr int kTipBubbleMaxCount = 2;  // another tip comes while no more than these are shown
constexpr int kTips = 6;
constexpr int kTipSeconds = 20;
constexpr float kFinishSeconds = 4;
constexpr const char* kRailing = "old_railing";
constexpr const char* kMess = "Mess";  // what ruins have about them until they are repaired, and the lock
constexpr float kHeight = 3;           // at which its bubbles float

Vec3 SizeOf(const MapArea& area) { return Vec3(area.DetailList().Size()) * GridUtil::kCellSize; }

void AddFence(Object& site, Vec3 size) {
  for (int side = 0; side < 4; ++side) {
    const Quat turn = FromEuler({0, 90.f * float(side), 0});
    // Odd sides run along z, so length and distance from the middle swap their axes.
    const float length = side % 2 ? size.z : size.x, away = (side % 2 ? size.x : size.z) / 2;
    // Counted from the middle of the side: one of length 8 starts at -3 and ends before 4.
    for (float along = 1 - length / 2; along < length / 2; along += GridUtil::kCellSize) {
      Object* piece = ModelView::Make(kRailing, &site, site.Children().Count());
      // Each piece is placed as if on the first side, just inside the edge, and then turned with
      // its side, so one formula serves all four.
      piece->SetLocalPosition(turn * Vec3(along, 0, 0.12f - away));
      piece->SetLocalRotation(turn);
    }
  }
  Object* sign = ModelView::Make("lock_sign", site.Find(kMess));
  sign->SetLocalPosition({size.x / 2 - 1, 0, 0.6f - size.z / 2});
  sign->SetLocalRotation(FromEuler({0, -35, 0}));
}

// What was round the site falls outwards, and is gone with the dust.
void Topple(const Object& site, Object& effect) {
  constexpr float kFalls = 0.5f, kLies = 0.5f, kGoes = 0.25f;  // seconds
  // Collected first, because SetParent changes the list of children that the loop would be walking
  // through.
  std::vector<Object*> parts;
  for (Object* part : site.Children())
    if (part->name == kRailing) parts.push_back(part);
  for (Object* part : parts) {
    // The site is destroyed right after this, and pieces left under it would vanish before they
    // fell.
    part->SetParent(&effect);
    const Quat down = part->LocalRotation() * FromEuler({-86, 0, 0});
    Tween::Rotate(part, down, kFalls,
                  {.ease = Ease::OutBounce, .delay = 0.02f * float(Run::Get<Random>().Range(0, 10))});
    // Shrinking starts after 1 second. The latest piece has a delay of 0.2 and lies flat by 0.7,
    // and all are gone at 1.25, well within kFinishSeconds.
    Tween::Scale(part, 0, kGoes, {.ease = Ease::InQuad, .delay = kFalls + kLies});
  }
}

Object& CreateSite(const MapArea& area, Object& parent) {
  Object& site = *Object::Create("MapArea", &parent);
  Placement::UpdateObjectPosition(site, area.DetailList().Size(),
                                  GridUtil::GetCellPositionFromGridCellIndex(area.DetailList().Pos()), 0);
  // Must be there before AddFence, which hangs the sign on it, and before Neglect, which adds
  // smoke and litter.
  Object::Create(kMess, &site);
  AddFence(site, SizeOf(area));
  return site;
}

// Houses, and what a garden is opened for: its pond or well. All else are plants.
bool IsToRepair(const MapArea& area, const Construction& building) {
  return building.unitId == area.BuildId() || !BuildDataManager::IsGarnishId(building.unitId);
}

// Grey, and crooked if it is to be repaired.
void SetRuined(const MapArea& area, const Construction& building, bool ruined) {
  const bool isToRepair = IsToRepair(area, building);
  auto* view = building.object->Get<ModelView>();
  Look look = view->GetLook();
  // Alpha 0 takes the tint off again, so the same function makes a ruin and restores it.
  look.wash = palette::DarkStone.WithAlpha(!ruined ? 0 : isToRepair ? 0.6f : 0.5f);
  view->SetLook(look);
  Object* body = building.object->Find("Body");
  // Not every model need have a Body; one without it only changes colour.
  if (body && isToRepair) body->SetLocalRotation(FromEuler(ruined ? Vec3(2, 0, -4.5f) : Vec3(0)));
}

// Smoke and litter belong to the site, and so go with it. What only somebody else can repair doesn't smoke.
void Neglect(Object& site, const MapArea& area, const Construction& building, bool smokes) {
  SetRuined(area, building, true);
  // Plants are only greyed: no smoke, and no litter.
  if (!IsToRepair(area, building)) return;
  const Object& house = *building.object;
  Object& mess = *site.Find(kMess);
  if (smokes) Effects::BuildingSmoke(mess)->SetPosition(house.Position());
  const Bounds size = house.Get<ModelView>()->Size();
  Object* litter = ModelView::Make("litter", &mess);
  // Worked out in the house's own space, so the litter lies at the same side of the house
  // whichever way that is turned.
  litter->SetPosition(house.ToWorld({size.Center().x, 0, size.min.z + 0.1f}));
  litter->SetRotation(house.Rotation());
}

// Ruins wear a scaffold while they are repaired, and are as new after that.
void ShowRepair(const Object& site, const MapArea& area, const std::vector<Construction*>& buildings) {
  // Hides smoke, litter and the lock sign in one go, as all of them hang on this object.
  site.Find(kMess)->SetActive(area.state != BuildState::BuildFinish);
  for (const Construction* building : buildings) {
    SetRuined(area, *building, area.state != BuildState::BuildFinish);
    if (!IsToRepair(area, *building)) continue;
    // Added if missing, so that either call below works in every state, including the first time
    // the area is shown.
    auto* looks = building->object->GetOrAdd<BuildPerformance>();
    if (area.state == BuildState::InBuilding)
      looks->CreateTempObjectForBuilding();
    else
      looks->DestroyTempObjectForBuilding();
  }
}

}  // namespace

AreaSelectable* AreaSelectable::Create(const MapArea& area, Object& parent) {
  Object& site = CreateSite(area, parent);
  Effects::AreaSmoke(site, SizeOf(area));
  // The box stands on the ground: 3 high, with its middle at 1.5.
  site.Add<BoxCollider>(SizeOf(area) + Vec3(0, kHeight, 0), Vec3(0, kHeight / 2, 0));
  auto* selectable = site.Add<AreaSelectable>();
  selectable->mapArea = area;
  for (const auto& unit : area.DetailList().detail.unitList) {
    // The parent is the site's own parent, so destroying the site leaves the building standing.
    Construction* building = Construction::SpawnLockBuild(unit.unitId, unit.Pos(), unit.dir, &parent);
    // A unit that couldn't be spawned is left out, and the area does without it. If it was the one
    // to repair, Prize returns null.
    if (!building) continue;
    building->areaId = area.regionId;
    Neglect(site, area, *building, true);
    selectable->buildings_.emplace_back(building);
  }
  return selectable;
}

void AreaSelectable::CreateForFriend(const MapArea& area, Object& parent) {
  Object& site = CreateSite(area, parent);
  std::vector<Construction*> buildings;
  for (const auto& unit : area.DetailList().detail.unitList) {
    Construction* building = Construction::SimpleSpawn(&parent, unit.unitId, unit.pos, unit.dir);
    if (!building) continue;
    Neglect(site, area, *building, false);
    buildings.push_back(building);
  }
  // The state is shown once, here; nothing updates a visited area afterwards.
  ShowRepair(site, area, buildings);
}

std::vector<Construction*> AreaSelectable::Buildings() const {
  std::vector<Construction*> buildings;
  for (Construction* building : buildings_) {
    // A reference may have become empty since Create, so callers go through this and get only
    // buildings that are there.
    if (building) buildings.push_back(building);
  }
  return buildings;
}

Object* AreaSelectable::Prize() const {
  const std::vector<Construction*> buildings = Buildings();
  const auto prize = std::ranges::find(buildings, mapArea.BuildId(), &Construction::unitId);
  return prize == buildings.end() ? nullptr : (*prize)->object;
}

std::string AreaSelectable::GetAreaUId() const {
  // Region 7 gives AreaSelectable107. The worker is created and cleared by this name, so both must
  // get it from here.
  return fmt::format("AreaSelectable{}", mapArea.regionId + 100);
}

bool AreaSelectable::Holds(int unitId) const {
  // True only for the closed area that AreaModule picks for this unit. If two areas have a bakery,
  // one of them holds it in this sense and the other doesn't.
  return GameManager::AreaModule().GetAreaBuVantorId(unitId) == this;
}

bool AreaSelectable::IsInGuide() const {
  const GuideModule& guide = GameManager::GuideModule();
  // These lessons end in AreaModule::DestroyArea, so this stays true until the area is taken over.
  return (guide.IsGuideUnDo(GuideTypeAreaUnlockComBread) && Holds(kBakery)) ||
         (guide.IsGuideUnDo(GuideTypeAreaComTenement) && Holds(kFarmhouse));
}

bool AreaSelectable::IsCanUnlock() const {
  // The level matters only before the start; an area that is paid for goes on regardless.
  return mapArea.state != BuildState::Default || GameManager::PlayerData().Level() >= mapArea.Level();
}

// --- What it shows ---

void AreaSelectable::SetMapArea(const MapArea& area) {
  // The first call always goes through. Create has already stored the same area, and comparing
  // alone would leave it without bubble and worker.
  if (std::exchange(isShown_, true) && area == mapArea) return;
  mapArea = area;
  ShowRepair(*object, area, Buildings());
  UpdateBubble();
  UpdateNpc();
}

void AreaSelectable::UpdateBubble() {
  if (stateBubble_) stateBubble_->Close();
  // Tips invite the player to open the area, so they end once that has begun.
  if (mapArea.state != BuildState::Default) CloseTip();
  BubbleModule& bubbles = GameManager::BubbleModule();
  if (mapArea.state == BuildState::InBuilding) {
    stateBubble_ = bubbles.Create<BubbleAreaUnLocking>(*object);
  } else if (mapArea.state == BuildState::BuildFinish) {
    auto* finished = bubbles.Create<BubbleBuildStatePrefab>(*object);
    finished->SetSwitchState(true);
    stateBubble_ = finished;
  }
}

void AreaSelectable::UpdateNpc() {
  constexpr int kAvatar = 1;
  // The worker depends on the state and always has the same name, so the old one goes before the
  // new one comes.
  ClearNpc();
  if (!IsCanUnlock() || !object->Active()) return;
  const auto* worker =
      GameManager::NPCModule().CreateAreaNpcPrefab(int(mapArea.state), kAvatar, GetAreaUId());
  if (!worker) return;
  npc_ = worker->object;
  // At the middle of the edge towards negative x: for a site 8 wide, 4 from its centre.
  npc_->SetPosition(object->Position() - Vec3(SizeOf(mapArea).x / 2, 0, 0));
}

void AreaSelectable::ClearNpc() {
  // npc_ is emptied in the same step, so a second call does nothing.
  if (std::exchange(npc_, nullptr)) GameManager::NPCModule().ClearNpcPrefabByNpcId(GetAreaUId());
}

void AreaSelectable::DestroyObj() {
  // The buildings may stay as the player's own, so tint and tilt come off before the site goes.
  for (const Construction* building : Buildings()) SetRuined(mapArea, *building, false);
  ClearNpc();
  // A sibling of the site, not a child, so that dust and falling fence outlast it.
  Object* effect = Object::Create("AreaFinish", object->Parent());
  effect->SetPosition(object->Position());
  const IVec3 cells = mapArea.DetailList().Size();
  Effects::BuildingFinish(*effect, float(std::max(cells.x, cells.z)));
  Effects::Dust(*effect, float(std::max(cells.x, cells.z)));
  Topple(*object, *effect);
  // The timer runs on the effect itself, since one on this component would end with the site.
  effect->Add<Component>()->Invoke(kFinishSeconds, [effect] { effect->Destroy(); });
  SetEnabled(false);
  object->Destroy();
}

// --- Tips ---

void AreaSelectable::StartTip() {
  auto& random = Run::Get<Random>();
  // The next round is set before any check, so the tips go on even if this one is held back. At 25
  // seconds or more it comes after a tip of 20 has run out.
  Invoke(float(random.Range(25, 40)), [this] { StartTip(); });
  CloseTip();  // still there after a frame of many seconds
  if (!IsCanCreateBubble()) return;
  auto* tip = GameManager::BubbleModule().Create<BubbleNpcTipCommon>(*object);
  tip->SetLabel(LanguageHelper::Text(fmt::format("AreaSelectableTip{}", random.Range(0, kTips))), 0,
                {.seconds = kTipSeconds});
  tip->icon->sprite = "shovel";
  tip->icon->object->SetActive(true);
  tipBubble_ = tip;
}

bool AreaSelectable::IsCanCreateBubble() const {
  if (mapArea.state != BuildState::Default || !IsCanUnlock() || IsInGuide()) return false;
  const AreaModule& areas = GameManager::AreaModule();
  // Its own tip was closed just before, so these are the tips of other areas. With two of them
  // shown a third may still come, with three it may not.
  return std::ranges::count_if(areas.ListArea(), [&](const MapArea& area) {
           const AreaSelectable* other = areas.GetArea(area.regionId);
           return other && other->tipBubble_;
         }) <= kTipBubbleMaxCount;
}

void AreaSelectable::CloseTip() {
  if (tipBubble_) tipBubble_->Close();
  tipBubble_ = nullptr;
}

// --- Taps ---

float AreaSelectable::DistanceAlong(const Ray& ray, const RayHit& hit) const {
  // A ray that is level or goes upwards doesn't meet the ground ahead, and -1 stands for no hit.
  if (ray.direction.y >= 0) return -1;
  // From a height of 10 with a direction of -0.5 in y, the ground is 20 steps along the ray.
  const float toGround = -ray.origin.y / ray.direction.y;
  const Vec3 ground = ray.origin + ray.direction * toGround;
  // Half the box's height is always inside it, so only x and z decide. A ray that merely crosses
  // the upper part of the box and lands behind the area doesn't count.
  return hit.collider->GetBounds().Contains({ground.x, kHeight / 2, ground.z}) ? toGround : -1;
}

void AreaSelectable::OnShortClickEvent() {
  SelectableBase::OnShortClickEvent();
  if (IsVisiting() || !IsCanShortClick()) return;
  LogInfo("点击区域{}", mapArea.regionId);
  CloseTip();
  // The level comes first, but it only stops areas not yet begun, so the branches for later states
  // are reached at any level.
  if (!IsCanUnlock())
    EventTipMessage::ShowTipMessage(LanguageHelper::Format("building_unlocklevel", mapArea.Level()));
  else if (mapArea.state == BuildState::Default)
    GameManager::AreaModule().UnLockArea(mapArea.regionId);
  else if (mapArea.state == BuildState::BuildFinish)
    GameManager::AreaModule().DestroyArea(mapArea.regionId);
  else if (auto* countdown = GameManager::BubbleModule().Get<BubbleAreaUnLocking>(*object))
    countdown->ShowFinishNowBtn(true);  // the finger may have been on one of its buildings
}

}  // namespace game
