/*
 * Starts the parts of the game in a fixed order, runs them once a frame and brings in the home
 * scene. Start sets the scene loading and goes straight on to the agreement or the sign-in,
 * without waiting. Flags in situation_ join the two again: LoadSceneAsync holds the loaded scene
 * back until canSceneShow is set, and UpdateModule does nothing before isMainSceneLoaded. The
 * getters further down read from replies of the server that are kept whole.
 */
#include "game/shell/GameManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/SettingsStore.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ViewBuilder.h"
#include "game/account/login/AgreeDialog.h"
#include "game/account/login/QuitGameDialog.h"
#include "game/account/login/SplashPanel.h"
#include "game/app/TipManager.h"
#include "game/base/webimage/WebImageCacheManager.h"
#include "game/config/language/LanguageManager.h"
#include "game/config/update/AssetVersionManager.h"
#include "game/devtools/LogViewer.h"
#include "game/minigames/hub/island/IslandController.h"
#include "game/minigames/merge/puzzle/scene/PuzzleScene.h"
#include "game/minigames/tilematch/shell/GameLauncher.h"
#include "game/net/WebsocketClient.h"
#include "game/protocol/game/friends.pb.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/TheGame.h"
#include "game/scene/camera/Inputs.h"
#include "game/shell/ExceptionHandler.h"
#include "game/shell/MessageGate.h"
#include "game/shell/ModuleManager.h"
#include "game/shell/MonoSingleton.h"
#include "game/shell/Reconnection.h"
#include "game/shell/ServerEventManager.h"
#include "game/shell/Situation.h"
#include "game/shell/VantorQualitySettings.h"
#include "game/shell/time/EntityTaskManager.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/ui/OpenThings.h"
#include "game/ui/UILayerConst.h"
#include "game/ui/UIModule.h"

namespace game {

namespace {

// The driver's object outlives every scene and gives it its frames.
class Driver : public Component {
 public:
  void Update() override { Run::Get<GameManager>().Update(); }
  void OnPause(bool paused) override { Run::Get<Reconnection>().OnPause(paused); }
};

// Holds the whole reply, so that the user and the like count always come from the same one.
struct OwnProfile : PerSignIn {
  ws::GetUserInfoResp reply;
};

// Notices lie above every dialog and outlive the scenes, too.
void OpenTips() {
  Canvas* canvas = Canvas::Create("Tips", UILayerConst::Tips);
  // Without this the canvas would go with the scene it was made in.
  Run::Get<World>().Keep(*canvas->object);
  Run::Get<Views>().Open<TipManager>(canvas->object);
}

}  // namespace

GameManager::GameManager() : gameConfigResp_(std::make_unique<ws::GetGameConfigResp>()) {}
// Defined here because deleting the reply through its unique_ptr needs the complete type.
GameManager::~GameManager() = default;

void GameManager::Start() {
  MonoSingleGenerator<ExceptionHandler>::Entity();
  MonoSingleGenerator<LogViewer>::Entity();
  Run::Get<WebImageCacheManager>().DeleteCacheDirOnce();
  Run::Get<AssetVersionManager>().LoadVersions();
  // The modules are registered before the driver exists, so the first frame finds them.
  Run::Get<ModuleManager>().RegisterAllModule();
  Run::Get<ServerTimeManager>().InitSeverTime();
  MonoSingleGenerator<GameEngine>::Entity();  // the timed tasks run from now on
  Run::Get<ServerEventManager>().Init();
  Run::Get<VantorQualitySettings>().Setup();
  Run::Get<WebsocketClient>().onErrorOccurs.Add(
      [](const std::string&) { LogInfo("GameManager ConnErrorHandler"); });
  Run::Get<Reconnection>();  // hears of lost connections from now on
  // At the end the modules are destroyed first, while the connection is still there, and then it
  // is closed.
  Run::BeforeEnd([] {
    LogInfo("Destroy GameManager");
    Run::Get<ModuleManager>().DestroyModule();
    Run::Get<WebsocketClient>().Disconnect();
  });
  Object* driver = Object::Create("GameManager");
  driver->Add<Driver>();
  Run::Get<World>().Keep(*driver);
  OpenTips();
  // The scenes are defined before LoadSceneAsync asks for one of them.
  TheGame::DefineScene();
  AnimalMatch::GameLauncher::DefineScene();
  PuzzleScene::DefineScene();
  IslandController::DefineScene();
  // Not awaited: the loading goes on over many frames while the player reads the agreement or
  // signs in.
  Forget(LoadSceneAsync());
  ShowAggreDialog();
}

void GameManager::ShowAggreDialog() {
  Run::Get<SplashPanel>().Show(false, false);
  // A setting that was never stored must read as 0 here, so that a new player gets the dialog. Any
  // other value goes straight to SignIn.
  if (Run::Get<SettingsStore>().GetInt("isAgreeAgreement") != 0)
    SignIn({});
  else
    AgreeDialog::ShowDialog();
}

void GameManager::Update() {
  // One Guard surrounds all the steps: when one throws, those after it are left out for this
  // frame, and the next frame begins again from the top.
  Guard(
      [this] {
        // GoBack gets the quit dialog as an action to call, so the dialog isn't opened here.
        if (Inputs::EscapePressed()) Run::Get<OpenThings>().GoBack(QuitGameDialog::ShowDialog);
        UpdateModule(true);
        Run::Get<MessageGate>().DequeueMsg();
        Run::Get<WebsocketClient>().CheckTimeOutMsg();
        Run::Get<Underway>().Update();
      },
      [](const Failure& failure) { LogError("the frame ended early: {}", failure); });
}

void GameManager::UpdateModule(bool ifCurrentType) {
  if (!situation_.isMainSceneLoaded) return;
  Run::Get<ModuleManager>().UpdateModule(ifCurrentType, situation_.moduleType);
}

// The home scene is loaded while the player signs in, and shown when their state is there.
Task<> GameManager::LoadSceneAsync() {
  LogInfo("\"Loading configuration\"");
  isPreloading_ = true;
  const auto load = Run::Get<World>().Load(GameSceneManager::kGame);
  // Must be set before the wait, or the scene could show itself while the player is still signing
  // in.
  load->activate = false;
  // With activation held back, 0.9 counts as loaded. Both conditions are needed: at progress 0.95
  // without canSceneShow the splash stays, and so it does the other way round.
  co_await WaitUntil([this, load] { return load->progress >= 0.9f && situation_.canSceneShow; }, {});
  Run::Get<SplashPanel>().SetProgressBar(ProgressType::Finish);
  load->activate = true;
  // The last tenth comes with the activation. Dialogs are closed only after it.
  co_await WaitUntil([load] { return load->progress == 1; }, {});
  LogInfo("Load scene completed");
  UIModule().CloseAllUIDialogAndFrame();
  // canSceneShow must go back to false, or the next loading would show its scene without waiting
  // for the player's state.
  situation_.dataProcessed = situation_.canSceneShow = situation_.isLoading = isPreloading_ = false;
  LanguageManager::InitLanguageList();
  // If the connection broke meanwhile, that question is gone with the first scene.
  if (!Run::Get<WebsocketClient>().IfWebSocketConnected()) Reconnection::Ask();
}

const std::string& GameManager::ClientExCfg(const std::string& name) const {
  // The result is a reference, so the empty text for an unknown name has to outlive the call.
  static const std::string kNone;
  const auto& settings = gameConfigResp_->gameconfig().clientexcfg();
  const auto found = settings.find(name);
  return found == settings.end() ? kNone : found->second;
}

const ws::UserInfo& GameManager::UserInfo() const { return Run::Get<OwnProfile>().reply.userinfo(); }
int GameManager::LikeCount() const { return Run::Get<OwnProfile>().reply.likecount(); }
void GameManager::OnGetUserInfo(const ws::GetUserInfoResp& resp) { Run::Get<OwnProfile>().reply = resp; }

bool GameManager::GetIsAdmin() const {
  // atoi makes 0 of an empty id, so before the profile has come the question is asked for user 0.
  return FriendsDataManager().CheckSystemFriend(std::atoi(UserInfo().userid().c_str()));
}

bool GameManager::IsInGameScene() const {
  const std::string& scene = Run::Get<World>().ActiveScene().name;
  // The home scene doesn't count while isLoading is set, even when it is the active one. The other
  // scene counts at once.
  return (scene == GameSceneManager::kGame && !situation_.isLoading) ||
         scene == GameSceneManager::kNpcInfoShow;
}

// Rounds to the nearest second: 1000.6 becomes 1001, so the result can be up to half a second
// ahead of the clock.
int GameManager::GetLocalTimestamp() { return static_cast<int>(std::lround(Run::Get<Clock>().Utc())); }

}  // namespace game
