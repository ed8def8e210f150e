/*
 * Makes the home scene and brings the island up in it for whoever is signed in. The scene's maker
 * creates the camera, the interface, the weather and the clouds, and then the TheGame component,
 * whose Start runs Init; a new sign-in runs Init again in the same scene. What the camera
 * functions share lies in HomeCamera: MakeCamera fills it, LeadCamera hands it to
 * CameraPerspective, and GiveCameraTo leaves a mark there for a new player that ShowFields uses
 * up.
 */
#include "game/scene/TheGame.h"

#include <numeric>

#include "engine/core/Clock.h"
#include "engine/core/Run.h"
#include "engine/platform/Window.h"
#include "engine/scene/World.h"
#include "engine/stage/Camera.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/plots/MapLockLightGroup.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/plots/MapLockedCloudGroup.h"
#include "game/protocol/game/friends.pb.h"
#include "game/rules/GridUtil.h"
#include "game/rules/IslandPlaces.h"
#include "game/scene/GameInitUnit.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/PlayerControlsMouse.h"
#include "game/scene/TheData.h"
#include "game/scene/bubbles/BubbleRoom.h"
#include "game/scene/camera/CameraPerspective.h"
#include "game/scene/camera/IdleCameraMover.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/weather/WeatherController.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/HomeGround.h"
#include "game/scene/world/SeeThrough.h"
#include "game/scene/world/Soil.h"
#include "game/shell/GameManager.h"
#include "game/shell/ResourceModule.h"
#include "game/social/SendGiftModule.h"

namespace game {
namespace {

// How the island is seen at first.
constexpr float kPitch = 41, kYaw = -35, kDistance = 54, kFieldOfView = 27;

// Coast compares the corners of the lawn with this by ==, so it has to equal one of them exactly,
// or the pier is left out of the coast.
constexpr Vec2 kBeforePier{58.8f, 55.4f};  // the corner of the lawn from which the coast goes out to the pier

// There is one for the whole run, reached through Run::Get. `object` is empty until MakeCamera has
// run, so whoever uses it checks it first.
struct HomeCamera {
  Ref<Object> object;
  Bounds area;         // that it may look at
  std::string player;  // who looks through it
  bool isFirstLook = false;
};

// The rotation has to be set first, since Forward depends on it. Going back 54 units from
// kFirstView along that direction puts this point in the middle of the picture.
void LookAsAtFirst(Object& camera) {
  camera.SetRotation(FromEuler({kPitch, kYaw, 0}));
  camera.SetPosition(places::kFirstView - camera.Forward() * kDistance);
}

// Of the island with its pier.
std::vector<Vec2> Coast() {
  // The order of the corners makes the outline. The pier's head goes in right after kBeforePier,
  // so the line runs out to it and back to the next corner. Height is dropped: a Vec2 here holds
  // the world's x and z.
  std::vector<Vec2> coast;
  for (const Vec2 corner : places::kLawn) {
    const Vec3 place = places::At(corner.x, corner.y);
    coast.emplace_back(place.x, place.z);
    if (corner == kBeforePier) coast.emplace_back(places::kPierHead.x, places::kPierHead.z);
  }
  return coast;
}

// Where the player before them has looked may lie under clouds for somebody else.
void GiveCameraTo(const std::string& player) {
  auto& home = Run::Get<HomeCamera>();
  // The exchange notes the new player in any case. If it is the same one as before, the view stays
  // as they left it.
  if (std::exchange(home.player, player) == player || !home.object) return;
  LookAsAtFirst(*home.object);
  TheGame::LeadCamera();
  home.isFirstLook = true;
}

void MakeCamera() {
  auto& home = Run::Get<HomeCamera>();
  Object* object = home.object = Object::Create("Main Camera");
  TheGame::SetUpCamera(*object);

  // The area is the start land, widened by 24 on each side in x and z but not in height: land from
  // x = 0 to 40 gives -24 to 64. It has to be set before LeadCamera, which passes it on as the
  // camera's bounds.
  const CellRect land = MapLockModule::kStart;
  const Vec3 low = GridUtil::GetCellPositionFromGridCellIndex(land.min);
  const Vec3 high = GridUtil::GetCellPositionFromGridCellIndex(land.max);
  const Vec3 around(24, 0, 24);  // the sea and what lies by the shore
  home.area = {low - around, high + around};
  TheGame::LeadCamera();
  // The sway is for somebody who watches.
  if (const auto& window = Run::Get<Window>(); window.IsOpen() && !window.IsHeadless())
    object->Add<IdleCameraMover>();
  GameManager::InitGameModule().SetCameraArea(home.area);
}

// The plots that the player has unlocked are land again.
void SetModuleData() {
  MapLockModule& land = GameManager::MapLockModule();
  for (const UnlockedPlotData& plot : land.GetUnlockedPlotData()) {
    // A plot without map info, or one that is listed but not in the state UnLocked, adds no cells.
    const PlotInfo* info = land.GetMapInfo(plot.id);
    if (info && info->state == MapUnLockState::UnLocked) land.AddPlotCells(plot.id);
  }
}

}  // namespace

// Changes nothing but the object it is given: HomeCamera stays as it is, so a camera made here
// doesn't become the home scene's.
void TheGame::SetUpCamera(Object& object) {
  auto* camera = object.Add<Camera>();
  camera->fieldOfView = kFieldOfView;
  camera->farthest = 500;
  LookAsAtFirst(object);
}

void TheGame::LeadCamera() {
  const auto& home = Run::Get<HomeCamera>();
  if (!home.object) return;
  auto& leader = Run::Get<CameraPerspective>();
  leader.Init(*home.object, {.bounds = home.area, .coast = Coast()});
  // The same values as in LookAsAtFirst, so that a reset leads back to the first view.
  leader.SetResetValues({places::kFirstView, kPitch, kYaw, kDistance});
}

void TheGame::DefineScene() {
  Run::Get<World>().DefineScene(GameSceneManager::kGame, [] {
    // The camera has to be there before TheGame starts: GiveCameraTo, called from Init, marks a
    // first look only if there is one.
    MakeCamera();
    Run::Get<TheData>().Init();
    Object::Create("Weather")->Add<WeatherController>();
    Object::Create("Clouds")->Add<MapLockedCloudGroup>();
    Object::Create("PlotLights")->Add<MapLockLightGroup>();
    Object::Create("TheGame")->Add<TheGame>();
  });
  GameManager::ResourceModule().Define("SceneBasePrefab", &HomeGround::Create);
}

void TheGame::Init() {
  GiveCameraTo(Run::Get<GameManager>().MyUserId());
  GameManager::InitGameModule().Start(HomeSceneUnits(&SetModuleData));
}

void TheGame::ShowFields() {
  // The mark is cleared by the first call, even if that finds no plot in the open, so the camera
  // backs away at most once for each change of player.
  if (!std::exchange(Run::Get<HomeCamera>().isFirstLook, false)) return;
  std::vector<Vec3> plots;
  for (const Soil* plot : Soil::GetSoils())
    if (SeeThrough::IsInTheOpen(*plot->object)) plots.push_back(plot->object->Position());
  // Without plots there is also no middle: the sum below would be divided by zero.
  if (plots.empty()) return;
  const auto isSeen = [](Vec3 plot) { return Run::Get<BubbleRoom>().Shows(plot); };
  const Vec3 middle = std::accumulate(plots.begin(), plots.end(), Vec3(0)) / float(plots.size());
  constexpr float kFarthest = 100, kStep = 0.05f;
  auto& camera = Run::Get<CameraPerspective>();
  const CameraBase::Pose village = camera.GetPose();
  const CameraBase::Pose fields{middle, village.pitch, village.yaw, kFarthest};
  // Goes on until three quarters of the plots are seen: with 8 of them, 5 give 20 < 24 and it
  // takes another step, 6 give 24 and it stops. The count comes before each step, so a view that
  // shows enough already isn't moved. Each pose is worked out from the village anew, a twentieth
  // of the way further than the last.
  for (float way = kStep; std::ranges::count_if(plots, isSeen) * 4 < 3 * std::ssize(plots) && way < 1;
       way += kStep)
    camera.SetPose(village.Towards(fields, way));
}

void TheGame::Update() {
  Run::Get<PlayerControlsMouse>().Update();
  Run::Get<CameraPerspective>().Update(Run::Get<Clock>().FrameTime());
}

// The list is taken by value, because the coroutine goes on after its waits, when the caller's own
// list may be gone.
Task<> TheGame::SpawnBuildObjects(std::vector<Uid> uids) {
  // Gone when the island is built anew, with all that the registry has.
  const Ref<Object> parent = GameManager::InitGameModule().spawnTransform;
  co_await Run::Get<TheUI>().GetCloudUI().Settled({});
  int count = 0;
  for (const Uid uid : uids) {
    // Asked again for each building, since the island may have been built anew during any of the
    // waits.
    if (!parent) co_return;
    if (const Construction* building = Construction::Spawn(uid, parent)) {
      GameManager::MapLockModule().buildCells.Set(
          Placement::GetCells(building->unitId, building->Cell(), building->Dir()), false);
    }
    // Counts ids, including those for which Spawn gave nothing. If kPerFrameSpawnCount were 3, it
    // would wait for the next frame after the third, the sixth and so on.
    if (++count % InitGameModule::kPerFrameSpawnCount == 0) co_await NextFrame({});
  }
}

void TheGame::ShowOrHideGiftObj(bool show) {
  if (Object* gifts = GameManager::InitGameModule().giftObj) gifts->SetActive(show);
}

void TheGame::OnPushSendGiftInfo(const ws::PushSendGiftInfo& message) {
  GameManager::SendGiftModule().AddGiftInfos(message.sendgiftinfolist());
}

}  // namespace game
