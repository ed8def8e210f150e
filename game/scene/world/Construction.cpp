/*
 * Makes the objects of the map and ties them to the registry, their cells and the features that
 * need them. Those on the grid come from Create, loose ones from CreateLoose, and both pass
 * through Equip, which puts the components on. One made from a record is then entered in the
 * registry's list and brought to its state by InitComponents. One that the player is placing has
 * no id until SetConstructionUid. Objects of a visited island enter neither the registry nor the
 * table of cells.
 */
#include "game/scene/world/Construction.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/physics/Collider.h"
#include "game/art/CellVariant.h"
#include "game/art/ModelView.h"
#include "game/events/AchievementsDataManager.h"
#include "game/events/GuildLeagueModule.h"
#include "game/events/LeagueMatchModule.h"
#include "game/events/leagues/LeagueEntranceDialog.h"
#include "game/events/mastery/CareerMasterBuild.h"
#include "game/events/vitality/VitalityTree.h"
#include "game/events/wheel/ResourceWheel3DController.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/UserResourceManager.h"
#include "game/map/plots/MapLockModule.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/merge/mushroom/MushroomController.h"
#include "game/npc/stamina/NpcSkillBuildBase.h"
#include "game/orders/OrderManager.h"
#include "game/orders/TradingPostBuildAnim.h"
#include "game/orders/TrainVisibilityController.h"
#include "game/player/catalogue/BuildingInfo.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/production/BuildTimeManager.h"
#include "game/production/looks/BuildProductAnimControl.h"
#include "game/protocol/game/island.pb.h"
#include "game/rules/CellSet.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ItemIds.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/Selectable.h"
#include "game/scene/SpecialBuildingUnitId.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/world/Buildable.h"
#include "game/scene/world/FairyFlight.h"
#include "game/scene/world/LooseThings.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/social/cropsteal/CropStealingBuild.h"
#include "game/social/gifts/GiftBubbles.h"
#include "game/tasks/tutorial/BubbleGuideTip.h"
#include "game/ui/Words.h"

namespace game {

// Returns null, with a line in the log, if the unit has no model path; nothing has been created by
// then. The look is picked from the cell, the direction goes to the placement.
Construction* Construction::Create(int unitId, IVec3 cell, int dir, Object* parent, OnIsland island) {
  const std::string model = ItemArt::GetPathByUnitId(unitId);
  if (model.empty()) {
    LogError("error on Instantiate unitID:{}", unitId);
    return nullptr;
  }
  Object* object = Object::Create(BuildingInfo::GetBuildNameById(unitId), parent);
  Placement::UpdateObjectPosition(*object, unitId, GridUtil::GetCellPositionFromGridCellIndex(cell), dir);
  return Equip(*object, unitId, model, VariantAt(cell), island);
}

Construction* Construction::CreateLoose(int unitId, std::string_view model, Vec3 position) {
  Object* object = Object::Create(model, GameManager::InitGameModule().giftObj);
  object->SetPosition(position);
  // Placement isn't asked for loose things, so they get their BuildInfo here. With it Cell()
  // works, though the cell isn't taken and others may stand there.
  object->Add<BuildInfo>()->cellIndex = GridUtil::GetCellIndexFromWorldPosition(position);
  Construction* construction = Equip(*object, unitId, model, 0, OnIsland::Own);
  // Nothing has to be built here, so it is complete from the start.
  object->Get<Selectable>()->SetIsBuildingState(BuildState::BuildComplete);
  return construction;
}

Construction* Construction::Equip(Object& object, int unitId, std::string_view model, int variant,
                                  OnIsland island) {
  auto* construction = object.Add<Construction>();
  // Unit and island are set before the other components are added, since Buildable looks them up
  // through Craftable.
  construction->unitId = unitId;
  construction->island = island;
  auto* view = object.Add<ModelView>();
  view->Show(model, variant);
  // The model has to be shown first: the collider takes size and centre from its bounds.
  const Bounds size = view->Size();
  object.Add<BoxCollider>(size.Size(), size.Center());
  object.Add<Selectable>();
  // The features of single units. Whoever adds a unit with a component of its own that needs no id
  // puts it here; those that need the id belong in DealWithSpecialBuilding.
  if (unitId == kHarbor) object.Add<TrainVisibilityController>(island == OnIsland::Own);
  if (unitId == kFreightStation) object.Add<TradingPostBuildAnim>();
  if (unitId == int(SpecialBuildingUnitId::LeagueMatch)) object.Add<LeagueMatchBuildingAniCtr>();
  if (unitId == int(SpecialBuildingUnitId::Lifetree)) object.Add<VitalityTree>();
  object.Add<Buildable>();
  if (unitId == kPlowland) object.Add<Soil>(island);
  return construction;
}

Construction* Construction::Spawn(Uid uid, Object* parent) { return SpawnRecord(uid, parent, true); }

Construction* Construction::SpawnTmpBuild(Uid uid, Object* parent) { return SpawnRecord(uid, parent, false); }

// Null for an unknown id, for a record outside the map and for a unit without a model. The last
// two leave a line in the log, the first does not.
Construction* Construction::SpawnRecord(Uid uid, Object* parent, bool takesCell) {
  auto& map = Run::Get<BuildDataManager>();
  const BuiltConstructionData* record = map.GetBuiltConstructionData(uid);
  if (record && !CellSet::IsInMap(record->pos)) {
    LogError("{} {} stands outside the map, at {}", record->unitId, uid, GridUtil::GetPosStr(record->pos));
    return nullptr;
  }
  Construction* construction = record ? Create(record->unitId, record->pos, record->dir, parent) : nullptr;
  if (!construction) return nullptr;
  // One from the stash isn't entered at its cell, so IsStanding is false for it until TakeCells
  // has run.
  if (takesCell)
    GameManager::UserResourceManager().AddToConstructionAssets(record->pos, *construction->object,
                                                               record->unitId);
  // Listed before InitComponents runs, because that hands the id on to bubbles and features and
  // may publish it.
  map.constructions[uid] = construction;
  construction->InitComponents(*record);
  return construction;
}

// Such a building takes its cell and is locked, but gets no id and no place in the registry's
// list. Collections are left out of closed areas altogether.
Construction* Construction::SpawnLockBuild(int unitId, IVec3 cell, int dir, Object* parent) {
  if (BuildDataManager::GetBuildTypeByUnitId(unitId) == BuildingType::Collection) return nullptr;
  Construction* construction = Create(unitId, cell, dir, parent);
  if (!construction) return nullptr;
  GameManager::UserResourceManager().AddToConstructionAssets(cell, *construction->object, unitId);
  construction->object->Get<Selectable>()->SetIsBuildingState(BuildState::BuildLock);
  BuildProductAnimControl::BuildingAnimationStatus(*construction->object, false);
  return construction;
}

// Faces direction 0 and takes no cells yet. The id stays 0 until SetConstructionUid.
Construction* Construction::CreateBuildMode(int unitId, Vec3 position) {
  return Create(unitId, GridUtil::GetCellIndexFromWorldPosition(position), 0,
                GameManager::InitGameModule().spawnTransform);
}

Construction* Construction::SimpleSpawn(Object* parent, int unitId, std::string_view cell, int dir) {
  if (unitId == 0) return nullptr;
  Construction* construction = nullptr;
  // Cell and direction come from outside, so a failure is caught and logged, and the caller goes
  // on with the next unit. The mask keeps the direction within 0 to 3: 5 becomes 1.
  Guard([&] { construction = Create(unitId, GridUtil::GetPos(cell), dir & 3, parent, OnIsland::Visited); },
        [&](const Failure& failure) { LogError("error on unitID:{}: {}", unitId, failure); });
  if (!construction) return nullptr;

  Object& object = *construction->object;
  VisitHomeModule& visit = GameManager::VisitHomeModule();
  const BuildingType type = BuildDataManager::GetBuildTypeByUnitId(unitId);
  // As the object is on a visited island, only the shorter list in IsObstacle applies, and a cow
  // pasture is not exempted by the list for home. Garnish is left out even where it blocks the
  // way.
  if (construction->IsObstacle() && type != BuildingType::Garnish)
    visit.AddFriendMapPosList(object.Position());
  object.Get<Selectable>()->SetIsBuildingState(BuildState::BuildComplete);
  if (type == BuildingType::Special) visit.AddSpecialBuild(unitId, object);
  return construction;
}

Construction* Construction::InstantiateGiftBox(Vec3 position, const ws::SendGiftInfo& gift) {
  Construction* box = CreateLoose(kGiftBox, "gift_box", position);
  GiftBoxBubble::SetBubbleInfo(*box->object, gift);
  return box;
}

Construction* Construction::InstantiateAngle(Vec3 position, const SoftGuideData& hint,
                                             std::function<void()> onClick) {
  Construction* marker = CreateLoose(kGuideMarker, "flying_fairy", position);
  // The fairy looks up at the player; seen from above, her dress would hide her face.
  marker->object->SetRotation(Run::Get<TheCamera>().GetFacingRotation() *
                              glm::angleAxis(glm::pi<float>(), Vec3(0, 1, 0)));
  const Quat lean = glm::angleAxis(glm::radians(-28.f), Vec3(1, 0, 0));
  // Multiplied from the left, the lean acts in the frame of the marker, whatever rotation the body
  // has of its own. A model without that part stays upright.
  if (Object* body = marker->object->Find("Body")) body->SetLocalRotation(lean * body->LocalRotation());
  // Her words are to stand over her head, wherever she has it.
  auto* shape = marker->object->Get<BoxCollider>();
  // Shifts the box by as much as the lean moves a point at its height. For a box 2 high, (0, 2, 0)
  // turns into about (0, 1.77, -0.94), so the centre moves by (0, -0.23, -0.94). The same lean has
  // to be used for body and box.
  shape->SetCenter(shape->Center() + lean * Vec3(0, shape->Size().y, 0) - Vec3(0, shape->Size().y, 0));
  marker->object->SetLocalScale(1.5f);
  Sights::AddFace(*marker->object);
  // Her place is reckoned from that of a building, and others may stand there.
  marker->object->Add<StepsAside>();
  marker->object->Add<FairyFlight>();
  BubbleGuideTip::SetBubbleInfo(*marker->object, hint, std::move(onClick));
  // Comes last, when all components are on. Outside the main scene she starts inactive.
  marker->object->SetActive(Run::Get<GamePlayScenes>().GetIsMainGamePlay());
  return marker;
}

// Changes unit, model, colour, scale and rotation only. The collider and the components that Equip
// added for the old unit stay, so this is for a preview and not for a building in use.
void Construction::SwapRoadMode(int newUnitId, Quat rotation) {
  constexpr float kRecSize = 0.2f;
  unitId = newUnitId;
  auto* view = object->Get<ModelView>();
  view->Show(ItemArt::GetPathByUnitId(unitId));
  view->SetLook({.wash = Color::Hex(0x00FF00)});
  object->SetLocalScale(kRecSize);
  object->SetRotation(rotation);
}

bool Construction::IsStanding() const {
  // Asks who is entered at its cell. If another building stands there while this one is held above
  // it, the answer is false.
  return GameManager::UserResourceManager().GetConstructionAsset(Cell()) == object;
}

void Construction::TakeCells() {
  // The flags are cleared for each cell the unit covers, while the object is entered under its own
  // cell alone.
  GameManager::MapLockModule().buildCells.Set(Placement::GetCells(unitId, Cell(), Dir()), false);
  GameManager::UserResourceManager().AddToConstructionAssets(Cell(), *object, unitId);
}

void Construction::LeaveCells() {
  // Cell and direction are read as they are now, so this has to be called before the object is
  // moved or turned. Afterwards it would free the wrong cells and leave the old ones taken.
  GameManager::MapLockModule().buildCells.Set(Placement::GetCells(unitId, Cell(), Dir()), true);
  GameManager::UserResourceManager().RemoveConstructionAsset(Cell());
}

bool Construction::IsObstacle() const {
  constexpr int kWalkedOver[] = {kPlowland, 3205, 6605, 7405};
  constexpr int kWalkedOverAtHome[] = {2705,        2805,         2905,          3005, 3105,
                                       kCowPasture, kChickenCoop, kSheepPasture, 26905};
  // At home people may also walk over pens and some others, which on a visited island this list
  // doesn't exempt. The plowland is free on both, and so are roads.
  if (island == OnIsland::Own && std::ranges::count(kWalkedOverAtHome, unitId) > 0) return false;
  return std::ranges::count(kWalkedOver, unitId) == 0 && !BuildDataManager::IsTypeIsRoad(unitId);
}

// Features that show something over their building learn which one it is.
void Construction::DealWithSpecialBuilding() const {
  using enum SpecialBuildingUnitId;
  // An id that is no member of the enum simply ends in the default. Some features are told the id,
  // others live on the object itself; GetOrAdd keeps a repeated call from adding a second one.
  switch (SpecialBuildingUnitId(unitId)) {
    case CityHall:
      GameManager::AchievementsDataManager().cityCenterUid = uid;
      return GameManager::AchievementsDataManager().GetMedalInfo();
    case GameRoom:
      GameManager::CollectModule().gameRoomUid = uid;
      return;
    case LeagueMatch:
      return GameManager::LeagueMatchModule().SetBuildingUID(uid);
    case Institute:
      object->GetOrAdd<CareerMasterBuild>();
      return;
    case CropStealingHalt:
      object->GetOrAdd<CropStealingBuild>();
      return;
    case Turntable:
      object->GetOrAdd<ResourceWheel3DController>();
      return;
    case Mushroom:
      object->GetOrAdd<MushroomController>();
      return;
    case TradingPost:
      return GameManager::OrderManager().SetOrderBuildingUid(OrderType::Plane, uid);
    case Harbor:
      return GameManager::OrderManager().SetOrderBuildingUid(OrderType::Train, uid);
    case LaborLeague:
      GameManager::GuildLeagueModule().guildLeagueBuildUid = uid;
      return;
    default:
      return;
  }
}

void Construction::InitComponents(const BuiltConstructionData& record) {
  // Has to come first: the finish time finds its record by this id, and the features and bubbles
  // below are given it too.
  uid = record.uid;
  auto* buildable = object->Get<Buildable>();
  buildable->SetBuildFinishTime(record.finishTime, record.startTime);
  object->Get<Selectable>()->SetIsBuildingState(record.buildState);
  DealWithSpecialBuilding();
  NpcSkillBuildBase::Equip(*this);
  // Only a complete building goes on to get its bubble with the stored tip and to have its
  // production asked for.
  if (record.buildState != BuildState::BuildComplete) return;
  GameManager::BubbleModule().SetBuildStateBubble(uid, record.buildState, record.tipState, false);
  Publish(PushProductionList{uid});
}

void Construction::SetConstructionUid(const ws::Unit& unit) {
  uid = unit.id();
  NpcSkillBuildBase::Equip(*this);
  // Cell and direction are taken from the object as the player left it, the rest from the server's
  // unit. The id is set before, so that the skill component already finds it.
  Run::Get<BuildDataManager>().AddConstruction(Cell(), Dir(), unit);
}

}  // namespace game
