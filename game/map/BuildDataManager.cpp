#include "game/map/BuildDataManager.h"

#include "engine/core/Clock.h"
#include "engine/core/EventBus.h"
#include "engine/core/Log.h"
#include "game/account/SplashPanel.h"
#include "game/player/EventModuleUnlock.h"
#include "game/protocol/Game.h"
#include "game/shell/FirebaseAnalyticsUtil.h"
#include "game/shell/GameManager.h"
#include "game/shell/ModuleManager.h"
#include "game/tasks/GuideModule.h"

namespace game {

namespace {

constexpr const char* kStage = "user.asset.get";
constexpr int kFinishDataProcess = 95;  // percent of the splash

}  // namespace

void BuildDataManager::ResetSignIn() {
  state_.Stop();
  isGetGameConfigResp = isOnGetUserAssets = false;
}

void BuildDataManager::OnGetUserAssets(const ws::GetUserAssetResp& message) {
  state_.Stop();
  Forget(ProcessGetUserAssets(message, state_.Token()));
}

Task<> BuildDataManager::ProcessGetUserAssets(ws::GetUserAssetResp resp, std::stop_token stop) {
  FirebaseAnalyticsUtil::LogLoginEvent(0, kStage);
  co_await WaitUntil([] { return Run::Get<ModuleManager>().isInitModule; }, stop);
  co_await NextFrame(stop);
  if (isUpdateVersion_) {
    LogInfo("进行版本更新，停止加载游戏");
    co_return;
  }
  const double start = Run::Get<Clock>().RealTime();
  if (!isOnGetUserAssets) GameManager::GuideModule().SetGuideUnDoneList(resp);
  isOnGetUserAssets = true;
  if (resp.has_levelinfo()) {
    Publish(EventModuleUnlock{resp.levelinfo().userlevel()});
    onGetUserAssetsAction.Raise(resp);
  } else {
    LogInfo("resp.LevelInfo is null ");
  }

  GameManager& game = Run::Get<GameManager>();
  game.SendEventFinish(kStage);
  game.dataProcessed = true;
  Run::Get<SplashPanel>().SetProgressBar(kFinishDataProcess);
  game.ResetConfigStatus();
  LogInfo("Login Stage 3 :  ProcessGetUserAssets at {} cost time: {}", start,
          Run::Get<Clock>().RealTime() - start);
}

}  // namespace game
