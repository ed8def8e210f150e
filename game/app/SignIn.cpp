// The stages from the sign-in to the home island.
#include <google/protobuf/repeated_ptr_field.h>

#include "engine/core/Clock.h"
#include "engine/core/Failure.h"
#include "engine/core/Log.h"
#include "engine/core/SettingsStore.h"
#include "engine/scene/World.h"
#include "game/account/flow/AccountFlow.h"
#include "game/account/login/SignUpDialog.h"
#include "game/account/login/SplashPanel.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/app/ReConnectDialog.h"
#include "game/app/ReLoadingDialog.h"
#include "game/base/instancing/MeshInstancingMgr.h"
#include "game/config/ConfigManager.h"
#include "game/config/ConfigModule.h"
#include "game/config/language/LanguageManager.h"
#include "game/config/update/ConfigUpdater.h"
#include "game/config/update/HotUpdateClient.h"
#include "game/map/BuildDataManager.h"
#include "game/map/PoolManager.h"
#include "game/net/Underway.h"
#include "game/net/WebsocketClient.h"
#include "game/orders/OrderHelpModule.h"
#include "game/orders/TradeModule.h"
#include "game/orders/TrainWindowModule.h"
#include "game/player/NewPlayerData.h"
#include "game/player/level/UnlockControlModule.h"
#include "game/production/ProductModule.h"
#include "game/protocol/game/session.pb.h"
#include "game/scene/GamePlayScenes.h"
#include "game/scene/GameSceneManager.h"
#include "game/scene/InitGameModule.h"
#include "game/scene/TheData.h"
#include "game/scene/TheGame.h"
#include "game/scene/hud/TheUI.h"
#include "game/scene/weather/WeatherModule.h"
#include "game/shell/AssetBundleManager.h"
#include "game/shell/ConfigFiles.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/ModuleManager.h"
#include "game/shell/PlatformAPI.h"
#include "game/shell/Reconnection.h"
#include "game/shell/time/CountDownCenter.h"
#include "game/shell/time/EntityTaskManager.h"
#include "game/shell/time/ServerTimeManager.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/SendGiftModule.h"
#include "game/social/SocialSdkSettings.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/CloudMaskUI.h"

namespace game {

namespace {

// The bar on the splash follows the sign-in through this: SignIn is set in Connect,
// WebsocketConnected in OnConnected and GetUserAssets when the configuration arrives.
void Show(ProgressType stage) { Run::Get<SplashPanel>().SetProgressBar(stage); }

// Tells the modules what the server has set for them.
void InitModuleConfig(const ws::GameConfig& config) {
  GameManager::TradeModule().SetEventAdDurationTime(config);
  GameManager::WeatherModule().SetWeatherList(config.weatherconfiglist());
  GameManager::TrainWindowModule().refreshCost = config.harborslotrefreshcost();
  GameManager::FriendsDataManager().SetFriendConfig(
      {config.internaluserid().begin(), config.internaluserid().end()}, config.maxfriendnum(),
      config.maxfriendrequestnum());
  GameManager::PlayerData().SetTakeInConfig(config.decorationdiscount(), config.itemtogoldlist());
  GameManager::OrderHelpModule().SetOrderHelpNumberConfig(config.harborhelpnum(), config.tradehelpnum());
  GameManager::SendGiftModule().cloverMax = config.clovermax();
  // assign replaces the old values, so a second call doesn't add the list twice.
  GameManager::productModule().plantSliderConfig.assign(config.plantbtnsmoothconfig().begin(),
                                                        config.plantbtnsmoothconfig().end());
}

}  // namespace

// A stored user goes straight to SignUp. Without one the account dialog calls SignUp later, with
// what it was given, so this method may return long before there is a connection.
void GameManager::SignIn(SignInOptions options) {
  if (options.leaveGame) {
    // Reconnection::ReturnByItself doesn't connect while isMainSceneLoaded is false, and EnterGame
    // waits for dataProcessed, so neither takes the island that is being left for the next one.
    situation_.dataProcessed = situation_.canSceneShow = situation_.isMainSceneLoaded = false;
    situation_.isLoading = true;
    Run::Get<MeshInstancingMgr>().DestroySelf();
  }
  AccountFlow::AccountInit();
  LogInfo("Login Stage -2: SignIn at {}s ", Run::Get<Clock>().RealTime());
  Run::Get<ModuleManager>().DestroyModule();
  if (options.leaveGame && options.showLoading) ReLoadingDialog::ShowDialog(false, false);
  Run::Get<SettingsStore>().SetInt("isAgreeAgreement", 1);
  LogInfo("userId GameManage SignIn, userId: {}", myUserId_);
  const auto enter = [&] {
    const auto user = LoginHelper::GetLoginUserInfo();
    if (!user) return AskForAccount();
    SignUp(std::to_string(user->userId), user->token);
  };
  Guard(enter, [](const Failure& failure) { LogError("GameManage ShowDialog error:{}", failure); });
}

void GameManager::AskForAccount() {
  SignUpDialog::ShowDialog(
      [this](const std::string& userId, const std::string& token) { SignUp(userId, token); });
}

void GameManager::SignUp(const std::string& userId, const std::string& token) {
  LogInfo("GameManager SignUp");
  Run::Get<PlatformAPI>().SaveUserInfo(userId, token);
  // false makes this a full sign-in: Connect drops the state of the one before.
  Connect(userId, token, false);
}

// Leaves the island for the splash and signs in anew. Reconnection uses it when a stay in the
// background was too long or a mere reconnect won't do.
void GameManager::ReShowSplash() {
  situation_.areLessonsKnown = false;  // a lesson that closes now isn't learnt
  Run::Get<TheUI>().DestroySelf();
  Run::Get<GamePlayScenes>().SetModuleType(ModuleType::Farm);
  Run::Get<SplashPanel>().Show(false, false);
  SignIn({.leaveGame = true});
}

// Serves the full sign-in and the return of a lost connection. With reconnect the modules and the
// situation stay as they are; without it InitPara clears them before the connection is set up.
void GameManager::Connect(const std::string& userId, const std::string& token, bool reconnect) {
  Show(ProgressType::SignIn);
  const ConfigManager::EnvironmentConfig& servers = ConfigManager::CurrentConfig();
  LogInfo("GameManager QuickSignInWithFlutter Tag:{} IpWsUrl:{} userId:{}", servers.tag, servers.ipWsUrl,
          userId);
  if (!reconnect) InitPara();
  myUserId_ = userId;

  const PlatformAPI& platform = Run::Get<PlatformAPI>();
  LogInfo("basicHeader: {}", platform.GetHttpHeader());
  WebsocketClient& connection = Run::Get<WebsocketClient>();
  connection.Disconnect();
  connection.Setup({.wsUrl = servers.ipWsUrl,
                    .userToken = token,
                    .userId = userId,
                    .appId = platform.GetAppId(),
                    .platformID = "1",
                    .basicHeader = platform.GetHttpHeader(),
                    .version = PlatformAPI::Cvc(),
                    .lg = LanguageManager::CurrentLang()});
  connection.ConnectServer(
      reconnect, [this] { OnConnected(); },
      [](int code) { Run::Get<Reconnection>().ConnCloseHandler(code); });
  SocialSdkSettings::Setup(userId, token);
}

void GameManager::InitPara() {
  // PrepareModules and EnterGame wait with tokens from signIn_. They must be stopped before Renew,
  // or they would go on with the objects of the new sign-in.
  signIn_.Stop();
  Run::Get<CloudMaskUI>().CloudOut();  // the ways that they hid have just ended
  Run::Get<EntityTaskManager>().ResetData();
  CountDownCenter::StopAllCountdown();
  Run::Get<Underway>().OnSignIn();
  Run::Renew();  // the modules, the situation, and all else that is PerSignIn
}

// Runs after a reconnect as well, so a question or a spinner left from the lost connection goes
// away once it is back.
void GameManager::OnConnected() {
  Show(ProgressType::WebsocketConnected);
  LogInfo("GameManager ConnSuccessHandler");
  ReConnectDialog::CloseThisDialog();
  ReLoadingDialog::CloseThisDialog();
}

// The first answer of a sign-in runs to the end and starts PrepareModules. A later one updates the
// clock and the game configuration, reports the stage as finished and returns, because
// isGetGameConfigResp was already true. InitPara renews the situation, so the next full sign-in
// starts from false again.
void GameManager::GetGameConfigRespData(const ws::GetGameConfigResp& resp) {
  constexpr const char* kStage = "user.game.config";
  Show(ProgressType::GetUserAssets);
  FirebaseAnalyticsUtil::LogLoginEvent(0, kStage);
  LogInfo("Login Stage 0 : GetGameConfigRespData at {}s ", Run::Get<Clock>().RealTime());
  Run::Get<ServerTimeManager>().SetTimeStamp(Low32(resp.servertime()));
  *gameConfigResp_->mutable_gameconfig() = resp.gameconfig();
  // A silent reconnect brings it again, and so does a new week. The game has what else it needs.
  if (std::exchange(situation_.isGetGameConfigResp, true)) return SendEventFinish(kStage);

  *gameConfigResp_ = resp;
  ConfigModule().jsonSecretKey = resp.configsecret();
  UnlockControlModule().InitModuleConfig(resp.moduleconfig());
  Run::Get<PoolManager>().Init();
  HotUpdate(resp.gameconfig());
  ConfigUpdater::HandleConfigSync(resp.configlist());
  Run::Get<WebsocketClient>().SetCheckTime();
  // Goes on over several frames after this handler has returned. The next InitPara stops it
  // through the token.
  Forget(PrepareModules(signIn_.Token()));
}

void GameManager::HotUpdate(const ws::GameConfig& config) {
  LogInfo("HotUpdate {}", hotUpdating_ ? "Updating" : "NoUpdate");
  // exchange returns the old value while it sets the flag, so only a call that finds it false
  // starts an update.
  if (std::exchange(hotUpdating_, true)) return;
  auto& splash = Run::Get<SplashPanel>();
  splash.SetIsDownload(false);
  // The callbacks hold a reference to the splash, so the panel has to live as long as the update.
  Run::Get<HotUpdateClient>().DealWithHotUpdate(
      config, [&splash] { splash.SetIsDownload(true); },
      [&splash](int64_t current, int64_t all, int64_t speed) {
        splash.SetDownloadInfo(current, all, speed);
      });
}

// Unpacks the resource files, fetches the configuration files, builds the modules and reports the
// stage, in this order. A failed fetch ends it before InitModule, so no modules are built and the
// stage isn't reported.
Task<> GameManager::PrepareModules(std::stop_token stop) {
  Guard(
      [] {
        // If conf fails, lang is skipped too, as both are under one Guard. The fetch below is
        // tried in any case.
        AssetBundleManager::UnzipResourceFile("conf", false);
        AssetBundleManager::UnzipResourceFile("lang", true);
      },
      [](const Failure& failure) { LogError("解压缩错误：{}", failure); });
  LogInfo("OnDownloadConf NotGet");
  FirebaseAnalyticsUtil::LogLoginEvent(0, "100001");
  if (!co_await FetchConfigFiles(gameConfigResp_->baseconfiglist(), stop)) {
    // Without its data there is no game: the player decides when to try again.
    ReConnectDialog::ShowDialog(true, "download_content");
    co_return;
  }
  // The old island is still being taken down in this frame.
  co_await NextFrame(stop);
  InitModule();
  co_await NextFrame(stop);
  SendEventFinish("user.game.config");
}

void GameManager::InitModule() {
  LogInfo("InitModule");
  const double start = Run::Get<Clock>().Watch();
  auto& modules = Run::Get<ModuleManager>();
  modules.InitModule();
  situation_.isInitModule = true;
  // Needs the modules that were made just above, since it writes into them.
  InitModuleConfig(gameConfigResp_->gameconfig());
  // Raised last, so listeners find the modules built and their settings in place.
  onGetGameConfig.Raise(*gameConfigResp_);
  LogInfo("Login Stage 2: InitModule cost time {:.3f}", Run::Get<Clock>().Watch() - start);
}

// The stage user.game.config is logged with 0 when the answer arrives and with 1 here, at its end.
void GameManager::SendEventFinish(const std::string& event) {
  FirebaseAnalyticsUtil::LogLoginEvent(1, event);
  WebsocketClient::SendEvent("user.report.progress", ws::ReportProgressReq({.finishevtname = event}));
}

void GameManager::OnGetEnterGame() { Forget(EnterGame(signIn_.Token())); }

// Looks at dataProcessed once a frame and has no time limit: only the stop of signIn_ ends the
// wait early.
Task<> GameManager::EnterGame(std::stop_token stop) {
  Run::Get<BuildDataManager>().InitBuildDataManager();
  while (!situation_.dataProcessed) co_await NextFrame(stop);
  // Set before the return below, so that it holds at the first start too.
  situation_.canSceneShow = true;
  Run::Get<GamePlayScenes>().LeaveGamePlay();
  // At the first start the scene is shown as soon as it is loaded. Later it is there, maybe behind a
  // mini-game.
  if (isPreloading_) co_return;
  // TheData and TheGame are started only when the main scene is back, so a scene that is still
  // away is awaited first.
  if (!GameSceneManager::IfInMainScene()) co_await GameSceneManager::ResumeMainScene(true);
  Run::Get<TheData>().Init();
  TheGame::Init();
}

}  // namespace game
