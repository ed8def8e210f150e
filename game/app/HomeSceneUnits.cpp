/*
 * Builds the home scene out of units, each a coroutine with a name, a priority and the names of
 * the units it has to wait for. HomeSceneUnits lists them. The module data comes first, then
 * camera, ground and parent objects, then buildings and crops, and after those the floor, the
 * areas and the plots. Units share InitGameModule, which holds the parent objects and the progress
 * in `built`, and some set flags in Situation that the rest of the game waits for. Work started
 * with Forget runs on after its unit has ended.
 */
#include "game/scene/GameInitUnit.h"

#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/login/SplashPanel.h"
#include "game/account/notify/OfflineNotifyModule.h"
#include "game/base/instancing/MeshInstancingMgr.h"
#include "game/map/BuildDataManager.h"
#include "game/map/Placement.h"
#include "game/map/plots/AreaModule.h"
#include "game/map/plots/MapLockLightGroup.h"
#include "game/map/plots/MapLockModule.h"
#include "game/map/plots/MapLockedCloudGroup.h"
#include "game/map/roads/RoadManager.h"
#include "game/minigames/hub/fishing/Bobber.h"
#include "game/npc/NpcModule.h"
#include "game/player/daily/LandingShowDialogModule.h"
#include "game/production/BuildTimeManager.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/TheGame.h"
#include "game/scene/bubbles/BubbleModule.h"
#include "game/scene/camera/TheCamera.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/scene/world/Construction.h"
#include "game/scene/world/Plant.h"
#include "game/shell/GameManager.h"
#include "game/shell/ResourceModule.h"
#include "game/shell/SceneLoader.h"
#include "game/shell/Situation.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/PropItemModule.h"
#include "game/tasks/TaskModule.h"
#include "game/tasks/UpDataTaskButtonInfo.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideModule.h"
#include "game/ui/audio/SoundModule.h"

namespace game {

namespace {

constexpr int kOutTime = 30000;

using Unit = Task<>(std::stop_token);

// Counts what is made, and gives the frame back after every tenth.
class Batch {
 public:
  // So many things: then that part of the island stands.
  Batch(size_t things, float built)
      : share_((built - GameManager::InitGameModule().built) / float(std::max(things, size_t(1)))) {}
  Task<> Next(std::stop_token stop) {
    // Counts the thing even when making it has failed, since callers catch that before they come
    // here.
    GameManager::InitGameModule().built += share_;
    // Between two such waits everything is made within one frame.
    if (++count_ % InitGameModule::kPerFrameSpawnCount == 0) co_await NextFrame(stop);
  }

 private:
  // What one thing adds to the progress. It is reckoned from the progress reached so far: 20
  // buildings from 0 to 0.5 add 0.025 each. An empty list is reckoned as one thing, which avoids a
  // division by zero.
  float share_;
  int count_ = 0;
};

template <class Record>
std::vector<Uid> UidsOf(const std::map<Uid, Record>& records) {
  // Copied keys stay good while records come and go, where an iterator to an erased record would
  // not.
  std::vector<Uid> uids;
  for (const auto& [uid, record] : records) uids.push_back(uid);
  return uids;
}

// --- The frame of the scene ---

Task<> CameraInit(std::stop_token stop) {
  // The first steps of the tutorial show the island from where they want.
  GuideModule& guide = GameManager::GuideModule();
  // One of the two steps still undone is enough for the static camera. Otherwise an empty Hold
  // replaces whatever was kept there.
  guide.openingCamera = guide.IsGuideUnDo(GuideTypeForHarvest) || guide.IsGuideUnDo(GuideTypeForSeed)
                            ? Run::Get<TheCamera>().SetCameraStatic()
                            : Hold();
  // Nothing is awaited here, but without a co_return the function would be no coroutine and would
  // give back no Task.
  co_return;
}

Task<> MeshInstancingInit(std::stop_token stop) {
  Run::Get<MeshInstancingMgr>().SetCamera();
  co_return;
}

Task<> SceneBasePrefabInit(std::stop_token stop) {
  InitGameModule& scene = GameManager::InitGameModule();
  // A ground that is already there is used again, so loading the scene once more doesn't lay a
  // second one over it.
  if (scene.sceneBasePrefab) co_return;
  const Object* base = ResourceModule::LoadNewAsset("SceneBasePrefab");
  if (!base) throw std::runtime_error("the home scene has no ground");
  scene.sceneBasePrefab = Object::Instantiate(*base);
}

Task<> ScenePrefabParentInit(std::stop_token stop) {
  InitGameModule& scene = GameManager::InitGameModule();
  co_await NextFrame(stop);  // what the server has told was enough for one
  // The old island has to go before the new parents are made, as the fields below are then
  // overwritten.
  scene.ClearIsland();
  co_await NextFrame(stop);
  scene.spawnTransform = Object::Create("SaveFileSpawns");
  scene.npcParent = Object::Create("NpcParent");
  // Needs spawnTransform, which becomes its parent, so that one is made first.
  scene.giftObj = Object::Create("GiftObj", scene.spawnTransform);
  scene.mapSence = Object::Create("MapParent");
  scene.areaSence = Object::Create("AreaParent");
}

Task<> ResourceLoadInit(std::stop_token stop) {
  GameManager::RoadManager().InitRoadDate();
  GameManager::SoundModule().InitMusic();
  GameManager::MapLockModule().InitData();
  co_await NextFrame(stop);
  // The social panel takes a frame to make, which nobody notices now.
  (void)Run::Get<Views>().Pattern("SocializePanel");
  co_await NextFrame(stop);
}

Task<> EndLoading(std::stop_token stop) {
  // isLoading lasts one frame longer than the unit that starts this, and until it ends
  // GameManager::IsInGameScene says no for the home scene.
  co_await NextFrame(stop);
  Run::Get<Situation>().isLoading = false;
}

Task<> GameInitAfter(std::stop_token stop) {
  // Module updates are held back until this flag is set.
  Run::Get<Situation>().isMainSceneLoaded = true;
  LogInfo("Login Stage 4: Load Scene at {}", Run::Get<Clock>().RealTime());
  Run::Get<SceneLoader>().AddActiveScene(GameSceneManager::kGame);
  Forget(GameSceneManager::LoadNpcShowScene());
  // Both are left to run by themselves, so units that wait for this one needn't wait for the other
  // scene or the extra frame.
  Forget(EndLoading(stop));
  co_return;
}

// --- What stands on the island ---

// First the player looks at their island. Then the fairy speaks, and windows greet them. The buttons come
// after that, and needn't go again.
Task<> Greet(std::stop_token stop) {
  constexpr double kBreath = 0.5;  // seconds
  // The pauses count from the moment the splash is gone, however long the loading took. At least
  // one second passes from then until this returns.
  co_await Run::Get<SplashPanel>().Gone(stop);
  co_await Delay(kBreath, stop);
  GameManager::NewGuideModule().StartTriggerGuide();
  LandingShowDialogModule::SendLandingDialogCloseEvent();
  co_await Delay(kBreath, stop);  // whoever speaks takes a moment to come
}

Task<> BuildInit(std::stop_token stop) {
  co_await Run::Get<TheUI>().GetCloudUI().Settled(stop);
  InitGameModule& scene = GameManager::InitGameModule();
  BuildDataManager& map = Run::Get<BuildDataManager>();
  // A reference: the cells cleared below change the module's own set.
  CellSet& land = GameManager::MapLockModule().buildCells;
  // The records may change whenever a batch waits, and whoever adds one shows it.
  const std::vector<Uid> buildings = UidsOf(map.builtConstructions);
  Batch constructions(buildings.size(), 0.5f);
  for (const Uid uid : buildings) {
    Guard(
        [&] {
          const BuiltConstructionData* unit = map.GetBuiltConstructionData(uid);
          // Leaves only the lambda. A building that was removed meanwhile still counts as one step
          // of the batch.
          if (!unit) return;
          Construction::Spawn(uid, scene.spawnTransform);
          // Takes the cells under the building out of the land to build on. It comes after the
          // spawn, so a building that fails to appear takes no cells.
          land.Set(Placement::GetCells(unit->unitId, unit->pos, unit->dir), false);
        },
        [&](const Failure& failure) { LogError("Spawn Built Error elem: {} e: {}", uid, failure); });
    // Outside the Guard: a failed building is logged and passed over, but an exception from the
    // wait ends the whole unit.
    co_await constructions.Next(stop);
  }
  const std::vector<Uid> crops = UidsOf(map.sowedPlants);
  // Goes on from the progress the buildings have reached: from 0.5 to 0.6, 50 crops add 0.002
  // each.
  Batch plants(crops.size(), 0.6f);
  for (const Uid uid : crops) {
    if (!map.GetSowedPlant(uid)) continue;
    Guard([&] { Plant::Spawn(uid); },
          [&](const Failure& failure) { LogError("Spawn Plant Error elem: {} e: {}", uid, failure); });
    co_await plants.Next(stop);
  }
  // Set only when both loops are through, so whoever sees it finds the buildings and the crops
  // handled.
  Run::Get<Situation>().isInitBuild = true;
}

// Waits for BuildInitUnit, because the fields, bubbles and arrows set up here belong to things
// that unit has made.
Task<> BuildAfterInit(std::stop_token stop) {
  GameManager::FriendsDataManager().RefreshModuleData();
  GameManager::BuildTimeManager().CheckSoilHarvestPlantAnim();
  GameManager::NPCModule().UnlockSynchronousLocks(NpcModule::Lock::TheGame);
  co_await NextFrame(stop);  // all the people were enough for one
  TheGame::ShowFields();
  GameManager::BubbleModule().PlayBubbleChange();
  Publish(UpDataTaskButtonInfo());
  GameManager::BuildTimeManager().InitUpdateAllFactoryBubble();
  Run::Get<Bobber>().CreatBubble();
  GameManager::GuideModule().PlayGuide3DArrow();
  GameManager::InitGameModule().BackToMainScene();
  GameManager::OfflineNotifyModule().UpdateCheckOfflineNotifyStateAndToken();
}

Task<> FloorInit(std::stop_token stop) {
  // The unit ends as soon as this is started. Those that name it as their condition know that the
  // floor is begun, not that it is finished.
  Forget(GameManager::RoadManager().InitFloorAndTerrainPrefab(stop));
  co_return;
}

Task<> AreaInit(std::stop_token stop) {
  // Nobody waits for the areas.
  Forget([](std::stop_token stop) -> Task<> {
    // The goals come with the buttons: all are known by then, and the most urgent have the rows.
    const Hold room = Run::Get<ScreenRoom>().Take(PlayerUIState::Counters);
    // The stop token is a parameter of the lambda, not a capture: the coroutine keeps its
    // parameters, while captures would die with the temporary lambda. The room taken above is held
    // until Greet is over.
    co_await GameManager::AreaModule().LoadArea(stop);
    GameManager::TaskModule().InitCreateTask();
    co_await Greet(stop);
  }(stop));
  // Reached while the areas are still loading, so UnlockedPlotInitUnit doesn't wait for them
  // either.
  co_return;
}

Task<> UnlockedPlotInit(std::stop_token stop) {
  MapLockModule& plots = GameManager::MapLockModule();
  co_await Run::Get<TheUI>().GetCloudUI().Settled(stop);
  MapLockLightGroup::SendClearMapLight(0);
  // Lights and clouds are dealt with before the first batch can give a frame away.
  MapLockedCloudGroup::OperatorAllCloud(true);
  const std::vector<UnlockedPlotData> all = plots.GetUnlockedPlotData();
  Batch batch(all.size(), 1);
  for (const UnlockedPlotData& plot : all) {
    // Passed over without a step of the batch, so such a plot adds nothing to the progress.
    if (!GameManager::InitGameModule().IfUnlockMapOverCamera(plot.id, 20)) continue;
    if (const PlotInfo* info = plots.GetMapInfo(plot.id))
      MapConstruction::CreateUnlockedMap(plot.id, *info, false);
    else
      MapConstruction::CreatelockedMap(plot.id, false);
    co_await batch.Next(stop);
  }
}

Task<> ActivityInit(std::stop_token stop) {
  GameManager::NPCModule().CreateTipMessageBubble();
  GameManager::WeatherModule().TriggerWeather();
  co_return;
}

Task<> StealDefensePropInit(std::stop_token stop) {
  // Hands on the module's own task, so the unit lasts until the props are loaded, unlike the
  // floor.
  return GameManager::PropItemModule().LoadAllCropStealProp(stop);
}

}  // namespace

// The conditions decide what comes first, not the place in the list: SceneBasePrefabInitUnit
// stands before MeshInstancingInitUnit, which it needs. ResourceLoadInitUnit has no condition and
// needn't wait for the module data.
std::vector<GameInitUnit> HomeSceneUnits(std::function<void()> setModuleData) {
  using enum LoadPriority;
  // Units find each other by these texts, so a new name has to be changed in every list of
  // conditions, too. The compiler won't notice one that matches nothing.
  const std::string data = "SetModuleDataUnit", build = "BuildInitUnit", floor = "FloorInitUnit";
  return {
      {"CameraInitUnit", High, {data}, CameraInit},
      {"SceneBasePrefabInitUnit", High, {"MeshInstancingInitUnit"}, SceneBasePrefabInit},
      {"ScenePrefabParentInitUnit", High, {data}, ScenePrefabParentInit},
      {"MeshInstancingInitUnit", High, {data}, MeshInstancingInit},
      {"ResourceLoadInitUnit", High, {}, ResourceLoadInit},
      {"GameInitAfterUnit", High, {data}, GameInitAfter},
      {build,
       Medium,
       {data, "SceneBasePrefabInitUnit", "ResourceLoadInitUnit", "ScenePrefabParentInitUnit",
        "MeshInstancingInitUnit"},
       BuildInit,
       kOutTime},
      {"BuildAfterInitUnit", Medium, {build}, BuildAfterInit},
      {"UnlockedPlotInitUnit", Medium, {"AreaInitUnit"}, UnlockedPlotInit, kOutTime},
      {"ActivityInitUnit", Low, {build}, ActivityInit},
      {floor, Medium, {build}, FloorInit},
      {"AreaInitUnit", Medium, {floor}, AreaInit},
      {"StealDefensePropInitUnit", Low, {floor}, StealDefensePropInit, kOutTime},
      {data,
       High,
       {},
       [setModuleData](std::stop_token) -> Task<> {
         // The function was captured by value, as the unit runs after HomeSceneUnits has returned.
         // An empty one is allowed, and then the unit merely lets the others begin.
         if (setModuleData) setModuleData();
         return {};
       }},
  };
}

}  // namespace game
