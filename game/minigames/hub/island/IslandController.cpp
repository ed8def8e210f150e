/*
 * Builds the expedition's island when the player comes, and lends it the home scene's camera and
 * walking ground until they leave. OnEntered either builds everything anew over many frames or
 * takes the island as it stands; OnExit ends the visit's tasks and gives ground and camera back.
 * Things and clouds hang under one parent, which the checks in Update and the survey go through
 * instead of keeping lists of their own. homeGround_ has to be filled before the first Survey, as
 * an empty one means that no visit is on. isBuilt_ comes true once the last areas stand; a visit
 * that finds it false starts over.
 */
#include "game/minigames/hub/island/IslandController.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "game/art/FrameShare.h"
#include "game/art/ModelView.h"
#include "game/art/kit/Dice.h"
#include "game/art/land/WildIsland.h"
#include "game/minigames/hub/island/IsLandTask3DArrow.h"
#include "game/minigames/hub/island/IsLandUi.h"
#include "game/minigames/hub/island/IslandModule.h"
#include "game/minigames/hub/island/IslandSelectable.h"
#include "game/player/bars/ResourceAnimController.h"
#include "game/player/bars/ResourceBar.h"
#include "game/rules/GridUtil.h"
#include "game/rules/ProductRecords.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/TheGame.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/bubbles/GameBubbles.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

// An island that must be built waits 1 second before the work begins, one that still stands waits
// 2. The last is how long the server may take to tell about the island before the visit is given
// up.
constexpr float kNeedLoadTime = 1, kNotNeedLoadTime = 2, kPatience = 10;  // seconds
constexpr std::string_view kPuff = "Puff";                                // of a cloud
constexpr float kCloudStep = 4.9f, kCloudHeight = 3.6f, kCloudEdge = 3;   // units

// People without a task stand there and watch, unless somebody with a task has the place.
constexpr IVec3 kOnlookers[] = {{13, 0, 24}, {27, 0, 13}, {33, 0, 27}};
constexpr float kOnlookersTurn = -90;

// Asked for at each use and not kept, since the module can be replaced while this scene lives on.
IslandVModel& State() { return IslandGame().islandVModel; }

// The configured position is the middle, and half the size goes to either side, rounded down.
// Middle 10 with size 5 gives 8 to 12, and so does size 4. Height is dropped.
CellRect CellsOf(const IsLandAreaConfData& area) {
  const IVec3 onGround(1, 0, 1);
  const IVec3 middle = GridUtil::GetPos(area.pos) * onGround,
              half = GridUtil::GetPos(area.size) / 2 * onGround;
  return {middle - half, middle + half};
}

// A thing whose id has no row in the layout counts as closed.
bool IsInOpenArea(const IslandConstruction& thing) {
  const IslandLayoutConfData* place = IslandConfig::TryGetIslandLayoutConf(thing.id);
  return place && State().IsUnlocked(place->areaId);
}

// In the middle of the view, however wide that is.
bool IsInSight(Vec3 place) {
  // The reach grows as the camera draws back: at a distance of 50 it is 15 units round the point
  // looked at, at 20 it is 6.
  constexpr float kReach = 0.3f;  // of the camera's distance
  const auto& camera = Run::Get<CameraPerspective>();
  return glm::distance(place, camera.FinalOffset()) < kReach * camera.FinalDistance();
}

// The rectangle's second axis is the world's z, so its y and Top() are depths and not heights. One
// unit is added on each side: corner cells at x 10 and 18 give a rectangle from 9 to 19.
Rect OnGround(const CellRect& cells) {
  const Vec3 low = GridUtil::GetCellPositionFromGridCellIndex(cells.min) - 1.f,
             high = GridUtil::GetCellPositionFromGridCellIndex(cells.max) + 1.f;
  return {low.x, low.z, high.x - low.x, high.z - low.z};
}

// The counters are a part of the home scene, which is out of sight. It shows them again by itself.
void ShowMoney() {
  // The topmost parent is what gets switched on, because an active counter stays unseen under an
  // inactive ancestor. Without a coin bar nothing happens.
  const auto* coins = Run::Get<ResourceAnimController>().GetResourceBar(ResourceNumberBarType::CoinBar);
  Object* canvas = coins ? coins->object : nullptr;
  while (canvas && canvas->Parent()) canvas = canvas->Parent();
  if (canvas) canvas->SetActive(true);
}

std::vector<int> Areas() {
  std::vector<int> ids;
  for (const IsLandAreaConfData& area : IslandConfig::TryGetIslandAreaConf()) ids.push_back(area.areaId);
  return ids;
}

}  // namespace

// --- The scene ---

void IslandController::DefineScene() {
  // ClearView finds ArrowParent by this name and uses it without a check, so the object has to
  // exist under exactly that name.
  Run::Get<World>().DefineScene(GameSceneManager::kIsland, [] {
    Object::Create("EnvironmentRoot")->Add<IslandController>();
    Object::Create("ArrowParent");
    Object::Create("IsLandGuideCanvas");
  });
}

// Null until the scene has been made, so callers check it before they touch a member.
IslandController* IslandController::Instance() {
  return Run::Get<World>().FindByType<IslandController>(true);
}

// The three parents sort what is built by kind, and DestroyIsland empties them. The camera hangs
// beside them and so outlasts a rebuild.
void IslandController::Awake() {
  Object* camera = Object::Create("IslandCamera", object);
  TheGame::SetUpCamera(*camera);
  camera->Get<Camera>()->light = Ambience::Noon();
  camera_ = camera;
  buildingParent_ = Object::Create("IslandBuildingParent", object);
  roleParent_ = Object::Create("IslandRoleParent", object);
  decorationParent_ = Object::Create("IslandDecorationParent", object);
  // A repair may have opened another area.
  changes_ += Subscribe<PushIsLandOperationEvent>([](const PushIsLandOperationEvent& event) {
    if (event.itemBuildId != 0) Survey();
  });
  changes_ +=
      Run::Get<PlayerControlsMouse>().onRelease.Subscribe([](Vec3) { IslandSelectable::OnRelease(); });
}

// Prices and clouds come after the camera, whose offset and distance they measure against.
void IslandController::Update() {
  Run::Get<PlayerControlsMouse>().Update();
  Run::Get<CameraPerspective>().Update(Run::Get<Clock>().FrameTime());
  ShowPrices();
  ClearView();
}

// The player looks through clouds that come between them and the figure, what the view was led to in an open
// area, what can be cleared away there or was, and what the task or an arrow leads to.
void IslandController::ClearView() const {
  constexpr float kClear = 4.5f, kThin = 0.25f, kWaist = 1;  // units, alpha, units
  if (!role_ || !camera_) return;
  std::vector<Vec3> wanted{role_->object->Position()};
  const auto isLookedAt = [middle = Run::Get<CameraPerspective>().FinalOffset()](const Object& thing) {
    constexpr float kNear = 2;  // units
    return glm::distance(thing.Position(), middle) < kNear;
  };
  const auto& task = IslandGame().GetMainTask();
  // Also whom somebody speaks of who has just been helped.
  for (const IslandConstruction* thing : buildingParent_->GetAllInChildren<IslandConstruction>())
    if (thing->object->Active() &&
        ((task && task->itemBuildId == thing->id) || (IsInOpenArea(*thing) && isLookedAt(*thing->object)) ||
         GameManager::BubbleModule().Get<BubblePowerPrice>(*thing->object)))
      wanted.push_back(thing->object->Position());
  // What was cleared away has no object to look for any more, so the cells it covered stand for
  // it, each checked by itself.
  for (const IslandGoodInfo& done : State().model.goods)
    for (const IVec3 cell : IslandConfig::GetGirdPosListById(done.id))
      if (const Vec3 ground = GridUtil::GetCellPositionFromGridCellIndex(cell); IsInSight(ground))
        wanted.push_back(ground);
  for (const Object* arrow : Run::Get<World>().Find("ArrowParent")->Children())
    wanted.push_back(arrow->Position());
  // Splits the way from the place to the puff into a part along the line to the camera and the
  // rest beside it. A puff hides the place when it lies on the camera's side and less than kClear
  // beside the line. With the camera straight above, a puff 3 up and 3 aside is in the way, one 3
  // up and 5 aside is not.
  const auto hides = [&](Vec3 puff, Vec3 place) {
    place.y += kWaist;
    const Vec3 sight = glm::normalize(camera_->Position() - place), way = puff - place;
    const float along = glm::dot(way, sight);
    return along > 0 && glm::distance(way, sight * along) < kClear;
  };
  for (const Object* cloud : buildingParent_->Children()) {
    for (Object* puff : cloud->Children()) {
      // Constructions share this parent with the clouds, and their children must keep their look;
      // the name tells the puffs apart.
      if (puff->name != kPuff) continue;
      const bool isInTheWay = std::ranges::any_of(wanted, std::bind_front(hides, puff->Position()));
      const float alpha = isInTheWay ? kThin : 1;
      auto& view = *puff->Get<ModelView>();
      // A copy of the present look, so that only the alpha changes and the puff goes on casting no
      // shadow.
      Look look = view.GetLook();
      // Exact comparison will do, as alpha is set here to one of two constants. A look is written
      // only when it has to change.
      if (look.tint.a == alpha) continue;
      look.tint.a = alpha;
      view.SetLook(look);
    }
  }
}

// Over all that can be cleared or repaired in the middle of the view, however wide that is, and where the
// figure goes. So whoever looks round can compare, also what lies behind something else. A lesson shows
// one price by itself. Where none stands, a tap shows it.
void IslandController::ShowPrices() {
  // Going through all things and their bubbles is done at most every 0.4 seconds, not in each
  // frame.
  constexpr double kPause = 0.4;  // seconds
  const double now = Run::Get<Clock>().Time();
  if (!role_ || now < nextPrices_) return;
  nextPrices_ = now + kPause;
  // Also what was just repaired, which is no longer among those that wait for the player.
  for (const IslandConstruction* thing : buildingParent_->GetAllInChildren<IslandConstruction>()) {
    const IslandGoodsData& goods = thing->Goods();
    const bool isNear = IsInSight(thing->object->Position()) || role_->IsAfter(*thing);
    const bool isToClear = goods.type == IslandGoodsType::Common;
    // Something to clear gets its price even with no costs listed, anything else only with costs.
    // What is collected, in a closed area or already under a state bubble gets none.
    const bool isWanted = isNear && thing->object->Active() && !State().IsCollected(thing->id) &&
                          (isToClear || !goods.costs.empty()) && IsInOpenArea(*thing) &&
                          !GameManager::GuideModule().IsInGuide() &&
                          !GameManager::BubbleModule().Get<BubbleIsLandStatePrefab>(*thing->object);
    // Called for unwanted things too, with false, so that a price shown earlier doesn't outlive
    // its reason.
    if (auto* price =
            GameManager::BubbleModule().Keep<BubblePowerPrice>(*thing->object, isWanted, BubblePlace::IsLand))
      price->InitData(goods);
  }
}

// What leads the home scene's camera leads this one, for as long as the player is here.
void IslandController::BorrowCamera() {
  // Starts inside out, so that the first area sets both corners and the later ones can only widen
  // them.
  Bounds all{Vec3(1e9f), Vec3(-1e9f)};
  for (const IsLandAreaConfData& area : IslandConfig::TryGetIslandAreaConf()) {
    const Rect ground = OnGround(CellsOf(area));
    all = {glm::min(all.min, Vec3(ground.x, 0, ground.y)),
           glm::max(all.max, Vec3(ground.Right(), 0, ground.Top()))};
  }
  auto& camera = Run::Get<CameraPerspective>();
  camera.Init(*camera_, {.bounds = all, .mode = CameraBoundaries::Mode::CameraCenter});
  camera.SetIslandMode();
  IslandGame().IsLandMoveCamera();
}

void IslandController::OnExit() {
  // Ends whatever still waits on this visit's token, such as areas that are being spawned.
  visit_.Stop();
  StopNpc();
  // The exchange also leaves homeGround_ empty, which keeps a later Survey from laying the
  // island's ground over the home scene's.
  if (homeGround_) Run::Get<Navigation>().SetGround(*std::exchange(homeGround_, std::nullopt));
  TheGame::LeadCamera();
}

RoleController* IslandController::IsLandRole() {
  const IslandController* island = Instance();
  return island ? island->role_.Get() : nullptr;
}

void IslandController::StopNpc() {
  if (RoleController* role = IsLandRole()) role->Stop();
}

// isBuilt_ alone is not enough: the child with this name must still stand under the building
// parent.
bool IslandController::IsReadyForGuide() {
  constexpr std::string_view kFirstThing = "4";
  const IslandController* island = Instance();
  return island && island->isBuilt_ && island->buildingParent_->Find(kFirstThing);
}

void IslandController::AddArrow(Object& target) { IsLandTask3DArrow::Create(target); }

// --- Coming here ---

Task<> IslandController::OnEntered() {
  const std::stop_token stop = visit_.Token();
  stopping_ = IslandGame().StopNpcAction.Subscribe(StopNpc);
  // Has to come before any Survey, which does nothing without it and otherwise replaces the very
  // ground to be saved here.
  homeGround_ = Run::Get<Navigation>().Ground();
  const bool rebuild = IslandGame().IsNeedInitIsland() || !isBuilt_;
  if (rebuild) IslandGame().refreshIdList.clear();  // built with all the rest
  BorrowCamera();
  Forget(IslandGame().TaskModuleStart(stop));
  ShowMoney();
  Run::Get<TheUI>().GetCloudUI().CloudOut();
  const Ref<IsLandUi> screen = IsLandUi::Get();
  if (screen) screen->OpenSilder(rebuild ? 3 : 2);
  co_await Delay(rebuild ? kNeedLoadTime : kNotNeedLoadTime, stop);
  if (rebuild) {
    // On false the player has already been sent back, so nothing more may be done for this visit.
    if (!co_await HandleIslandInitialization(stop)) co_return;
  } else {
    // Needed though nothing was built: the last exit put the home scene's ground back.
    Survey();
    if (screen) Forget(screen->CloseSilder());
  }
  IslandGame().OnTaskChange.Raise();
  // Takes the list and leaves it empty, so that nothing is spawned a second time at the next
  // visit. With no ids SpawnIsland returns at once.
  SpawnIsland(IslandConfig::TryGetAllIslandLayoutConfByIds(std::exchange(IslandGame().refreshIdList, {})));
  IslandGame().IsLandMoveCamera();
  if (role_) role_->SetPos(IslandGame().GetFirstAreaPos());
}

// Gives true as soon as the first areas stand. The clouds and the other areas follow in
// LoadFollowRes, which runs on unawaited and sets isBuilt_ at its end.
Task<bool> IslandController::HandleIslandInitialization(std::stop_token stop) {
  const Ref<IsLandUi> screen = IsLandUi::Get();
  DestroyIsland();
  if (screen) screen->SetSlider(0.5f);
  const double deadline = Run::Get<Clock>().Time() + kPatience;
  while (!State().getPushIsLandInfo && Run::Get<Clock>().Time() < deadline) co_await NextFrame(stop);
  // The loop ends for either of two reasons, so the flag is asked again: an answer in the last
  // frame still counts.
  if (!State().getPushIsLandInfo) {
    LogWarning("IslandController timeout ex: the server doesn't tell about the island");
    Toast("game_cant_open");
    State().Reset();
    // Through the screen, whose countdown would else go on at home.
    screen ? screen->Back() : Run::Get<GamePlayScenes>().BackMainScene(false);
    co_return false;
  }
  InitGround();
  co_await NextFrame(stop);
  InitPeople();
  // First where the player is, and what comes next; then the rest, most of it under clouds.
  std::vector<int> first{IslandGame().GetFirstUnlockAreaId()}, left = Areas();
  std::ranges::copy(IslandConfig::GetAreasUnlockedFrom(first.front()), std::back_inserter(first));
  // An area must be in one list only, or its things would be spawned twice. With areas 1 to 5, the
  // player in 2 and 3 unlocked from there, first is 2, 3 and left is 1, 4, 5.
  std::erase_if(left, [&](int area) { return std::ranges::count(first, area) > 0; });
  co_await SpawnAreas(std::move(first), stop);
  Forget(LoadFollowRes(std::move(left), stop));
  co_return true;
}

void IslandController::DestroyIsland() {
  // Lowered before anything goes, so that IsReadyForGuide says no until the rebuild is through.
  isBuilt_ = false;
  for (const Ref<Object>& parent : {buildingParent_, roleParent_, decorationParent_})
    for (Object* child : parent->Children()) child->DestroyNow();
}

// Closed areas get their meadow too; the clouds lie over it.
void IslandController::InitGround() {
  std::vector<Rect> meadows;
  for (const IsLandAreaConfData& area : IslandConfig::TryGetIslandAreaConf())
    meadows.push_back(OnGround(CellsOf(area)));
  Object::Create("Ground", decorationParent_)
      ->Add<WildIsland>(std::move(meadows), fmt::format("Decoration_{}", IslandGame().GetCurrentIslandId()));
}

void IslandController::InitPeople() {
  Object* figure = ModelView::Make("JakeCarrot", roleParent_);
  // The box is 1.6 high and its middle 0.8 up, so it begins at the figure's feet.
  figure->Add<BoxCollider>(Vec3(1, 1.6f, 1), Vec3(0, 0.8f, 0))->isTrigger = true;
  // No thing stands yet, so this opens the unlocked areas whole. SpawnAreas surveys again once
  // there is something to walk round.
  Survey();
  role_ = figure->Add<RoleController>();
  const std::vector<IslandPlace> places =
      IslandConfig::TryGetAllIslandLayoutConf(IslandGame().GetCurrentIslandId());
  for (const IVec3 cell : kOnlookers) {
    const auto isTaken = [cell](const IslandPlace& place) {
      const std::vector<int>& pos = place.layout->pos;
      // Height doesn't matter here. A row without three numbers takes no place, as SpawnThing
      // refuses it as well.
      return pos.size() == 3 && pos[0] == cell.x && pos[2] == cell.z;
    };
    if (std::ranges::any_of(places, isTaken)) continue;  // by somebody who has a task
    Object* person = ModelView::Make("NormalTask", roleParent_);
    person->SetPosition(GridUtil::GetCellPositionFromGridCellIndex(cell));
    person->SetLocalRotation(FromEuler({0, kOnlookersTurn, 0}));
  }
}

// Clouds come before the remaining areas, so that closed ones don't fill up in plain view. The
// guide waits until the loading screen's slider has closed.
Task<> IslandController::LoadFollowRes(std::vector<int> areas, std::stop_token stop) {
  const Ref<IsLandUi> screen = IsLandUi::Get();
  co_await SpawnIslandCloud(stop);
  if (screen) screen->SetSlider(0.8f);
  co_await SpawnAreas(std::move(areas), stop);
  isBuilt_ = true;
  co_await NextFrame(stop);
  Publish(PushIsLandOperationEvent{});
  if (screen) co_await screen->CloseSilder();
  co_await IslandGame().PlayGuide(stop);
}

// --- What stands there ---

void IslandController::SpawnIsland(const std::vector<IslandPlace>& places) {
  const IslandController* island = Instance();
  if (!island || places.empty()) return;
  for (const IslandPlace& place : places) island->SpawnThing(*place.layout, *place.goods);
  // Once for them all, since a survey goes through the whole grid of cells.
  Survey();
}

// A part in each frame.
Task<> IslandController::SpawnAreas(std::vector<int> areas, std::stop_token stop) {
  // Ids are kept across the frames, not pointers into the config. Each is looked up again when its
  // turn comes, and passed over if its row or goods are missing.
  std::vector<int> ids;
  for (const IslandPlace& place : IslandConfig::TryGetAllIslandLayoutConf(areas))
    ids.push_back(place.layout->id);
  FrameShare share(50);
  for (const int id : ids) {
    const IslandLayoutConfData* place = IslandConfig::TryGetIslandLayoutConf(id);
    const IslandGoodsData* goods = IslandConfig::TryGetIslandGoodsById(id);
    if (place && goods) SpawnThing(*place, *goods);
    if (share.IsUsedUp()) co_await NextFrame(stop);
  }
  Survey();
}

void IslandController::SpawnThing(const IslandLayoutConfData& place, const IslandGoodsData& goods) const {
  if (place.pos.size() != 3) return LogError("IslandLayoutConfig pos count error, id: {}", place.id);
  const bool isTaken = State().IsCollected(place.id);
  if (isTaken && goods.type == IslandGoodsType::Common) return;
  // A collected product building is still spawned as Locked; other collected things come as
  // Unlocked. Common ones have already returned above, so a cleared tree doesn't grow back.
  const bool isRepaired = isTaken && goods.type != IslandGoodsType::ProductBuilding;
  auto* thing = IslandConstruction::Spawn(
      place, goods, isRepaired ? IslandConstruction::Unlocked : IslandConstruction::Locked, buildingParent_);
  if (!thing) return;
  IslandGame().OnGoodsSpawnedAction.Raise(place.id, *thing);
  // Products that are ready show over their building.
  if (goods.type == IslandGoodsType::ProductBuilding)
    Publish(PushProductionList{IslandGame().GenerateBuildingId(place.id)});
}

// One in a frame.
Task<> IslandController::SpawnIslandCloud(std::stop_token stop) {
  State().GetUnlockAreaId();  // with those that the server has opened
  for (const IsLandAreaConfData& area : IslandConfig::TryGetIslandAreaConf()) {
    // Area 0 never has a cloud; SpawnIslandCloudById refuses it too.
    if (area.areaId == 0 || State().IsUnlocked(area.areaId)) continue;
    co_await NextFrame(stop);
    SpawnIslandCloudById(area);
  }
}

void IslandController::SpawnIslandCloudById(const IsLandAreaConfData& area) {
  const IslandController* island = Instance();
  if (!island || area.areaId == 0) return;
  const Rect ground = OnGround(CellsOf(area));
  Object* cloud = Object::Create(fmt::format("Cloud{}", area.areaId), island->buildingParent_);
  cloud->SetPosition({ground.Center().x, 0, ground.Center().y});
  Dice dice(cloud->name);
  // Puffs stand about 4.9 units apart: ground 20 wide gets round(4.08), so 4 of them. Ground 2
  // wide would round to none, hence the minimum of one.
  const IVec2 count = glm::max(IVec2(glm::round(ground.Size() / kCloudStep)), IVec2(1));
  for (int x = 0; x < count.x; ++x) {
    for (int z = 0; z < count.y; ++z) {
      // Spreads the puffs evenly about the cloud's middle, with the edge taken off first. Four
      // puffs on 20 units share 17 and stand at -6.375, -2.125, 2.125 and 6.375 before the dice
      // shift them.
      const Vec2 place = ((Vec2(x, z) + 0.5f) / Vec2(count) - 0.5f) * (ground.Size() - kCloudEdge);
      Object* puff = ModelView::Make("land_cloud", cloud, dice.Below(3));
      puff->name = kPuff;
      puff->SetLocalPosition(
          {place.x + dice.Around(0.7f), kCloudHeight + dice.Around(0.5f), place.y + dice.Around(0.7f)});
      puff->SetLocalRotation(FromEuler({0, dice.Between(0, 360), 0}));
      puff->SetLocalScale(dice.Between(0.85f, 1.05f));
      puff->Get<ModelView>()->SetLook({.castsShadow = false});
    }
  }
  IslandGame().OnAreaSpawnedAction.Raise(area.areaId, *cloud);
  // During a build this is left out, as SpawnAreas surveys when it is done.
  if (island->isBuilt_) Survey();  // it was open
}

void IslandController::Survey() {
  const IslandController* island = Instance();
  // Outside a visit the ground in use belongs to another scene and must stay.
  if (!island || !island->homeGround_) return;
  NavGround ground{{-GridUtil::kEdge, 0, -GridUtil::kEdge}, GridUtil::kCellSize, GridUtil::kCells};
  // Every cell starts closed, so whatever no unlocked area covers can't be walked on.
  ground.open.resize(size_t(GridUtil::kCells) * GridUtil::kCells);
  // Cells outside the grid are skipped, as areas and things may reach over its edge. The index
  // runs through z first: in a grid of 60 a side, cell 2, 5 would be number 125.
  const auto set = [&](const CellRect& cells, bool isOpen) {
    for (const IVec3 cell : cells)
      if (cell.x >= 0 && cell.z >= 0 && cell.x < GridUtil::kCells && cell.z < GridUtil::kCells)
        ground.open[size_t(cell.x) * GridUtil::kCells + size_t(cell.z)] = isOpen;
  };
  // Areas are opened before things are closed. The other way round, an area would open the cells
  // under its own trees again.
  for (const IsLandAreaConfData& area : IslandConfig::TryGetIslandAreaConf())
    if (State().IsUnlocked(area.areaId)) set(CellsOf(area), true);
  // Clouds are children here as well, but carry no construction and so close nothing.
  for (const Object* thing : island->buildingParent_->Children())
    if (const auto* obstacle = thing->Get<IslandConstruction>(); obstacle && obstacle->IsObstacle())
      set(obstacle->Cells(), false);
  Run::Get<Navigation>().SetGround(std::move(ground));
}

}  // namespace game
