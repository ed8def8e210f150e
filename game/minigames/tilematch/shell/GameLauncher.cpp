/*
 * Builds the scene of the match and brings the player's saved level onto the screen. Start loads
 * the tables and the saved data and then enters BattleStatus, which calls back to StartMatch.
 * There SetUpLevel makes the board, and ShowLevel opens the dialog and sends the camera to its
 * place; Reload does the same behind closed clouds. In each frame LateUpdate fits the camera to
 * the window and the row, then places the labels.
 */
#include "game/minigames/tilematch/shell/GameLauncher.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/minigames/tilematch/app/SceneManagerTool.h"
#include "game/minigames/tilematch/app/SoundManager.h"
#include "game/minigames/tilematch/board/CelebrateEffectViewController.h"
#include "game/minigames/tilematch/board/MatchGlade.h"
#include "game/minigames/tilematch/config/ConfigLoader.h"
#include "game/minigames/tilematch/rules/RandomLevelsNew.h"
#include "game/minigames/tilematch/ui/MainDialog.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/PlatformAPI.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game::AnimalMatch {

namespace {

constexpr int kLayer = 9;      // the island lies on others
constexpr float kHeight = 60;  // of the camera
constexpr float kMiddle = BoardViewController::kMiddle;
constexpr float kBars = 7;  // room for the bars at each side

}  // namespace

void BattleStatus::OnEnterStatus() {
  if (GameLauncher* game = GameLauncher::Get()) game->StartMatch();
}

void DevelopmentStatus::OnEnterStatus() {
  // The launcher is looked up only when the scene has loaded, as it may have come or gone by then.
  // Only a level below 1 leads straight on to a match.
  Run::Get<SceneManagerTool>().LoadScene("DevelopmentScene", [this] {
    CloseAllUI();
    if (GameLauncher* game = GameLauncher::Get(); game && Run::Get<SaveSystem>().Instance().currentlevel < 1)
      game->StartMatch();
  });
}

void GameLauncher::DefineScene() {
  Run::Get<World>().DefineScene(GameSceneManager::kMatchLaunch, [] { Object::Create("Launch"); });
  Run::Get<World>().DefineScene(GameSceneManager::kMatch, [] {
    Object* scene = Object::Create("AnimalMatch");
    scene->layer = kLayer;
    Object* eye = Object::Create("MatchCamera", scene);
    auto* camera = eye->Add<Camera>();
    camera->orthographic = true;
    // A mask with one bit for each layer: layer 9 is 512, so this camera leaves out what lies on
    // the others.
    camera->layers = 1u << kLayer;
    camera->takesPointers = true;
    camera->light = LightOfAnimals();
    camera->light->hazeDensity = 0;
    eye->SetLocalRotation(FromEuler({kCameraPitch, 0, 0}));
    scene->Add<MatchGlade>();
    scene->Add<GameLauncher>();
  });
}

void GameLauncher::OnDestroy() {
  CollectModule::RestoreDefaultFps();
  EventForUI::SendMessage(EventUIType::EndMatchGame);
}

// The order counts: the camera, battle_, the tables and the saved level must all be there before
// BattleStatus is entered at the end, because StartMatch uses them.
void GameLauncher::Start() {
  CollectModule::UpdateFps(CollectModule::FpsType::Fps60);
  oneFinger_ += Run::Get<Pointers>().singleTouch.Take();
  camera_ = object->GetInChildren<Camera>();
  Canvas* canvas = Canvas::Create("MatchLabels", UILayerConst::IslandBubbles, object);
  canvas->takesInput = false;
  labels_ = canvas->object;
  battle_ = object->Add<BattleController>();
  object->Add<CelebrateEffectViewController>();

  auto& tables = Run::Get<ConfigLoader>();
  tables.configPath = GameTables::ConfigPath(GameModuleId::Match);
  tables.LoadCommonConfig();
  Run::Get<SaveSystem>().LoadUserData(PlatformAPI::DeviceId());
  GameManager::CollectModule().InitMatchSeverData();
  auto& logics = Run::Get<GlobalLogicManager>();
  // The logics don't belong to this scene, so the sound may still be there from an earlier visit.
  if (!logics.GetLogic<SoundManager>()) logics.InitLogic<SoundManager>();
  Run::Get<ApplicationStatusManager>().DoEnterStatus<BattleStatus>();
}

void GameLauncher::Update() {
  CurrentStatus().OnUpdate();
  Run::Get<GlobalLogicManager>().OnUpdate();
}

// Levels up to and including kRandomLevelStarts are read from a table. Later ones are rolled anew
// at each call, so playing one again can bring another board.
std::vector<ChessMsg> GameLauncher::CellsOf(int level) const {
  const auto& tables = Run::Get<ConfigLoader>();
  std::vector<std::string> rows;
  if (level <= BattleManager::kRandomLevelStarts) {
    for (const LevelInfoConfig& row : tables.GetChessBoardConfig(level)) rows.push_back(row.ChessIndex);
    return BoardController::ParseNewBoard(rows);
  }
  auto& random = Run::Get<Random>();
  for (const auto& row : tables.GetTemplateData(RandomLevelsNew::GetTemplate(level, random)))
    rows.push_back(row.ChessRandomTable);
  return RandomLevelsNew::Generate(level, RandomLevelsNew::ParseTemplateData(rows), random);
}

void GameLauncher::StartMatch() {
  if (SetUpLevel()) ShowLevel();
}

// False means that the way back to the island has already begun, and the caller must not go on to
// ShowLevel.
bool GameLauncher::SetUpLevel() {
  CurrentStatus().CloseAllUI();
  const int level = Run::Get<SaveSystem>().Instance().currentlevel;
  std::vector<ChessMsg> cells;
  try {
    // All cells are made before battle_ is touched, so a table or template that throws can't leave
    // half a match behind.
    cells = CellsOf(level);
  } catch (const std::exception& error) {
    LogWarning("Level {} can't be played: {}", level, error.what());
    Toast("match_no_start");
    BackToIsland();
    return false;
  }
  battle_->Init(level, cells, labels_);
  // Comes after Init, so that BackEdge is asked of the board just laid.
  object->Get<MatchGlade>()->Plant(level, battle_->Board().BackEdge());
  return true;
}

void GameLauncher::ShowLevel() {
  SoundManager::PlayBackGroundSound(Sounds::matchScence);
  CurrentStatus().OpenUI<MainDialog>(DialogShowOption::kToast);
  EventForUI::SendMessage(EventUIType::StartMatchGame);
  MoveToTarget(Run::Get<SaveSystem>().Instance().currentlevel);
}

void GameLauncher::ReStartMatchGame() { Forget(Reload(Life())); }

// The clouds must have closed before SetUpLevel swaps the board, or the player would watch it
// change. They part once the new level is shown.
Task<> GameLauncher::Reload(std::stop_token stop) {
  CloudMaskUI& clouds = Run::Get<TheUI>().GetCloudUI();
  clouds.CloudIn(false);
  co_await clouds.Settled(stop);
  if (!SetUpLevel()) co_return;  // they part over the island
  ShowLevel();
  clouds.CloudOut();
}

void GameLauncher::BackToIsland() { Run::Get<GamePlayScenes>().BackMainScene(true); }

// --- The camera ---

void GameLauncher::CameraAdapter() {
  const Vec2 window = Run::Get<Canvases>().Window();
  const float aspect = window.x / window.y;
  const int slots = battle_->Match().queueListLength;
  // This runs in each frame, but has work only when the window's shape or the length of the row
  // has changed, as it does after a revive.
  if (aspect == aspect_ && slots == slots_) return;
  aspect_ = aspect;
  slots_ = slots;
  constexpr float front = BoardViewController::kFirstSlot.z - 2.8f, models = 2.2f;
  const float pitch = glm::radians(kCameraPitch), back = battle_->Board().BackEdge();
  // The right edge of the last slot: with seven slots it lies 6.5 widths from the middle of the
  // first.
  const float lastSlot =
      BoardViewController::kFirstSlot.x + BoardViewController::kSlotWidth * (float(slots) - 0.5f);
  // The larger of two needs: the depth of the board as seen at this pitch, with room for the
  // models, and the width, which is halfHeight times aspect. If 15 units are needed to the side,
  // an aspect of 0.5 asks for 30 and one of 2 for 7.5.
  camera_->halfHeight =
      std::max((back - front) * std::sin(pitch) / 2 + models, (lastSlot - kMiddle + kBars) / aspect);
  const float middle = (front + back) / 2 + models * 0.4f;
  // Set back so that the line of sight meets the ground at `middle`. At a pitch of 45 degrees that
  // would be 60 units, as much as the height.
  camera_->object->SetLocalPosition({kMiddle, kHeight, middle - kHeight / std::tan(pitch)});
}

// The first level is there at once. What lies over the board comes when the camera has arrived.
void GameLauncher::MoveToTarget(int level) {
  constexpr int kFirstWithProps = 6;
  // No window has this aspect, so CameraAdapter surely sets the camera anew, even where KillAll
  // stopped a slide halfway.
  aspect_ = 0;
  Tween::KillAll(camera_->object);
  CameraAdapter();
  // From here until CameraMoveToTarget is published, BattleController keeps taps waiting.
  Publish(PlayerRayCastEvent{PlayerRayCastEventType::CameraIsMove});
  const auto arrive = [level] {
    if (level >= kFirstWithProps) EventForUI::SendMessage(EventUIType::SetMainDialogProp);
    EventForUI::SendMessage(EventUIType::SetMainDialogInfoProp);
    Publish(PlayerRayCastEvent{PlayerRayCastEventType::CameraMoveToTarget});
  };
  if (level == 1) return arrive();
  // CameraAdapter has just put the camera where it belongs. It is moved 26 units along z and
  // slides back from there.
  const Vec3 target = camera_->object->LocalPosition();
  camera_->object->SetLocalPosition(target + Vec3(0, 0, 26));
  Tween::Move(camera_->object, target, 0.5f, {.ease = Ease::OutCubic, .onComplete = arrive});
}

void GameLauncher::LateUpdate() {
  // There is no camera before Start. The labels come after CameraAdapter because their places
  // depend on the camera.
  if (!camera_) return;
  CameraAdapter();
  battle_->Board().PlaceLabels(*camera_);
}

}  // namespace game::AnimalMatch
